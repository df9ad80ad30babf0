/*
 * Plays short sequences of swings and serves against moves that improve the forehand, and checks
 * when each move starts, how strong it is and what ends it. A test adds the move's component to
 * the player and then calls Begin, which supplies the statistics that Counted reads. The
 * unimproved power and accuracy are 1, so an expected attribute value is the move's multiplier
 * itself.
 */
#include "match/model/components/deck_power_component.h"
#include "match/model/components/stamina_component.h"
#include "match/simulation/signature_moves/move_world.h"

namespace match::testing {
namespace {

TEST(StrongArm, ThePlayerWithTheWeakerDeckIsStrongerForTheWholeMatch) {
  // Equal decks are the edge case: the bonus needs a strictly weaker one.
  for (const auto& [own, opponents, isStronger] :
       {std::tuple(100.f, 120.f, true), std::tuple(120.f, 100.f, false), std::tuple(100.f, 100.f, false)}) {
    MoveWorld world;
    world.player.AddStrongArm(1.2f, 1.1f);
    world.player.AddDeckPower(own);
    world.opponent.AddDeckPower(opponents);
    world.Begin(1);
    world.Step();
    EXPECT_FALSE(world.player.hasSignatureMoveTrigger());  // decided at the player's first serve
    for (const bool isServing : {true, false, true, false}) world.Serve(isServing);
    EXPECT_EQ(world.player.signatureMoveTrigger().SignatureMoveTriggered, isStronger) << own;
    // The count must be exactly 1 or 0, so the second serve in the sequence doesn't count the move
    // again.
    EXPECT_EQ(world.Counted(), isStronger);
    EXPECT_EQ(world.Attributes().ForehandAttributes().Power, isStronger ? 1.2f : 1);
    EXPECT_EQ(world.Attributes().BackhandAttributes().Power, isStronger ? 1.1f : 1);
  }
}

TEST(Relentless, GrowsWithTheOpponentsTiredness) {
  MoveWorld world;
  // The bonus grows in a straight line from the threshold, half of the rally value of 100, down to
  // empty. At stamina 25 the opponent is halfway, so power is 1 + 0.4 / 2 = 1.2 and agility 1 +
  // 0.2 / 2 = 1.1. At 50 the move is already active but adds nothing yet, and -1 gives no more
  // than 0 does.
  world.player.AddRelentless(1.2f, 1.4f, 0.5f, 0);
  world.Begin(1);
  const auto strikeAndReceive = [&](float opponentsStamina) {
    world.opponent.stamina().RallyValue = 100;
    world.opponent.stamina().CurrentValue = opponentsStamina;
    world.SwingAtBall(100);
    world.Receive(1);
    world.Step();
    EXPECT_EQ(world.Stacks() > 0, opponentsStamina <= 50);
    return std::pair(world.Attributes().ForehandAttributes().Power, world.Attributes().CurrentAgility());
  };
  const float agility = world.Attributes().BaseAgility();
  for (const auto& [stamina, power, speed] :
       {std::tuple(51.f, 1.f, 1.f), std::tuple(50.f, 1.f, 1.f), std::tuple(25.f, 1.2f, 1.1f),
        std::tuple(-1.f, 1.4f, 1.2f), std::tuple(51.f, 1.f, 1.f), std::tuple(0.f, 1.4f, 1.2f)}) {
    const auto [forehand, agile] = strikeAndReceive(stamina);
    EXPECT_FLOAT_EQ(forehand, power) << stamina;
    EXPECT_FLOAT_EQ(agile, agility * speed) << stamina;
  }
  // The move starts at 50, lasts through 25 and -1, stops at 51 and starts again at 0, which makes
  // two.
  EXPECT_EQ(world.Counted(), 2);

  world.Serve(true);
  EXPECT_EQ(world.Stacks(), 0);
  EXPECT_EQ(world.Attributes().ForehandAttributes().Power, 1);
  EXPECT_EQ(world.Attributes().CurrentAgility(), agility);
}

TEST(TheClutchPerformer, AnswersAWeakStrokeWithStrongerOnes) {
  MoveWorld world;
  world.player.AddTheClutchPerformer(40, 1.3f, 1.1f, 2, -1);
  world.Begin(1);
  const float speed = world.Attributes().CharacterSpeed();
  const auto forehand = [&] { return world.Attributes().ForehandAttributes().Power; };

  world.player.AddServer(0);
  world.SwingAtBall(10);
  EXPECT_EQ(world.Stacks(), 0);  // serves don't count
  world.player.RemoveServer();
  // The limit of 40 is inclusive: 41 earns nothing, and 40 below earns both stacks.
  world.SwingAtBall(41);
  EXPECT_EQ(world.Stacks(), 0);

  world.SwingAtBall(40);
  EXPECT_EQ(world.Stacks(), 2);
  EXPECT_EQ(forehand(), 1.3f);
  // Power rises at once, but the speed bonus waits until the player receives and is gone again
  // after the next swing.
  EXPECT_EQ(world.Attributes().CharacterSpeed(), speed);
  world.Receive(1);
  world.Step();
  EXPECT_EQ(world.Attributes().CharacterSpeed(), speed * 1.1f);
  world.SwingAtBall(100);
  EXPECT_EQ(world.Stacks(), 1);
  EXPECT_EQ(world.Attributes().CharacterSpeed(), speed);
  // This ball is weak enough to earn the move, yet the swing just spends the last stack. The next
  // weak ball earns it afresh.
  world.SwingAtBall(10);
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  EXPECT_EQ(forehand(), 1);
  EXPECT_EQ(world.Counted(), 2);

  world.SwingAtBall(10);
  EXPECT_EQ(forehand(), 1.3f);
  world.Serve(true);
  EXPECT_EQ(forehand(), 1);
}

TEST(TheGladiator, HasABetterForehandLateInAPoint) {
  MoveWorld world;
  world.player.AddTheGladiator(1.2f, 1.1f, 3, 0);
  world.Begin(1);
  // SwingAtBall raises the stroke counter after its steps, so the counter reads 2 during the third
  // swing, and a move set to 3 strokes already acts then.
  for (const bool isTriggered : {false, false, true, true}) {
    world.SwingAtBall(100);
    EXPECT_EQ(world.player.hasSignatureMoveTrigger(), isTriggered);
  }
  EXPECT_EQ(world.Attributes().ForehandAttributes().Power, 1.2f);
  EXPECT_EQ(world.Attributes().ForehandAttributes().Accuracy, 1.1f);

  world.Serve(true);
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  EXPECT_EQ(world.Attributes().ForehandAttributes().Power, 1);
  world.SwingAtBall(100);
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());  // counted from zero again
  EXPECT_EQ(world.Counted(), 1);
}

TEST(ThePioneer, EarnsStrongerForehandsWithHardServes) {
  MoveWorld world;
  world.player.AddThePioneer(1.2f, 1.1f, 2, 3, 0.8f, -1);
  world.Begin(1);
  world.player.AddServer(0);  // still the server, because the serve was a fault
  // Even a swipe at full speed earns nothing while the player is still the server.
  world.SwingAtBall(100, StrokeType::Service, 1);
  EXPECT_EQ(world.Stacks(), 0);
  world.player.RemoveServer();
  // A swipe of 0.8 just reaches the limit and gives 2 stacks, and a full one gives 3. The last
  // serve lifts 2 to 3 instead of adding to it.
  for (const auto& [swipe, stacks] : {std::pair(0.7f, 0), {0.8f, 2}, {1.f, 3}}) {
    world.SwingAtBall(100, StrokeType::Service, swipe);
    EXPECT_EQ(world.Stacks(), stacks);
    EXPECT_EQ(world.TakeRequest(), stacks > 0);
  }
  EXPECT_EQ(world.Counted(), 2);
  EXPECT_EQ(world.Attributes().ForehandAttributes().Power, 1.2f);

  world.Serve(true);  // the stacks last into the next point
  // Accuracy is read before the swing that spends a stack, so three stacks improve three strokes,
  // the last one included.
  for (const int32_t left : {2, 1, 0}) {
    EXPECT_EQ(world.Attributes().ForehandAttributes().Accuracy, 1.1f);
    world.SwingAtBall(100);
    EXPECT_EQ(world.Stacks(), left);
  }
  EXPECT_FALSE(world.player.hasSignatureMoveTrigger());
  EXPECT_EQ(world.Attributes().ForehandAttributes().Accuracy, 1);

  world.SwingAtBall(100, StrokeType::Service);
  // The serve above has just earned stacks, so the end of the game must be what clears them.
  world.gameState.AddEndGame(Team::A, {});
  world.Step();
  EXPECT_EQ(world.Stacks(), 0);
}

}  // namespace
}  // namespace match::testing
