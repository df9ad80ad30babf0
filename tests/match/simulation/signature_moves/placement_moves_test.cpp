/*
 * Checks signature moves that depend on where a ball lands or where the server stands. The rally
 * tests alternate StrikeTo for both players with chosen landing points and read the stacks and
 * attributes in between; the last one moves the server by hand and gives toss inputs. Order
 * matters: some bonuses appear only after the opponent's stroke, when the player is the receiver,
 * and the player's own stroke spends them.
 */
#include "match/model/components/character_critical_buff_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/the_tiger_component.h"
#include "match/model/components/underarm_serve_component.h"
#include "match/model/court_opponent_side.h"
#include "match/model/target_position.h"
#include "match/simulation/signature_moves/move_world.h"

namespace match::testing {
namespace {

// The opponent's strokes land in the middle of player 1's half, so they favour neither side.
constexpr core::Vector2 kReturn(0, -9);

// The test keeps a pointer to the same list that the move gets, so it can look up the spot the
// move has chosen.
std::shared_ptr<const TargetPositions> Spots(std::initializer_list<TargetPosition> spots) {
  return std::make_shared<TargetPositions>(spots);
}

TEST(Unstoppable, StacksWhileThePlayerChangesSides) {
  MoveWorld world;
  world.player.AddUnstoppable(1.4f, 1.2f, 4, CourtOpponentSide::None, false, false, false);
  world.Begin(4);

  const core::Vector2 left(-2, 9), right(2, 9), out(2, 15);
  // The first stroke has no side to compare with and gives 0. The ball that lands out leaves the
  // stack at 1 and isn't remembered as a side.
  const std::pair<core::Vector2, int> strokes[] = {{left, 0}, {right, 1}, {out, 1}, {left, 2}};
  for (const auto& [landing, stacks] : strokes) {
    world.StrikeTo(2, kReturn);
    world.StrikeTo(1, landing);
    world.Step(3);
    EXPECT_EQ(world.Stacks(), stacks);
  }
  // Forehand and backhand get each other's maximum on purpose.
  EXPECT_FLOAT_EQ(world.Attributes().ForehandAttributes().Power, 1.1f);
  // With 2 of 4 stacks, half of each bonus applies: 1 + 0.4 / 2 = 1.2 here and 1 + 0.2 / 2 = 1.1
  // above.
  EXPECT_FLOAT_EQ(world.Attributes().BackhandAttributes().Power, 1.2f);

  world.StrikeTo(2, kReturn);
  // The last stroke went left too, so staying on that side ends the move and drops both stacks.
  world.StrikeTo(1, left);
  world.Step();
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  EXPECT_EQ(world.Attributes().BackhandAttributes().Power, 1);
}

TEST(TheRockstar, StacksWithStrokesAcrossTheCourt) {
  MoveWorld world;
  world.player.AddTheRockstar(1.4f, 1.2f, 2, false);
  world.Begin(2);

  // The ball is struck from the middle, so strokes to either side cross the court.
  for (const int stacks : {1, 2, 2}) {
    world.StrikeTo(1, {2, 9});
    world.StrikeTo(2, kReturn);
    EXPECT_EQ(world.Stacks(), stacks);
  }
  EXPECT_EQ(world.Counted(), 1);  // not counted again once the stack is full
  EXPECT_FLOAT_EQ(world.Attributes().BackhandAttributes().Power, 1.4f);
  EXPECT_FLOAT_EQ(world.Attributes().BackhandAttributes().Accuracy, 1.2f);

  // Struck from x = -2 to x = -2, the ball stays on its side, which clears a full stack at once.
  world.StrikeTo(1, {-2, 9}, -2);
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  EXPECT_EQ(world.Attributes().BackhandAttributes().Power, 1);
}

TEST(TheMagician, LastsSomeStrokesAfterOneCloseToALine) {
  MoveWorld world;
  world.player.AddTheMagician(0.9f, 1.3f, 1.1f, 2, -1, false);
  world.Begin(1);
  const float speed = world.Attributes().CharacterSpeed();

  const core::Vector2 line(3.5f, 8), middle(0, 7), out(4.8f, 8);
  // It lands on the same point that gives two stacks later, but a serve doesn't start the move.
  world.StrikeTo(1, line);  // the player's serve
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  // A stroke near the line sets the stack to 2 rather than adding 2, so it goes from 1 back to 2.
  // A stroke to the middle spends one.
  const std::pair<core::Vector2, int> strokes[] = {{out, 0}, {line, 2}, {middle, 1}, {line, 2}, {middle, 1}};
  for (const auto& [landing, stacks] : strokes) {
    world.StrikeTo(2, kReturn);
    // The speed bonus holds only between the opponent's stroke and the player's answer; after the
    // answer the speed is back to normal, even with stacks left.
    EXPECT_FLOAT_EQ(world.Attributes().CharacterSpeed(),
                    world.player.hasSignatureMoveTrigger() ? speed * 1.1f : speed);
    world.StrikeTo(1, landing);
    EXPECT_EQ(world.Stacks(), stacks);
    EXPECT_EQ(world.Attributes().ForehandAttributes().Power, stacks > 0 ? 1.3f : 1);
    EXPECT_EQ(world.Attributes().CharacterSpeed(), speed);
  }
  world.StrikeTo(2, kReturn);
  world.StrikeTo(1, middle);
  world.Step();
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  EXPECT_EQ(world.Attributes().ForehandAttributes().Power, 1);
}

TEST(TheTiger, GivesTheStrokeAfterAHitCriticalPower) {
  MoveWorld world;
  const auto spots = Spots({{{-2, 9}, 1}, {{2, 9}, 1}, {{0, 5}, 1}});
  world.player.AddTheTiger(spots, 1.5f, 0, -1, -1);
  world.Begin(1);
  // The reference shows the component as it changes, so ChosenIndex is current at each check.
  const TheTigerComponent& move = world.player.theTiger();
  const auto spot = [&] { return spots->at(move.ChosenIndex).center; };

  world.StrikeTo(2, kReturn);
  // The spot lookup needs an index from 0 up, and -1 means that none is chosen. The test works
  // with whichever spot is picked.
  ASSERT_GE(move.ChosenIndex, 0);
  const int chosen = move.ChosenIndex;
  // An offset of 0.95 misses and 0.85 below hits, so the distance that counts is a little shorter
  // than the spot's 1.
  world.StrikeTo(1, spot() + core::Vector2(0.95f, 0));
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  world.StrikeTo(2, kReturn);
  EXPECT_EQ(move.ChosenIndex, chosen);  // still to be hit
  world.StrikeTo(1, spot() + core::Vector2(0.85f, 0));
  world.StrikeTo(2, kReturn);
  // The buff is checked after the opponent's stroke, in time for the player's next one.
  EXPECT_EQ(world.player.characterCriticalBuff().Value, 1.5f);

  world.StrikeTo(1, spot());  // this stroke is critical, but no new hit
  world.Step();
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger() || world.player.hasCharacterCriticalBuff());
  EXPECT_EQ(move.ChosenIndex, -1);
  // A new spot is chosen at the opponent's next stroke, not directly after the critical one.
  world.StrikeTo(2, kReturn);
  EXPECT_GE(move.ChosenIndex, 0);
  world.Serve(true);
  EXPECT_EQ(move.ChosenIndex, -1);
  EXPECT_EQ(world.Counted(), 1);
}

TEST(UnderarmServe, WantsTheServerToTossOnTheOfferedSpot) {
  MoveWorld world;
  const auto spots = Spots({{{0, -12}, 0.5f}, {{2, -12}, 0.5f}});
  world.player.AddUnderarmServe(spots, 1.5f, 1.2f, 1, 0, -1, -1, -1, -1);
  world.Begin(1);
  const UnderarmServeComponent& move = world.player.underarmServe();
  const auto toss = [&](float x) {
    world.gameState.rallyCounter().Rally += 1;  // a new serve
    if (!world.player.hasServer()) world.player.AddServer(0);
    // Going back to spot 0 before the step makes the offer predictable, and only then is the
    // player moved to where the toss happens.
    world.player.position().Position = {0, 0, -12};
    world.Step();
    EXPECT_EQ(move.ChosenIndex, 1);  // the player stands on spot 0, so the other one is offered
    world.player.position().Position.x = x;
    world.Input().AddThrowInput(world.NextTick(), 1);
    world.Step();
  };

  // The offered spot is at x = 2 with a radius of 0.5, so 1.4 is 0.6 away and too far, while 1.6
  // is 0.4 away and counts.
  toss(1.4f);
  EXPECT_FALSE(world.player.isUnderarmServeAnimation());
  toss(1.6f);
  EXPECT_TRUE(world.player.isUnderarmServeAnimation());
  EXPECT_EQ(world.player.characterCriticalBuff().Value, 1.5f);
  EXPECT_FLOAT_EQ(world.Attributes().ServeAttributes().Accuracy, 1.2f);

  // The bonus lasts as long as the player is the server; losing that role clears buff, accuracy
  // and the chosen spot together.
  world.player.RemoveServer();  // the serve was good
  world.Step();
  EXPECT_FALSE(world.player.isUnderarmServeAnimation() || world.player.hasCharacterCriticalBuff());
  EXPECT_EQ(world.Attributes().ServeAttributes().Accuracy, 1);
  EXPECT_EQ(move.ChosenIndex, -1);
}

}  // namespace
}  // namespace match::testing
