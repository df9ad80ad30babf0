#include "platform/popups/platform_requests.h"

#include <gtest/gtest.h>

namespace platform {
namespace {

TEST(PlatformRequestsTest, NumbersAmongTheGamesParametersAreNumbers) {
  const NameValues query = AppendRequestParams(
      {{"", "dropped"}, {"a", "123456789"}, {"b", " 1.5 "}, {"c", "True"}, {"d", "12 apples"}, {"e", "nan"}},
      {{"language", "en"}});
  ASSERT_EQ(query.size(), 2);
  EXPECT_EQ(query[1].first, "request_params");
  EXPECT_EQ(query[1].second, R"({"a":123456789,"b":1.5,"c":"True","d":"12 apples","e":"nan"})");
  EXPECT_EQ(AppendRequestParams({})[0].second, "{}");
}

}  // namespace
}  // namespace platform
