#include "app/headless/bot_match.h"

#include <gtest/gtest.h>

#include <sstream>

namespace app {
namespace {

TEST(BotMatch, EveryPairingPlaysToTheEnd) {
  const char* levels[] = {"supereasy", "easy", "medium", "hard"};
  int32_t seed = 0;
  for (const char* level : levels) {
    for (const char* opponent : levels) {
      SCOPED_TRACE(std::string(level) + " against " + opponent);
      const BotMatchResult result = PlayBotMatch({++seed, 3, level, opponent, false}, nullptr);
      ASSERT_NE(result.Winner, 0);
      EXPECT_GE(std::max(result.Score1, result.Score2), 3);
    }
  }
}

TEST(BotMatch, TheSameSeedGivesTheSameMatch) {
  const auto told = [](int32_t seed) {
    std::ostringstream out;
    PlayBotMatch({seed, 5, "medium", "hard", true}, &out);
    return out.str();
  };
  EXPECT_EQ(told(7), told(7));
  EXPECT_NE(told(7), told(8));
}

TEST(BotMatch, NoSideOfTheCourtIsFavoured) {
  int32_t first = 0;
  for (int32_t seed = 1; seed <= 60; ++seed)
    first += PlayBotMatch({seed, 5, "hard", "hard", false}, nullptr).Winner == 1;
  EXPECT_GE(first, 20);
  EXPECT_LE(first, 40);
}

}  // namespace
}  // namespace app
