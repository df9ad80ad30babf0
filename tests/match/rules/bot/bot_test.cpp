#include <gtest/gtest.h>

#include "match/model/components/ball_score_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/pre_move_input_component.h"
#include "match/model/components/pre_stroke_input_component.h"
#include "match/model/components/random_polar_input_type_component.h"
#include "match/model/game_matcher.h"
#include "match/model/input_matcher.h"
#include "match/rules/bot/bot_config.h"
#include "match/rules/bot/bot_rules.h"
#include "match/rules/bot/bot_stroke_systems.h"
#include "match/rules/rules_systems.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/match_world.h"

using namespace match;
using namespace match::testing;

namespace {

ContentReader Bots() { return {json::ParseFile("content/gameplay/bots.json"), "bots.json"}; }
std::shared_ptr<const BotRules> Areas() {
  return std::make_shared<BotRules>(std::make_shared<BotCourtCoverageProperties>(Bots().At("areas")));
}
BotProfile Bot(std::string_view level) { return {2, Bots().At("levels").At(level)}; }

// A bot of team B about to meet a ball that comes from the negative half.
class BotStroke : public ::testing::Test {
 protected:
  BotStroke() {
    world.contexts.game.isGlobalClock(true);
    world.contexts.game.globalClockEntity()->AddClock(100);
    world.gameState.AddBotRules(Areas());
    bot.AddBot(2);
    bot.AddReceiver(1);
    bot.AddRandomPolarInputType(false, 0, 0, 0, 0);
    bot.AddStrokeContact(5, 5, {0, 1, 12}, StrokeType::Forehand, {}, false);
    ball.AddBallScore(90, 90, 0, 0, 0, 0);
    ball.AddStrokeContact(5, 5, {0, 1, 12}, StrokeType::Forehand, {}, false);
    ball.isValidTrajectory(true);
    settings.AddOwner(2);
    TimeoutEntity& flight = world.contexts.timeout.CreateEntity();
    flight.AddFlightTimeout(1, 40);
    flight.AddFixedTimer(35);
    flight.isStrokable(true);
  }

  // What the bot sends in this step, if it strikes.
  std::optional<PreStrokeInputComponent> Strike() {
    BotPreStrokeInputSystem system(world.contexts, world.config, world.remoteConfig);
    system.Execute();
    std::optional<PreStrokeInputComponent> stroke;
    for (InputEntity& input : world.contexts.input.GetGroup(InputMatcher::PreStrokeInput)) {
      EXPECT_TRUE(input.isApproved());
      stroke = input.preStrokeInput();
      input.Destroy();
    }
    return stroke;
  }

  MatchWorld world{std::initializer_list<const char*>{}};
  GameEntity& opponent = world.AddPlayer(1, {2, 0, -12});
  GameEntity& bot = world.AddPlayer(2, {0, 0, 12});
  GameEntity& ball = world.AddBall(1, {2, 1, -12}, {0, 7, 27});
  GameEntity& settings = world.contexts.game.CreateEntity();
};

}  // namespace

TEST(BotConfig, ChoosesByWeight) {
  BotReceiveServeConfig config;
  using enum BotReceiveServeDecisionType;
  EXPECT_EQ(config.GetDecision(0), StandStill);
  config.SetDecisionWeight(Advance, 0.8);
  config.SetDecisionWeight(StandStill, 0.2);
  const std::pair<double, BotReceiveServeDecisionType> draws[] = {
      {0.1, StandStill}, {0.2, Advance}, {0.99, Advance}, {1, StandStill}};
  for (const auto& [draw, decision] : draws) EXPECT_EQ(config.GetDecision(draw), decision) << draw;
}

TEST(BotConfig, KeepsTheShareOfMisses) {
  const auto config = Bot("easy").StrokeConfig;  // 8 % misses
  EXPECT_NE(config->GetDecisionWithOverride(BotStrokeDecisionType::MissStroke, 0.05),
            BotStrokeDecisionType::MissStroke);
  int misses = 0;
  for (int i = 0; i < 500; ++i)
    misses += config->GetDecisionWithOverride(BotStrokeDecisionType::MissStroke, 0.05) ==
              BotStrokeDecisionType::MissStroke;
  EXPECT_NEAR(misses, 40, 2);
}

TEST(BotConfig, SeldomAimsForThePlaceOfAnotherBot) {
  const auto config = Bot("supereasy").StrokeConfig;
  config->PlayAgainstBot();
  int returned = 0;
  for (int i = 0; i < 100; ++i)
    returned += config->GetDecision(i / 100.0) == BotStrokeDecisionType::ReturnBall;
  EXPECT_NEAR(returned, 10, 1);
}

TEST(BotConfig, IsWrittenAsItIsRead) {
  const BotProfile bot = Bot("easy");
  const std::pair<const char*, json::Value> decisions[] = {
      {"receiveServeDecision", bot.ReceiveServeConfig->ToJson()},
      {"movementDecision", bot.MovementConfig->ToJson()},
      {"strokeDecision", bot.StrokeConfig->ToJson()}};
  for (const auto& [name, written] : decisions) {
    const ContentReader source = Bots().At("levels").At("easy").At(name);
    for (const char* part : {"mode", "parameters"})
      for (const auto& [key, value] : written[part].Members())
        EXPECT_EQ(value.Real(), source.At(part).GetFloat(key)) << name << " " << key;
  }
  EXPECT_EQ(BotStrokeConfig(ContentReader(decisions[2].second, "written")).ToJson(), decisions[2].second);
}

TEST(BotRules, BotsAimAcrossTheNetAndWalkOnTheirSide) {
  const auto areas = Areas();
  for (const auto& [team, own] : {std::pair(Team::A, -1.f), {Team::B, 1.f}}) {
    EXPECT_LT(areas->GetLeftPerimeterRect(team).Center().y * own, 0);
    EXPECT_LT(areas->GetBackStripeRect(team).Center().y * own, -11.8f);
    EXPECT_GT(areas->GetBaselineArea(team).Center().y * own, 0);
    EXPECT_GT(areas->GetCloseToNetArea(team).Center().y * own, 0);
    // The receiver stands across from the server.
    EXPECT_GT(areas->GetServiceReceiverWalkableArea(0, 0, team).Center().x * own, -5);
    EXPECT_NE(areas->GetServiceReceiverWalkableArea(0, 0, team),
              areas->GetServiceReceiverWalkableArea(1, 0, team));
  }
}

TEST_F(BotStroke, StrikesAtTheContactAndLandsWhereItsLevelAims) {
  const auto config = Bot("hard").StrokeConfig;
  settings.AddBotStroke(2, config);
  int in = 0;
  for (int i = 0; i < 200; ++i) {
    const auto stroke = Strike();
    ASSERT_TRUE(stroke);
    EXPECT_EQ(stroke->SimulationTick, 100);
    EXPECT_LT(stroke->TargetPosition.z, 0);
    EXPECT_LT(stroke->InitialVelocity.z, 0);
    EXPECT_GE(stroke->TimeToLand, stroke->MinTimeToLand);
    EXPECT_LE(stroke->TimeToLand, 2);
    in += world.rules->GetRallyInboundsRect(Team::B).Contains(
        {stroke->TargetPosition.x, stroke->TargetPosition.z});
  }
  EXPECT_GE(in, 190);  // it misses 2 % on purpose
}

TEST_F(BotStroke, LetsBallsPassThatWillGoFarOut) {
  settings.AddBotStroke(2, Bot("hard").StrokeConfig);
  ball.isValidTrajectory(false);
  EXPECT_FALSE(Strike());
  bot.AddServing(0);  // but always serves
  EXPECT_TRUE(Strike());
}

TEST_F(BotStroke, WalksAreDecidedOncePerRunAndActedOnATickLater) {
  auto config = std::make_shared<BotMovementConfig>();
  config->SetDecisionWeight(BotMovementDecisionType::RandomWalk, 1);
  settings.AddBotMovement(config);
  bot.AddMovement({0, 0, 12}, 0, {3, 0, 12}, 3);
  bot.isJogging(true);

  SystemRegistry registry;
  RegisterRulesSystems(registry);
  MatchBuild build{.Contexts = world.contexts, .Config = world.config, .RemoteConfig = world.remoteConfig};
  const auto timers = registry.Make("FixedTimerSystems", build);
  const auto walk = registry.Make("BotPreMoveOnWalkSystem", build);
  int sent = 0;
  for (int step = 0; step < 10; ++step) {
    dynamic_cast<ecs::IExecuteSystem&>(*timers).Execute();
    dynamic_cast<ecs::IExecuteSystem&>(*walk).Execute();
    for (InputEntity& input : world.contexts.input.GetGroup(InputMatcher::PreMoveInput)) {
      EXPECT_TRUE(Areas()->GetRandomWalkableArea(Team::B).Contains(
          {input.preMoveInput().Position.x, input.preMoveInput().Position.z}));
      ++sent;
      input.Destroy();
    }
    if (step == 6) bot.isJogging(false);
    if (step == 7) bot.isJogging(true);
  }
  EXPECT_EQ(sent, 2);
}
