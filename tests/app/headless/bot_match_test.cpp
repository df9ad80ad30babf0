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

TEST(BotMatch, RalliesOfEqualPlayersAreFairAndVaried) {
  int32_t first = 0, rallies = 0, strokes = 0, opened = 0, winners = 0, faults = 0;
  for (int32_t seed = 1; seed <= 60; ++seed) {
    const BotMatchResult match = PlayBotMatch({seed, 5, "medium", "medium", false}, nullptr);
    first += match.Winner == 1;
    rallies += std::ssize(match.RallyLengths);
    strokes += std::accumulate(match.RallyLengths.begin(), match.RallyLengths.end(), 0);
    opened += match.RallyLengths.front() > 0;
    winners += match.Winners;
    faults += match.ServeFaults;
  }
  EXPECT_GE(first, 20);
  EXPECT_LE(first, 40);
  EXPECT_GT(opened, 50) << "first rallies have strokes, too";
  EXPECT_GE(strokes, 4 * rallies);
  EXPECT_LE(strokes, 12 * rallies);
  EXPECT_GT(winners, rallies / 5);
  EXPECT_GT(rallies - winners, rallies / 5);
  EXPECT_LT(faults, rallies / 10);
}

TEST(BotMatch, TheBetterLevelWins) {
  const char* levels[] = {"supereasy", "easy", "medium", "hard"};
  for (size_t i = 1; i < std::size(levels); ++i) {
    int32_t won = 0;
    for (int32_t seed = 1; seed <= 5; ++seed)
      won += PlayBotMatch({seed, 5, levels[i], levels[i - 1], false}, nullptr).Winner == 1;
    EXPECT_GE(won, 4) << levels[i] << " against " << levels[i - 1];
  }
}

}  // namespace
}  // namespace app
