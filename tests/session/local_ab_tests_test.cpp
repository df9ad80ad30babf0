/*
 * Checks that an installation and an option count lead to a fixed group, with nothing to read
 * before InitializeTest. In the cases with options the group lies below their number, while zero
 * options still yield group 15.
 */
#include "session/local_ab_tests.h"

#include <gtest/gtest.h>

#include "analytics/rudara_analytics.h"

namespace session {

TEST(LocalABTests, PutAPlayerIntoTheSameGroupEachTime) {
  analytics::RudaraAnalytics analytics;
  const struct {
    const char* installation;
    uint32_t options, group;
  } cases[] = {{"0d6a-91cf", 4, 3}, {"0d6a-91cF", 16, 15}, {"0d6a-91c7", 2, 1},
               {"someone", 4, 2},   {"unusual", 4, 0},     {"", 4, 0},
               {"0d6a-91cf", 0, 15}};
  for (const auto& [installation, options, group] : cases) {
    LocalABTestsManager tests(installation);
    EXPECT_EQ(tests.GetValue("bar"), std::nullopt);
    tests.InitializeTest("bar", options, analytics);
    EXPECT_EQ(tests.GetValue("bar"), group) << installation << " of " << options;
  }
}

}  // namespace session
