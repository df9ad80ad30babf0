#pragma once

#include "platform/api/ab_test_options.h"
#include "platform/configuration/remote_config.h"

namespace platform {

// Keeps tests in the device's preferences. A second store, if any, gets every save and clear.
class ABTestPreferences final : public IABTestStore {
 public:
  explicit ABTestPreferences(std::shared_ptr<IABTestStore> remote = nullptr) : _remote(std::move(remote)) {}

  void Save(const std::vector<ABTestTest>& tests) override;
  std::vector<ABTestTest> Load() override;
  void Clear() override;

 private:
  const std::shared_ptr<IABTestStore> _remote;
};

// Which experiments ("tests") the remote configuration has put the player into. The device remembers each that
// it has seen, and tells the configuration so. Players may leave one, or all that come later: those are burnt.
class ABTest final : public core::Object {
 public:
  // Options with a source need no remote configuration.
  ABTest(ABTestOptions options, std::shared_ptr<RemoteConfig> remoteConfig);

  std::vector<ABTestTest> GetTests() const;  // of the configuration as it is now
  void DisableNewTests();
  void ResetDisableNewTests();
  void DisableSpecificTest(const std::string& testName);

 private:
  void Update();
  void Report(const std::vector<ABTestTest>& tests, const SegXPTracking& tracking) const;
  void Track(const std::vector<ABTestTest>& tests, const SegXPTracking& tracking) const;
  void TellSource(const std::vector<ABTestTest>& tests, bool update) const;

  ABTestOptions _options;
};

}  // namespace platform
