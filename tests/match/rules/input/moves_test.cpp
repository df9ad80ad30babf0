/*
 * Checks how taps and the stick become moves of the player. A test raises finger events or sets
 * the stick, steps the world, and compares the moves that match.seen has gathered. The fixture
 * first limits walking to one rectangle and gives the ball a receiver, which one test takes away
 * again to see the ball being received.
 */
#include "match/rules/input/input_world.h"

using namespace match;
using namespace match::testing;
using core::Vector3;

namespace {

class Moves : public ::testing::Test {
 protected:
  Moves() {
    GameStateEntity& area = match.world.contexts.gameState.CreateEntity();
    area.AddWalkArea(1);
    // Given as left, near edge, width and depth, this spans x from -6 to 6 and z from -16 to -1. A
    // tap at z 8 therefore becomes a move to z -1.
    area.AddRect({-6, -16, 12, 15});
    PreventReceiving();
  }
  // The ball has a receiver already, so the player's game doesn't ask to receive it.
  void PreventReceiving() { match.ball.AddExpectedReceiver(1); }
  void Tap(Vector3 point) { match.finger->Tapped.Raise(match.view->WorldToScreenPoint(point)); }
  // The targets are all moves since the test began, not since the last call. A wrong count leaves
  // this helper before the loop, so no index runs past the end, but the calling test goes on.
  void ExpectMoves(std::initializer_list<Vector3> targets) {
    ASSERT_EQ(match.seen->moves.size(), targets.size());
    for (size_t i = 0; i < targets.size(); ++i)
      EXPECT_LT(core::Distance(match.seen->moves[i].Position, targets.begin()[i]), 0.01f)
          << core::ToString(match.seen->moves[i].Position);
  }

  InputWorld match;
};

TEST_F(Moves, GoWhereTheGroundIsTappedWithinTheWalkArea) {
  Tap({-3, 0, -9});
  match.world.Step();
  Tap({1, 0, 8});  // beyond the net
  match.world.Step();
  match.finger->DoubleTapped.Raise({270, 1165});  // the sky
  match.world.Step();
  ExpectMoves({{-3, 0, -9}, {1, 0, -1}});
  EXPECT_EQ(match.seen->moves[1].SimulationTick, 2);
}

TEST_F(Moves, WaitWhileThePlayerStrikes) {
  match.world.Swing(match.player);
  Tap({-3, 0, -9});
  match.world.Step();
  Tap({2, 0, -9});
  match.world.Step();
  ExpectMoves({});
  match.player.RemoveStroking();
  match.world.Step(2);
  // Just the later of the two taps is sent, on the first step after the stroke, which is tick 3.
  ExpectMoves({{2, 0, -9}});
  EXPECT_EQ(match.seen->moves[0].SimulationTick, 3);

  // Waiting moves are dropped when the next rally begins.
  match.player.isLockedMovement(true);
  Tap({0, 0, -9});
  match.world.Step();
  match.world.gameState.AddPoint(Team::A, false);
  match.player.isLockedMovement(false);
  match.world.Step();
  EXPECT_EQ(match.seen->moves.size(), 1u);
}

// Otherwise the server would move the player, while the player's own game drops the move.
TEST_F(Moves, DontBeginWithAServe) {
  for (const bool isRetried : {false, true}) {
    isRetried ? match.world.gameState.AddRetryServe(1, false) : match.world.gameState.AddStartRally(1);
    Tap({-3, 0, -9});
    match.stick->stick = {0, 0.8f};
    match.world.Step();
    isRetried ? match.world.gameState.RemoveRetryServe() : match.world.gameState.RemoveStartRally();
  }
  ExpectMoves({});
  match.world.Step(2);
  EXPECT_FALSE(match.seen->moves.empty()) << "the stick still points there";
}

TEST_F(Moves, FollowTheStickAndEndWithIt) {
  const auto steer = [this](core::Vector2 stick, int32_t steps) {
    match.stick->stick = stick;
    for (; steps > 0; --steps) {
      match.world.Step();
      match.world.contexts.time.Now += 0.05;
    }
  };
  steer({0, 0.25f}, 3);
  ExpectMoves({});
  steer({0, 0.8f}, 5);  // the same move is sent again after 0.15 s
  // Letting go sends one last move, to z -12, which stops the player 1.6 short of the earlier
  // targets.
  steer({}, 3);
  ExpectMoves({{1, 0, -10.4f}, {1, 0, -10.4f}, {1, 0, -12}});
}

TEST_F(Moves, TheOpponentsBallIsReceived) {
  match.ball.RemoveExpectedReceiver();
  match.world.Step();
  EXPECT_EQ(match.seen->receives, 1);
  match.ball.ReplaceOwner(1);
  match.world.Step();
  EXPECT_EQ(match.seen->receives, 1);
}

}  // namespace
