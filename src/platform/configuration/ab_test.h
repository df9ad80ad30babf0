#pragma once

#include "platform/api/service_records.h"
#include "platform/configuration/remote_config.h"

namespace platform {

// Which experiments ("tests") the remote configuration has put the player into. The device remembers each that
// it has seen, and tells the configuration so. Players may leave one, or all that come later: those are burnt.
class ABTest final : public core::Object {
 public:
  ABTest(ABTestOptions options, std::shared_ptr<RemoteConfig> remoteConfig);

  std::vector<ABTestTest> GetTests() const;  // of the configuration as it is now
  void DisableNewTests();
  void ResetDisableNewTests();
  void DisableSpecificTest(const std::string& testName);

 private:
  void Update();
  void Report(const std::vector<ABTestTest>& tests, const SegXPTracking& tracking) const;
  void Track(const std::vector<ABTestTest>& tests, const SegXPTracking& tracking) const;
  void TellConfiguration(const std::vector<ABTestTest>& tests) const;

  const ABTestOptions _options;
  const std::shared_ptr<RemoteConfig> _remoteConfig;
};

}  // namespace platform
