#include "match/simulation/signature_moves/move_world.h"

namespace match::testing {
namespace {

TEST(CantKeepUp, StacksWithEachStrokeIntoNoMansLandUntilThePointIsOver) {
  MoveWorld world;
  world.player.AddCantKeepUp(1.2f, 1.4f, 4, false);
  world.Begin(4);

  const core::Vector2 deep(0, 9), short_(2, 4), baseline(0, 11);
  world.StrikeTo(1, deep);
  world.Step(5);  // the same stroke
  EXPECT_EQ(world.Stacks(), 1);
  EXPECT_EQ(world.player.signatureMoveAudioTrigger().SfxTriggerType, SmSfxTriggerType::Start);
  EXPECT_TRUE(world.player.hasSignatureMoveVfx());
  world.StrikeTo(2, {0, -9});
  EXPECT_EQ(world.Stacks(), 1);
  world.StrikeTo(1, short_);
  EXPECT_EQ(world.Stacks(), 1);
  world.StrikeTo(1, baseline);
  EXPECT_EQ(world.Stacks(), 2);
  EXPECT_EQ(world.player.signatureMoveAudioTrigger().SfxTriggerType, SmSfxTriggerType::Stack);
  EXPECT_FLOAT_EQ(world.Attributes().ForehandAttributes().Power, 1.2f);  // the other stroke's maximum
  EXPECT_FLOAT_EQ(world.Attributes().BackhandAttributes().Power, 1.1f);

  for (int strokes = 0; strokes < 3; ++strokes) {
    world.StrikeTo(2, {0, -9});
    world.StrikeTo(1, deep);
  }
  EXPECT_EQ(world.Stacks(), 4);
  EXPECT_EQ(world.Counted(), 4);  // no longer once it is full

  world.Serve(true);
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  EXPECT_EQ(world.Attributes().ForehandAttributes().Power, 1);
}

}  // namespace
}  // namespace match::testing
