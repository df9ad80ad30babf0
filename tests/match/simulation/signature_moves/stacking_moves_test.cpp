/*
 * Plays scripted points in a MoveWorld and checks how four moves gain stacks, how the stacks scale
 * the player's attributes and what ends them. A test gives player 1 the move with its maximum
 * factors, calls Begin with the same number as the move's stack limit, then lets strokes, serves
 * or scores drive it. Bonuses grow linearly, 1 + (maximum − 1) × stacks / limit, so the expected
 * factors follow from the arguments of the Add call.
 */
#include "match/simulation/signature_moves/move_world.h"
#include "match/simulation/signature_moves/signature_move.h"

namespace match::testing {
namespace {

// Landing points as x and signed distance from the net: player 1 aims at positive y, player 2 at
// negative.
const core::Vector2 kDeep(0, 9), kShort(2, 4), kBaseline(0, 11), kFarEnd(0, -9);

TEST(CantKeepUp, StacksWithEachStrokeIntoNoMansLandUntilThePointIsOver) {
  MoveWorld world;
  world.player.AddCantKeepUp(1.2f, 1.4f, 4, false);
  world.Begin(4);

  world.StrikeTo(1, kDeep);
  world.Step(5);  // the same stroke
  // A stroke raises the stack once, however many ticks it stays the current one.
  EXPECT_EQ(world.Stacks(), 1);
  EXPECT_EQ(world.player.signatureMoveAudioTrigger().SfxTriggerType, SmSfxTriggerType::Start);
  EXPECT_TRUE(world.player.hasSignatureMoveVfx());
  world.StrikeTo(2, kFarEnd);
  EXPECT_EQ(world.Stacks(), 1);
  world.StrikeTo(1, kShort);
  EXPECT_EQ(world.Stacks(), 1);
  world.StrikeTo(2, kFarEnd);
  world.StrikeTo(1, kBaseline);
  EXPECT_EQ(world.Stacks(), 2);
  EXPECT_EQ(world.player.signatureMoveAudioTrigger().SfxTriggerType, SmSfxTriggerType::Stack);
  // Forehand and backhand get each other's maximum on purpose.
  EXPECT_FLOAT_EQ(world.Attributes().ForehandAttributes().Power, 1.2f);
  // With 2 of 4 stacks half of each bonus applies: 1 + 0.4 × 2/4 = 1.2 for the forehand, 1 + 0.2 ×
  // 2/4 = 1.1 for the backhand.
  EXPECT_FLOAT_EQ(world.Attributes().BackhandAttributes().Power, 1.1f);

  for (int strokes = 0; strokes < 3; ++strokes) {
    world.StrikeTo(2, kFarEnd);
    world.StrikeTo(1, kDeep);
  }
  EXPECT_EQ(world.Stacks(), 4);
  EXPECT_EQ(world.Counted(), 4);  // not counted again once the stack is full

  world.Serve(true);
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  EXPECT_EQ(world.Attributes().ForehandAttributes().Power, 1);
}

TEST(NormalizeBuff, StaysFiniteWithoutALimit) {
  // Dividing by a limit of 0 would give infinity, so the neutral factor 1 is expected. With limit
  // 4 it is 1 + 0.5 × 2/4 = 1.25.
  EXPECT_EQ(moves::NormalizeBuff(1.5f, 0, 2), 1);
  EXPECT_EQ(moves::NormalizeBuff(1.5f, 4, 2), 1.25f);
}

TEST(CantTouchThis, StacksWithEachStrokeIntoTheServiceBoxes) {
  MoveWorld world;
  world.player.AddCantTouchThis(1.4f, 1.2f, 4, false);
  world.Begin(4);
  const float agility = world.Attributes().CurrentAgility();

  // The serve ends only after the stroke, as on a client that hears of it late.
  world.Serve(true);
  world.StrikeTo(1, kShort);
  world.Step(3);
  EXPECT_EQ(world.Stacks(), 1);
  world.Serve(false);
  world.StrikeTo(2, kFarEnd);
  world.StrikeTo(1, kDeep);
  EXPECT_EQ(world.Stacks(), 1);
  world.StrikeTo(2, kFarEnd);
  world.StrikeTo(1, kShort);
  EXPECT_EQ(world.Stacks(), 2);
  EXPECT_EQ(world.Counted(), 2);
  EXPECT_FLOAT_EQ(world.Attributes().VolleyAttributes().Power, 1.2f);
  EXPECT_FLOAT_EQ(world.Attributes().CurrentAgility(), agility * 1.1f);

  world.gameState.isIntermission(true);
  world.Step();
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  EXPECT_EQ(world.Attributes().VolleyAttributes().Power, 1);
  // Agility must return to exactly its earlier value, so the bonus may leave no rounding error
  // behind.
  EXPECT_EQ(world.Attributes().CurrentAgility(), agility);
}

TEST(EdgeStriker, StacksBehindTheBaselineAndEndsInsideTheCourt) {
  MoveWorld world;
  world.player.AddEdgeStriker(1.2f, 1.4f, 2, false);
  world.Begin(2);
  const float baseline = world.rules->CourtProperties().SinglesCourtRect().YMax();

  world.StrikeTo(1, kDeep, 0, baseline + 1);
  world.StrikeTo(2, kFarEnd);
  // A position 0.05 inside the baseline still counts as behind it, while 2 inside ends the move.
  world.StrikeTo(1, kDeep, 0, baseline - 0.05f);
  world.Step(3);
  EXPECT_EQ(world.Stacks(), 2);
  EXPECT_EQ(world.Counted(), 1);  // reaching the maximum isn't counted
  EXPECT_FLOAT_EQ(world.Attributes().ForehandAttributes().Power, 1.2f);
  EXPECT_FLOAT_EQ(world.Attributes().BackhandAttributes().Power, 1.4f);

  world.StrikeTo(2, kFarEnd);
  world.StrikeTo(1, kDeep, 0, baseline - 2);
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  EXPECT_EQ(world.Attributes().ForehandAttributes().Power, 1);
}

TEST(BackOnMyFeet, GrowsWithThePointsBehindAtEachServe) {
  MoveWorld world;
  world.player.AddBackOnMyFeet(1.3f, 3, false, 0);
  world.Begin(3);
  const float agility = world.Attributes().CurrentAgility();

  struct Case {
    int32_t A, B;
    float Stacks, Agility;
    int32_t Counted;
  };
  // The cases share one world, so their order matters and Counted is a running total. Stacks are B
  // − A, held between 0 and 3: 0:5 gives 3 stacks, but as that is the limit, Counted stays at 2.
  for (const auto& [a, b, stacks, factor, counted] :
       {Case{0, 0, 0, 1, 0}, Case{0, 1, 1, 1.1f, 1}, Case{0, 2, 2, 1.2f, 2}, Case{0, 5, 3, 1.3f, 2},
        Case{5, 5, 0, 1, 2}, Case{5, 6, 1, 1.1f, 3}, Case{7, 6, 0, 1, 3}}) {
    SCOPED_TRACE(std::to_string(a) + ":" + std::to_string(b));
    world.gameState.score().ScoreTeamA = a;
    world.gameState.score().ScoreTeamB = b;
    world.Serve(true);
    world.Serve(false);
    EXPECT_EQ(world.Stacks(), stacks);
    EXPECT_FLOAT_EQ(world.Attributes().CurrentAgility(), agility * factor);
    EXPECT_EQ(world.Counted(), counted);
  }
}

}  // namespace
}  // namespace match::testing
