/*
 * Checks moves that react to the player's own strokes: where they land, how easy the incoming ball
 * is, how strong or how good the stroke was. Small lambdas play one whole stroke, including its
 * clean-up, and return the stack, so that a test reads as a list of strokes and results. The
 * components on the player and the ball are set by hand in place of the systems that would make
 * them. TakeRequest tells whether the effects were asked for since it was last called.
 */
#include "match/model/components/character_critical_buff_component.h"
#include "match/model/components/fast_forward_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/simulation/signature_moves/move_world.h"

namespace match::testing {
namespace {

TEST(Sniper, StacksForLinesAndLosesSomeWithEachPoint) {
  MoveWorld world;
  world.player.AddSniper(1.5f, 1.2f, 0.25f, 10, 4, 2, false, false, false);
  world.Begin(10);
  const auto strike = [&](core::Vector2 landing) {
    // The opponent's stroke comes first so that the player's next one is taken as new.
    world.StrikeTo(2, {0, -9});
    world.StrikeTo(1, landing);
    world.Step(3);
    return world.Stacks();
  };

  // The x of 3.9 is about 0.2 short of the singles side line at 4.115 and still counts as on it.
  const core::Vector2 sideLine(3.9f, 5), serviceLine(1, 6.4f), corner(3.9f, 6.4f), open(2, 9);
  EXPECT_EQ(strike(open), 0);
  EXPECT_EQ(strike(serviceLine), 2);
  // The corner touches both lines but earns 4, the same as the side line alone, not 4 + 2. At 6 of
  // 10 stacks the forehand has 1 + 0.5 × 0.6 = 1.3.
  EXPECT_EQ(strike(corner), 6);
  EXPECT_FLOAT_EQ(world.Attributes().ForehandAttributes().Power, 1.3f);
  EXPECT_FLOAT_EQ(world.Attributes().BackhandAttributes().Power, 1.12f);
  EXPECT_EQ(strike(sideLine), 10);
  EXPECT_EQ(world.Counted(), 2);
  EXPECT_TRUE(world.TakeRequest());
  EXPECT_EQ(strike(open), 10);
  EXPECT_FALSE(world.TakeRequest());
  // With a full stack another line can't add anything, yet it asks for the effects again; the open
  // ball before it didn't.
  EXPECT_EQ(strike(sideLine), 10);
  EXPECT_TRUE(world.TakeRequest());

  for (const float left : {8, 6, 4, 2, 0}) {
    // A higher OfficialRally is what marks a new point here, and it costs 2 stacks.
    ++world.gameState.rallyCounter().OfficialRally;
    world.Step(3);
    EXPECT_EQ(world.Stacks(), left);
  }
  EXPECT_EQ(world.Attributes().ForehandAttributes().Power, 1);
}

// An easy ball comes to the player's forehand after the player's first stroke of the point.
class EasyBallWorld : public MoveWorld {
 public:
  // The defaults meet the conditions of the move when chance is 1, so a test can break a single
  // one and see the move fail to start.
  explicit EasyBallWorld(float chance, int32_t minScore = 1, StrokeType stroke = StrokeType::Forehand) {
    player.AddSmash360(1.5f, chance, minScore, false, 0, -1);
    Begin(1);
    player.rallyPlayerStrokeCounter().count = 1;
    player.AddReceiver(1);
    player.AddStrokeContact(10, 20, {0, 1, -11}, stroke, ScoreVariables(), false);
  }
};

TEST(Smash360, MakesOneForehandCritical) {
  EasyBallWorld world(1);
  world.Step(3);
  ASSERT_TRUE(world.player.hasCharacterCriticalBuff());
  EXPECT_EQ(world.player.characterCriticalBuff().Value, 1.5f);
  EXPECT_EQ(world.Counted(), 1);

  // The stroke is over once the receiver is gone and the counter has moved on; the critical buff
  // must go with it, or it would strengthen a second stroke.
  world.player.RemoveReceiver();
  world.player.rallyPlayerStrokeCounter().count = 2;
  world.Step();
  EXPECT_EQ(world.Stacks(), 0);
  EXPECT_FALSE(world.player.hasCharacterCriticalBuff());
}

TEST(Smash360, WaitsForTheRightBall) {
  // One condition is broken per world: no earlier stroke in the point, a backhand, a minimum score
  // that the ball doesn't reach, a chance of 0, and a quick catch.
  EasyBallWorld firstStroke(1), backhand(1, 1, StrokeType::Backhand), hardBall(1, 1000), noLuck(0), caught(1);
  firstStroke.player.rallyPlayerStrokeCounter().count = 0;
  caught.player.AddQuickCatch(1);
  for (EasyBallWorld* world : {&firstStroke, &backhand, &hardBall, &noLuck, &caught}) {
    world->Step(3);
    EXPECT_EQ(world->Stacks(), 0);
  }
}

TEST(SteadyHand, LastsSomeStrokesAfterAStrongOne) {
  MoveWorld world;
  world.player.AddSteadyHand(1.2f, 1.3f, 3, -1);
  world.Begin(1);
  const auto strike = [&](bool isStrong) {
    // The power buff is what makes a stroke strong, so it has to stay on until the swing has
    // ended.
    if (isStrong) world.player.AddPowerBuff(1.2f);
    world.Swing(world.player);
    world.Step(2);
    ++world.player.rallyPlayerStrokeCounter().count;
    world.player.RemoveStroking();
    if (isStrong) world.player.RemovePowerBuff();
    world.Step(2);
    return world.Stacks();
  };

  EXPECT_EQ(strike(false), 0);
  EXPECT_EQ(strike(true), 3);
  EXPECT_FLOAT_EQ(world.Attributes().BackhandAttributes().Accuracy, 1.3f);
  EXPECT_TRUE(world.TakeRequest());
  EXPECT_EQ(strike(false), 2);
  EXPECT_FALSE(world.TakeRequest());
  // Another strong stroke refills the count from 2 to 3 instead of adding 3.
  EXPECT_EQ(strike(true), 3);
  EXPECT_TRUE(world.TakeRequest());
  world.player.AddFastForward(1);
  EXPECT_EQ(strike(true), 3);
  EXPECT_FALSE(world.TakeRequest());  // repeated ticks don't show the effects again
  world.player.RemoveFastForward();
  for (const float left : {2, 1, 0}) EXPECT_EQ(strike(false), left);
  EXPECT_EQ(world.Attributes().BackhandAttributes().Accuracy, 1);

  strike(true);
  world.player.rallyPlayerStrokeCounter().count = 0;  // the next serve
  world.Step();
  EXPECT_EQ(world.Stacks(), 0);
}

TEST(TheBastion, RunsFasterForTheOpponentsBallsWithEachGoodStroke) {
  MoveWorld world;
  world.player.AddTheBastion(1.4f, 2);
  world.Begin(2);
  const float speed = world.Attributes().CharacterSpeed();
  const auto strike = [&](bool isGood, bool isServe) {
    GameEntity& ball = world.AddBall(1, {0, 1, -11}, {0, 5, 20});
    ball.AddStrokeCollision(1, 1, 1);
    ball.isValidTrajectory(isGood);
    ball.isService(isServe);
    world.Step();
    // The player's own stroke must not change the speed yet; the bonus applies only once the
    // opponent has struck. One of 2 stacks then gives 1 + 0.4 × 1/2 = 1.2.
    EXPECT_EQ(world.Attributes().CharacterSpeed(), speed);
    ball.Destroy();
    return world.Stacks();
  };

  EXPECT_EQ(strike(false, false), 0);
  EXPECT_EQ(strike(true, true), 0);
  EXPECT_EQ(strike(true, false), 1);
  world.StrikeTo(2, {0, -9});
  EXPECT_FLOAT_EQ(world.Attributes().CharacterSpeed(), 1.2f * speed);
  // The lambda expects the plain speed, so the player must stop being the receiver before it is
  // called again.
  world.player.RemoveReceiver();
  for (int strokes = 0; strokes < 2; ++strokes) EXPECT_EQ(strike(true, false), 2);
  EXPECT_EQ(world.Counted(), 2);

  world.gameState.AddEndGame(Team::A, {});
  world.Step();
  EXPECT_EQ(world.Attributes().CharacterSpeed(), speed);
}

}  // namespace
}  // namespace match::testing
