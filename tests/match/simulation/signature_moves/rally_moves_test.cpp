/*
 * Checks signature moves whose effect depends on how whole points went: their length, their
 * winner, an ace or the score. PointsWorld sets the stroke counter, point, score and rally number
 * directly instead of simulating balls. Tests play points with Play, or with Strike followed by
 * End when they need to look in between. Stacks are mostly read once End has begun the next serve,
 * because that is when these moves take hold.
 */
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/simulation/signature_moves/move_world.h"

namespace match::testing {
namespace {

// Whole points, as the match's rules report them.
class PointsWorld : public MoveWorld {
 public:
  void Strike(int32_t strokes) {
    for (; strokes > 0; --strokes) {
      ++player.rallyPlayerStrokeCounter().count;
      // Stepping after each stroke lets a move see every value of the counter, not just the final
      // one.
      Step(2);
    }
  }
  void RetryServe() {
    // The counter falls to 0 with no point reported, which is how a move can tell a replayed serve
    // from a finished point.
    player.rallyPlayerStrokeCounter().count = 0;
    Step(2);
  }
  // The point is over, and the next one's serve begins.
  void End(bool isWon, bool isAce = false) {
    // The point and the new score must be in place before the steps, so that moves can react to
    // them. The point is removed and the rally number raised only afterwards.
    gameState.AddPoint(isWon ? Team::A : Team::B, false);
    ++(isWon ? gameState.score().ScoreTeamA : gameState.score().ScoreTeamB);
    // The mark from an earlier win would otherwise remain, so a lost point takes it off.
    if (isWon)
      player.ReplaceScored(isAce);
    else if (player.hasScored())
      player.RemoveScored();
    Step(2);
    gameState.RemovePoint();
    ++gameState.rallyCounter().OfficialRally;
    RetryServe();
  }
  void Play(int32_t strokes, bool isWon) {
    Strike(strokes);
    End(isWon);
  }
};

TEST(NetRusher, ActsAfterEachPointWonWithFewStrokes) {
  PointsWorld world;
  world.player.AddNetRusher(1.1f, 1.2f, 1.3f, 3, 0, false, false, 0);
  world.Begin(1);
  const auto next = [&](int32_t strokes, bool isWon) {
    world.Play(strokes, isWon);
    return world.Stacks();
  };

  // The limit is 3 strokes: 4 are too many, while 3 below are enough. A won point without a stroke
  // doesn't count either.
  EXPECT_EQ(next(4, true), 0);
  world.Strike(1);
  world.RetryServe();
  EXPECT_EQ(world.Stacks(), 0) << "a serve that is played again is no point";
  EXPECT_EQ(next(2, false), 0);
  EXPECT_EQ(next(0, true), 0) << "a gift";
  EXPECT_EQ(next(3, true), 1);
  EXPECT_FLOAT_EQ(world.Attributes().VolleyAttributes().Accuracy, 1.2f);
  EXPECT_FLOAT_EQ(world.Attributes().VolleyAttributes().Power, 1.3f);
  EXPECT_FLOAT_EQ(world.Attributes().CurrentAgility(), 1.1f * world.Attributes().BaseAgility());
  EXPECT_EQ(next(1, true), 1);
  // The second short win only keeps the move going, so it isn't counted again; the lost point
  // after it ends the move.
  EXPECT_EQ(world.Counted(), 1);
  EXPECT_EQ(next(1, false), 0);
  EXPECT_EQ(world.Attributes().VolleyAttributes().Power, 1);
  EXPECT_EQ(world.Attributes().CurrentAgility(), world.Attributes().BaseAgility());
}

TEST(Resilient, ActsForThePointAfterALongOne) {
  PointsWorld world;
  world.player.AddResilient(1.1f, 1.2f, 1.3f, 5, 0, false, false, 0);
  world.Begin(1);

  world.Play(4, true);
  EXPECT_EQ(world.Stacks(), 0);
  world.Strike(7);
  // From the fifth stroke on, each one is counted: strokes 5, 6 and 7 make 3.
  EXPECT_EQ(world.Counted(), 3);
  EXPECT_EQ(world.Stacks(), 0) << "before the next point";
  // Losing the point makes no difference here, since only its length matters.
  world.End(false);
  EXPECT_EQ(world.Stacks(), 1);
  EXPECT_FLOAT_EQ(world.Attributes().BackhandAttributes().Power, 1.3f);
  world.Play(5, false);
  EXPECT_EQ(world.Stacks(), 1) << "another long one";
  world.Play(1, true);
  EXPECT_EQ(world.Stacks(), 0);
  EXPECT_EQ(world.Attributes().BackhandAttributes().Power, 1);
}

TEST(PutOnAShow, LastsSomePointsAfterTheLastAce) {
  PointsWorld world;
  world.player.AddPutOnAShow(1.1f, 1.3f, false, 2, -1, 0);
  world.Begin(2);

  // An ace is one stroke and a won point marked as such; the plain win below earns nothing.
  const auto ace = [&] {
    world.Strike(1);
    world.End(true, true);
  };
  world.Play(2, true);
  EXPECT_EQ(world.Stacks(), 0);
  ace();
  EXPECT_EQ(world.Stacks(), 2);
  EXPECT_FLOAT_EQ(world.Attributes().VolleyAttributes().Power, 1.3f);
  world.Play(3, false);
  // Any point without an ace takes one stack, won or lost, and a new ace fills the stack to 2
  // again.
  EXPECT_EQ(world.Stacks(), 1);
  ace();
  EXPECT_EQ(world.Stacks(), 2);
  EXPECT_EQ(world.Counted(), 2);
  world.Play(3, true);
  world.Play(3, true);
  EXPECT_EQ(world.Stacks(), 0);
  EXPECT_EQ(world.Attributes().VolleyAttributes().Power, 1);
}

TEST(OneHitOnePoint, GrowsWithTheDeficit) {
  PointsWorld world;
  world.player.AddOneHitOnePoint(1.4f, 1.2f, 1.6f, 2, false, 0);
  world.Begin(2);

  // Two points behind give the full bonus, so a stack is worth 0.4 / 2 = 0.2 for serves and 0.6 /
  // 2 = 0.3 for volleys. The third lost point adds nothing.
  for (const float stacks : {1, 2, 2}) {
    world.Play(1, false);
    EXPECT_EQ(world.Stacks(), stacks);
    EXPECT_FLOAT_EQ(world.Attributes().ServeAttributes().Power, 1 + 0.2f * stacks);
    EXPECT_FLOAT_EQ(world.Attributes().VolleyAttributes().Power, 1 + 0.3f * stacks);
  }
  EXPECT_EQ(world.Counted(), 1);  // reaching the maximum isn't counted
  // Three lost points take three won ones to level the score, although the stack stopped at 2. One
  // more lost point then gives one stack.
  for (int points = 0; points < 3; ++points) world.Play(1, true);
  EXPECT_EQ(world.Stacks(), 0);
  EXPECT_EQ(world.Attributes().ServeAttributes().Power, 1);
  world.Play(1, false);
  EXPECT_EQ(world.Stacks(), 1);
}

}  // namespace
}  // namespace match::testing
