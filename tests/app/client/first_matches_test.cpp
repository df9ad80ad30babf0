/*
 * Plays a new player's first three matches with a simulated novice. Options are adapted to the
 * stored progress before each match and its result is recorded after it, so each match depends on
 * those before.
 */
#include "app/client/first_matches.h"

#include <gtest/gtest.h>

#include "app/client/auto_player.h"
#include "app/client/client_test.h"
#include "engine/core/frame.h"
#include "engine/core/preferences.h"

namespace app {
namespace {

struct FirstMatchesTest : ClientTest {
  FirstMatchesTest() { core::Preferences::DeleteAll(); }
  ~FirstMatchesTest() override { core::Preferences::DeleteAll(); }
};

// The novice swipes late and is unsure of direction and strength.
TEST_F(FirstMatchesTest, ANoviceWinsOneAgainstAnOpponentWithinThree) {
  bool hasWon = false;
  for (int32_t played = 0; played < 3; ++played) {
    PlayedMatchOptions options = FirstMatches::AdaptToProgress({});
    EXPECT_EQ(options.Lesson, played == 0 ? MatchLesson::Coach : MatchLesson::None);
    // After the coached match the opponent is very easy until the first win. If the second match
    // is won, the third has no set level.
    EXPECT_EQ(options.BotLevel, played == 0 || hasWon ? "" : "supereasy");
    // A fixed seed for each match makes the outcome repeatable.
    options.Seed = played;
    PlayedMatch match(options);
    while (!match.Contexts()) core::Frame::Step();
    const AutoPlayer novice(*match.Match(), {.Late = 0.45f, .Turned = 15, .Misjudged = 0.25f});
    while (!match.HasEnded()) core::Frame::Step();
    FirstMatches::OnPlayed(options, match.IsWon());
    // The coached match doesn't count as a win against an opponent.
    hasWon |= played > 0 && match.IsWon();
  }
  EXPECT_TRUE(hasWon);
  // A level that was asked for is kept, whatever the progress.
  EXPECT_EQ(FirstMatches::AdaptToProgress({.BotLevel = "hard"}).BotLevel, "hard");
}

}  // namespace
}  // namespace app
