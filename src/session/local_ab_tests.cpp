/*
 * Turns the last hexadecimal digit of an installation's id into an option for each test, keeps it
 * under the test's name and reports it to analytics.
 */
#include "session/local_ab_tests.h"

#include "analytics/rudara_analytics.h"

namespace session {

uint32_t LocalABTestsManager::BreakFIUIntoInt(std::string_view firstInstallId) {
  uint32_t digit = 0;
  // A character that isn't hexadecimal leaves `digit` at 0, just like an empty id.
  if (!firstInstallId.empty()) std::from_chars(&firstInstallId.back(), &firstInstallId.back() + 1, digit, 16);
  return digit;
}

void LocalABTestsManager::InitializeTest(const std::string& abTestName, uint32_t quantityOfOptions,
                                         analytics::RudaraAnalytics& analytics) {
  // An id that ends in "b" gives 11, so with 3 options the player gets 11 % 3 = 2. The check for 0
  // avoids a division by zero.
  const uint32_t option = quantityOfOptions ? _fiuAsInt % quantityOfOptions : _fiuAsInt;
  _runningTests[abTestName] = option;
  analytics.InitializeTest(abTestName, option);
}

std::optional<uint32_t> LocalABTestsManager::GetValue(const std::string& abTestName) const {
  const auto found = _runningTests.find(abTestName);
  return found == _runningTests.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace session
