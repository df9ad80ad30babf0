#include "match/model/components/ball_reception_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/stamina_speed_component.h"
#include "match/model/components/time_to_opponent_strike_input_component.h"
#include "match/model/input_matcher.h"
#include "match/simulation/match_world.h"

namespace match::testing {
namespace {

constexpr core::Vector3 kStart{0, 0, 10}, kReception{3, 0, 10};

class Response : public ::testing::Test {
 protected:
  void Send(float responseTime) {
    player.AddResponseTime(responseTime, responseTime);
    player.AddBallReception(kReception);
  }

  MatchWorld world{{"PlayerMovementSystems"}};
  GameEntity& player = world.AddPlayer(2, kStart);
  const float& x = player.position().Position.x;
};

TEST_F(Response, StartsTheRunOnceThePlayerHasReacted) {
  Send(0.12f);
  world.Step(3);
  EXPECT_EQ(x, 0);
  EXPECT_FALSE(player.hasMovement());
  world.Step();
  EXPECT_NEAR(player.movement().ParametricTime, 0.03f, 1e-6f);
  EXPECT_NEAR(x, 0.24f, 1e-5f);
  EXPECT_FALSE(player.hasResponseTime() || player.hasBallReception());
  world.Step(20);
  EXPECT_EQ(player.position().Position, kReception);
}

TEST_F(Response, TakesBackStepsInTheWrongDirection) {
  player.AddMovement(kStart, 0, {-3, 0, 10}, 4);
  Send(0.12f);
  world.Step(3);
  EXPECT_NEAR(x, -0.6f, 1e-5f);
  world.Step();
  EXPECT_NEAR(x, -0.6f + 3 * 0.12f, 1e-5f);
}

TEST_F(Response, OfASwingingPlayerStartsOnTheSpot) {
  world.Swing(player);
  Send(0);
  world.Step();
  EXPECT_EQ(x, 0);
  EXPECT_EQ(player.movement().ParametricTime, 0);
}

TEST_F(Response, CostsTheSpeedThatIsNeededToArriveInTime) {
  const struct {
    int32_t contactTicks;
    float staminaSpeed;
  } cases[] = {{40, 1.5f}, {15, 4}, {0, 4}};  // with time to spare; out of reach; already there
  for (const auto& c : cases) {
    MatchWorld match({"PlayerMovementSystems"});
    GameEntity& receiver = match.AddPlayer(2, kStart);
    match.AddBall(1, {0, 1, -11}, {0, 4, 20})
        .AddStrokeContact(c.contactTicks, 0, {}, StrokeType::Forehand, {}, false);
    receiver.AddResponseTime(0, 0);
    receiver.AddBallReception(kReception);
    receiver.isLongCatchBoost(true);
    receiver.gameplayAttributes().CharacterAttributes->StringSkillsAttributes().LongCatch.CurrentSpeedBoost =
        1.25f;
    match.Step();
    EXPECT_FLOAT_EQ(receiver.staminaSpeed().Value, c.staminaSpeed) << c.contactTicks;
    EXPECT_FLOAT_EQ(receiver.movement().Speed, 5);
  }
}

TEST_F(Response, ToALetGoesWhereTheBallGoesNow) {
  player.AddLetReception(0.04f, kReception);
  world.Step();
  EXPECT_NEAR(x, 2 * 0.04f, 1e-5f);  // the run began 0.01 s ago, which counts twice, as after any response
  EXPECT_EQ(player.movement().TargetPosition, kReception);

  GameEntity& reacting = world.AddPlayer(1, {0, 0, -10});
  reacting.AddResponseTime(1, 1);
  reacting.AddBallReception({1, 0, -10});
  reacting.AddLetReception(0.04f, {2, 0, -10});
  world.Step();
  EXPECT_FALSE(reacting.hasMovement() || reacting.hasLetReception());
  EXPECT_EQ(reacting.ballReception().Position, (core::Vector3{2, 0, -10}));
}

TEST(TimeToOpponentStrike, IsSentOnceAStroke) {
  MatchWorld world({"TimeToOpponentStrikeInputCreatorSystem", "StaminaSystems"});
  GameEntity& player = world.AddPlayer(1, {0, 0, -11});
  player.isLocalPlayer(true);
  player.isStroker(true);
  GameEntity& ball = world.AddBall(1, {0, 1, -11}, {0, 4, 20});
  ball.AddStrokeCollisionHolder(1, 1);
  world.Step();
  EXPECT_FALSE(player.hasTimeToOpponentStrike());  // nobody there to strike
  world.AddPlayer(2, {0, 0, 11});
  GameEntity& takenBack = world.contexts.game.CreateEntity();
  takenBack.AddBall(2, 0, 0);
  world.Step();
  EXPECT_TRUE(player.hasTimeToOpponentStrike());
  world.Step(10);
  EXPECT_TRUE(player.hasTimeToOpponentStrike());
  ball.RemoveStrokeCollisionHolder();
  world.Step(40);
  EXPECT_FALSE(player.hasTimeToOpponentStrike());
}

}  // namespace
}  // namespace match::testing
