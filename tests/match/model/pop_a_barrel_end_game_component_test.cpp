/*
 * Checks when a match counts as finished, depending on the ball's flags and on a timeout after the
 * end tick.
 */
#include "match/model/components/pop_a_barrel_end_game_component.h"

#include <gtest/gtest.h>

#include "match/model/game_context.h"

namespace match {
namespace {

TEST(PopABarrelEndGame, WaitsForTheLastBallButNotForEver) {
  GameContext game;
  GameEntity& ball = game.CreateEntity();
  ball.isInGame(true);
  PopABarrelEndGameComponent end;
  end.EndMatchTick = 100;
  end.EndMatchTimeoutSeconds = 1;
  // One second at 0.05 seconds a tick is 20 ticks, so tick 120 is still within the timeout and 121
  // is the first one past it.
  EXPECT_FALSE(end.MatchFinished(ball, 120, 0.05f));
  EXPECT_TRUE(end.MatchFinished(ball, 121, 0.05f));

  // With the game time finished, tick 110 is within the timeout, so the ball decides: being
  // invisible or out of the game is enough to end the match.
  end.GameTimeFinished = true;
  EXPECT_FALSE(end.MatchFinished(ball, 110, 0.05f));
  ball.isInvisible(true);
  EXPECT_TRUE(end.MatchFinished(ball, 110, 0.05f));
  ball.isInvisible(false);
  ball.isInGame(false);
  EXPECT_TRUE(end.MatchFinished(ball, 110, 0.05f));

  // Late in a long match, the tick plus the timeout doesn't fit into 32 bits.
  end.GameTimeFinished = false;
  end.EndMatchTick = INT32_MAX - 10;
  EXPECT_FALSE(end.MatchFinished(ball, INT32_MAX, 0.05f));
}

}  // namespace
}  // namespace match
