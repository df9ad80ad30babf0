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

// The experiments ("tests") into which the remote configuration has put the player. The device remembers each
// test that it has seen, and reports them to the configuration. A test that the player leaves is "burnt": it
// no longer counts. So is every new test after DisableNewTests.
class ABTest final : public core::Object {
 public:
  // `remoteConfig` may be null if the options have a Source.
  ABTest(ABTestOptions options, std::shared_ptr<RemoteConfig> remoteConfig);

  std::vector<ABTestTest> GetTests() const;  // those in the current configuration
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
