#include "match/model/components/agility_component.h"
#include "match/model/components/movement_handicap_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/components/stamina_speed_component.h"
#include "match/simulation/match_world.h"
#include "match/simulation/players/simulation_utils.h"

namespace match::testing {
namespace {

constexpr float kRunningTick = 0.15f * 0.05f * 4 * 4;

class StaminaTest : public ::testing::Test {
 protected:
  void Run() { player.AddMovement({}, 0, {90, 0, 0}, 4); }

  MatchWorld world{{"StaminaSystems", "StaminaRecoverSystem"}};
  GameEntity& player = world.AddPlayer(1, {0, 0, -10});
  GameEntity& ball = world.AddBall(2, {0, 1, 11}, {0, 4, -20});
  StaminaComponent& stamina = player.stamina();
};

TEST_F(StaminaTest, RunningCostsMoreTheFasterAndNothingWhileFrozen) {
  Run();
  world.Step(10);
  EXPECT_NEAR(stamina.CurrentValue, 100 - 10 * kRunningTick, 1e-3f);
  player.staminaSpeed().Value = 2;
  world.Step(10);
  EXPECT_NEAR(stamina.CurrentValue, 100 - 12.5f * kRunningTick, 1e-3f);
  EXPECT_NEAR(stamina.ConsumedValue, 12.5f * kRunningTick, 1e-3f);

  const float before = stamina.CurrentValue;
  stamina.FreezeUntil = 25;
  world.Step(4);
  EXPECT_EQ(stamina.CurrentValue, before);
  ball.isInGame(false);
  world.Step(4);
  EXPECT_EQ(stamina.CurrentValue, before);
  ball.isInGame(true);
  stamina.CurrentValue = 0.01f;
  world.Step();
  EXPECT_EQ(stamina.CurrentValue, 0);
}

TEST_F(StaminaTest, AStrokeCostsByTheBallsSpeedAndTheEquipment) {
  player.ReplacePlayerItems({PlayerItem{.Level = 10, .Type = ItemType::CHARACTER}});
  player.AddStrokeContact(0, 0, {}, StrokeType::Forehand, {.BallSpeedAtStrokePosition = 12}, false);
  const float cost = 0.08f * 12 + 0.06f * 7.5f;
  stamina.EnergyDrinkVisualStamina = 1;
  world.Strike(1);
  world.Step();
  EXPECT_NEAR(stamina.CurrentValue, 100 - cost, 1e-4f);
  EXPECT_EQ(stamina.EnergyDrinkVisualStamina, 0);
  player.AddStaminaConsumptionModifier(0.5f, 0, 0);
  world.Strike(1);
  world.Step();
  EXPECT_NEAR(stamina.CurrentValue, 100 - 1.5f * cost, 1e-4f);
  player.AddServing(0);
  world.Strike(1);
  world.Step();
  EXPECT_NEAR(stamina.CurrentValue, 100 - 1.5f * cost, 1e-4f);
}

TEST_F(StaminaTest, TiredPlayersRunAndReactSlower) {
  const GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
  const float rested = attributes.ResponseTime();
  stamina.CurrentValue = 0;
  world.Step(2);
  EXPECT_FLOAT_EQ(player.movementHandicap().SpeedRate, 0.72f);
  EXPECT_FLOAT_EQ(player.agility().Value, 4 * 0.8f);
  EXPECT_FLOAT_EQ(attributes.ResponseTime(), rested / 0.8f);
  stamina.MaxValue = 0;  // a character without stamina never tires
  world.Step();
  EXPECT_EQ(player.movementHandicap().SpeedRate, 1);
}

TEST_F(StaminaTest, RunsAreCheapUntilTheOpponentStrikes) {
  world.Input().AddTimeToOpponentStrikeInput(world.NextTick(), 1, 0.1f);
  world.Step();
  const auto staminaSpeedAfterTap = [&] {
    player.ReplaceStaminaSpeed(4);
    world.Input().AddMoveInput(world.NextTick(), 1, {5, 0, -10});
    world.Step();
    return player.staminaSpeed().Value;
  };
  EXPECT_FLOAT_EQ(staminaSpeedAfterTap(), 2);
  world.Step(2);
  EXPECT_FLOAT_EQ(staminaSpeedAfterTap(), 4);

  player.AddTimeToOpponentStrike(9);
  player.isLockedMovement(true);
  world.Step();
  EXPECT_FALSE(player.hasTimeToOpponentStrike());
}

TEST_F(StaminaTest, APartComesBackBeforeTheNextServe) {
  const struct {
    float buff, before, now, recovered;
  } cases[] = {{1, 100, 70, 82}, {2, 100, 70, 100}, {2, 100, 30, 88}, {1, 90, 100, 90}};
  for (const auto& c : cases) {
    player.ReplaceStaminaBuff(c.buff);
    stamina.RallyValue = c.before;
    stamina.CurrentValue = c.now;
    world.gameState.AddStartRally(1);
    world.Step();
    world.gameState.RemoveStartRally();
    EXPECT_NEAR(stamina.CurrentValue, c.recovered, 1e-3f) << c.buff << " " << c.now;
    EXPECT_EQ(stamina.RallyValue, stamina.CurrentValue);
  }
}

TEST_F(StaminaTest, CharactersMayHaveConstantsOfTheirOwn) {
  player.AddCharacterStaminaConsumption(0, 2, std::bit_cast<float>(1), -1, std::bit_cast<float>(2));
  EXPECT_EQ(SimulationUtils::GetStaminaConsumptionK(player, *world.config), 0.15f);
  EXPECT_EQ(SimulationUtils::GetRelaxedK(player, *world.config), 2);
  EXPECT_EQ(SimulationUtils::GetStaminaReceiveK(player, *world.config), 1);
  EXPECT_EQ(SimulationUtils::GetStaminaShotS(player, *world.config), 0.06f);
  EXPECT_EQ(SimulationUtils::GetStaminaShotM(player, *world.config), std::bit_cast<float>(2));

  player.ReplaceStaminaBuff(1.2f);
  player.AddCharacterStaminaBuff(1.5f);
  EXPECT_FLOAT_EQ(SimulationUtils::GetStaminaBuffMultiplier(player), 1.7f);
  player.ReplaceCharacterStaminaBuff(0.5f);
  EXPECT_FLOAT_EQ(SimulationUtils::GetStaminaBuffMultiplier(player), 1.2f);
}

}  // namespace
}  // namespace match::testing
