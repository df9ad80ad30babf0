#pragma once

namespace analytics {
class RudaraAnalytics;
}

namespace session {

// Puts players into test groups without asking a server: by the last digit of their installation's id, so
// that a player is always in the same group.
class LocalABTestsManager {
 public:
  explicit LocalABTestsManager(std::string_view firstInstallId)
      : _fiuAsInt(BreakFIUIntoInt(firstInstallId)) {}

  void InitializeTest(const std::string& abTestName, uint32_t quantityOfOptions,
                      analytics::RudaraAnalytics& analytics);
  std::optional<uint32_t> GetValue(const std::string& abTestName) const;  // nullopt if there is no such test

  static uint32_t BreakFIUIntoInt(std::string_view firstInstallId);  // 0 to 15

 private:
  const uint32_t _fiuAsInt;
  std::map<std::string, uint32_t> _runningTests;
};

}  // namespace session
