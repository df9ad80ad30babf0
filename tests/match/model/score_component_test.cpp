/*
 * Checks the rule for winning a game and the list of last-stroke errors.
 */
#include "match/model/components/score_component.h"

#include <gtest/gtest.h>

namespace match {
namespace {

TEST(Score, IsGameWithALeadOfTwoOrAfterAnAdvantage) {
  struct Case {
    int32_t a, b;
    bool won;
  };
  // Reaching 4 points needs a lead of two, so 4 to 3 isn't won. After 4 to 4 the next point
  // decides, which makes 5 to 4 a win.
  for (const Case& c : {Case{4, 2, true},
                        {2, 4, true},
                        {4, 3, false},
                        {3, 4, false},
                        {4, 4, false},
                        {5, 3, true},
                        {5, 4, true},
                        {3, 0, false}}) {
    ScoreComponent score;
    score.ScoreTeamA = c.a;
    score.ScoreTeamB = c.b;
    EXPECT_EQ(score.IsGame(4), c.won) << c.a << " to " << c.b;
  }
}

TEST(Score, KeepsTheLastStrokeOfEveryRally) {
  ScoreComponent score;
  score.RegisterLastStrokeRadialErrorCandidate(0.3f, 2);
  score.RegisterLastStrokeRadialErrorCandidate(0.1f, 1);
  // Place 1 holds its own value, and place 0, for which nothing was registered, holds 0.3 like
  // place 2.
  EXPECT_EQ(score.LastStrokeRadialError, (std::vector{0.3f, 0.1f, 0.3f}));
  EXPECT_TRUE(score.LastStrokeBallScore.empty());
}

}  // namespace
}  // namespace match
