/*
 * Checks moves that follow the player's stamina, the strokes of a point or the strength of the
 * decks. The stamina tests write the component directly and step the world, so the bonus must
 * follow the current value and not a history of strokes. The others script serves and strokes with
 * StrikeTo and check on which stroke a move begins and ends. Counted is compared as well, because
 * it rises by different rules than Stacks.
 */
#include "match/model/components/deck_power_component.h"
#include "match/model/components/stamina_component.h"
#include "match/simulation/signature_moves/move_world.h"

namespace match::testing {
namespace {

const core::Vector2 kThere(0, 9), kBack(0, -9);

TEST(Focused, FadesWithThePointsStaminaAndReturnsWithIt) {
  MoveWorld world;
  world.player.AddFocused(1.3f, 1.1f, 0);
  world.Begin(100);
  StaminaComponent& stamina = world.player.stamina();
  // The bonus is measured against RallyValue: 40 of 80 left gives 1 + 0.3 × 0.5 = 1.15 for power,
  // 1 + 0.1 × 0.5 = 1.05 for accuracy, and 50 stacks, which here are percent.
  stamina.RallyValue = 80;

  const auto powerAt = [&](float left) {
    stamina.CurrentValue = left;
    world.Step(2);
    return world.Attributes().VolleyAttributes().Power;
  };
  EXPECT_FLOAT_EQ(powerAt(80), 1.3f);
  EXPECT_FLOAT_EQ(powerAt(40), 1.15f);
  EXPECT_FLOAT_EQ(world.Attributes().ServeAttributes().Accuracy, 1.05f);
  EXPECT_EQ(world.Stacks(), 50);
  // Stamina below zero gives the plain factor 1, not a penalty, and removes the trigger. Refilling
  // starts the move a second time, hence the count of 2.
  EXPECT_EQ(powerAt(-1), 1);
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  EXPECT_FLOAT_EQ(powerAt(80), 1.3f);
  EXPECT_EQ(world.Counted(), 2);
}

TEST(GoldenBoy, GrowsWithTheStaminaUsedUp) {
  struct Case {
    float Threshold, Left, Share;
  };
  // Share is (1 − left) / (1 − threshold), at most 1: with 0.4 and 0.7 it is 0.3 / 0.6 = 0.5. A
  // threshold of −1 works like 0, and 1.5 like 0.99, where 0.005 / 0.01 = 0.5, so the divisor
  // never reaches zero.
  for (const auto& [threshold, left, share] :
       {Case{0.4f, 1, 0}, Case{0.4f, 0.7f, 0.5f}, Case{0.4f, 0.4f, 1}, Case{0.4f, 0, 1}, Case{-1, 0.7f, 0.3f},
        Case{1.5f, 0.995f, 0.5f}}) {
    SCOPED_TRACE(left);
    MoveWorld world;
    world.player.AddGoldenBoy(1.2f, 1.4f, 1.1f, threshold, 0);
    world.Begin(1);
    const float agility = world.Attributes().CurrentAgility();
    world.Step();
    world.player.stamina().CurrentValue = world.player.stamina().MaxValue * left;
    world.Step(2);
    EXPECT_NEAR(world.Attributes().ForehandAttributes().Power, 1 + 0.2f * share, 1e-4f);
    EXPECT_NEAR(world.Attributes().BackhandAttributes().Power, 1 + 0.4f * share, 1e-4f);
    EXPECT_NEAR(world.Attributes().CurrentAgility(), agility * (1 + 0.1f * share), 1e-4f);
    EXPECT_NEAR(world.Stacks(), share * 100, 0.01f);
    EXPECT_EQ(world.Counted(), 1);
  }
}

TEST(Hotshot, StrengthensTheServeAndTheFirstStrokesOfEachPoint) {
  MoveWorld world;
  world.player.AddHotshot(1.2f, 1.1f, 3, 0, false);
  world.Begin(3);

  world.Serve(true);
  EXPECT_EQ(world.Stacks(), 3);
  EXPECT_FLOAT_EQ(world.Attributes().ServeAttributes().Power, 1.2f);
  EXPECT_EQ(world.Counted(), 1);
  for (const float left : {2, 1, 0}) {
    // Read before the stroke, so the last one still has the full 1.1; the bonus doesn't shrink
    // with the strokes left.
    EXPECT_FLOAT_EQ(world.Attributes().ForehandAttributes().Accuracy, 1.1f);
    world.StrikeTo(1, kThere);
    world.Step();
    EXPECT_EQ(world.Stacks(), left);
    world.Serve(false);
    world.StrikeTo(2, kBack);
  }
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  EXPECT_EQ(world.Attributes().ForehandAttributes().Accuracy, 1);
  EXPECT_EQ(world.Counted(), 3);

  world.Serve(true);
  EXPECT_EQ(world.Stacks(), 3);
  EXPECT_EQ(world.Counted(), 4);
}

TEST(Adaptable, LendsTheSecondStrokeTheBestOnesQuality) {
  AttributesWrapper attributes = AveragePlayer();
  attributes.Physics->ForehandAttributes = {50, 10};
  attributes.Physics->BackhandAttributes = {40, 20};
  attributes.Physics->VolleyAttributes = {64, 32};
  MoveWorld world(attributes);
  world.player.AddAdaptable(0.75f, false);
  world.Begin(1);

  world.StrikeTo(1, kThere);
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  world.StrikeTo(2, kBack);
  EXPECT_EQ(world.Stacks(), 1);
  const auto powers = [&] {
    const GameplayAttributes& now = world.Attributes();
    return std::array{now.ForehandAttributes().Power, now.BackhandAttributes().Power,
                      now.VolleyAttributes().Power};
  };
  // The best stroke is the volley, and 0.75 × 64 = 48. That lifts the backhand from 40, but the
  // forehand keeps its own 50, as the move never lowers a value. Accuracy follows the same rule:
  // 0.75 × 32 = 24.
  EXPECT_EQ(powers(), (std::array{50.f, 48.f, 64.f}));
  EXPECT_EQ(world.Attributes().BackhandAttributes().Accuracy, 24);
  world.StrikeTo(1, kThere);
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  EXPECT_EQ(powers(), (std::array{50.f, 40.f, 64.f}));
  // The move is spent for this point; only the next serve makes it possible again.
  world.StrikeTo(2, kBack);
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());

  world.Serve(true);
  world.Serve(false);
  world.StrikeTo(1, kThere);
  world.Receive(1);  // the next tick plans the stroke
  world.Step();
  EXPECT_EQ(world.Stacks(), 1);
  EXPECT_EQ(world.Counted(), 2);
}

TEST(FlyingThroughTheField, IsForWhoeverBringsTheStrongestDeck) {
  for (const float opponent : {90, 100, 110}) {
    MoveWorld world;
    world.player.AddFlyingThroughTheField(1.2f, 1.3f);
    world.player.AddDeckPower(100);
    world.opponent.AddDeckPower(opponent);
    world.Begin(1);
    EXPECT_EQ(world.Counted(), 0);
    world.Serve(true);
    world.Serve(false);
    // A tie counts as strongest, so opponents with 90 and 100 let the move start and 110 doesn't.
    // Nothing is counted before the first serve.
    EXPECT_EQ(world.Counted(), opponent <= 100);
    EXPECT_EQ(world.Attributes().ForehandAttributes().Power, opponent <= 100 ? 1.2f : 1);
    EXPECT_EQ(world.Attributes().BackhandAttributes().Power, opponent <= 100 ? 1.3f : 1);
  }
}

}  // namespace
}  // namespace match::testing
