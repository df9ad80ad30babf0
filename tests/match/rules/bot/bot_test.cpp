/*
 * Checks how bots draw decisions, where they aim, when they strike and when they walk. The
 * BotStroke fixture puts a bot of team B at z 12 with a ball and a contact ready, and Strike runs
 * the stroke system once and takes its input away again. BotMoves adds the fixed timers, which
 * Targets advances ahead of the movement system, because bots act some steps after they have
 * decided. Chance is tamed by giving one decision the whole weight or by counting over many tries
 * and allowing a margin.
 */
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
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

using namespace match;
using namespace match::testing;

namespace {

// The paths are relative, so the tests have to run in the directory that holds content.
ContentReader Bots() { return {json::ParseFile("content/gameplay/bots.json"), "bots.json"}; }
ContentReader Levels() {
  return ContentReader(json::ParseFile("content/metagame/bots.json"), "bots.json").At("botsPerSkill");
}
std::shared_ptr<const BotRules> Areas() {
  return std::make_shared<BotRules>(std::make_shared<BotCourtCoverageProperties>(Bots().At("areas")),
                                    nullptr);
}
// The level file is parsed again for each call, so a test may change the config it gets without
// any effect on the others.
BotProfile Bot(std::string_view level) { return {2, Levels().At(level)}; }

// A bot of team B about to meet a ball that comes from the negative half.
class BotStroke : public ::testing::Test {
 protected:
  BotStroke() {
    world.contexts.game.isGlobalClock(true);
    // The bot must stamp its stroke with this tick.
    world.contexts.game.globalClockEntity()->AddClock(100);
    world.gameState.AddBotRules(Areas());
    bot.AddBot(2);
    bot.AddReceiver(1);
    bot.AddRandomPolarInputType(false, 0, 0, 0, 0);
    bot.AddStrokeContact(5, 5, {0, 1, 12}, StrokeType::Forehand, {}, false);
    ball.AddBallScore(90, 90, 0, 0, 0, 0);
    ball.AddStrokeContact(5, 5, {0, 1, 12}, StrokeType::Forehand, {}, false);
    ball.isValidTrajectory(true);
    // Configs are added to this separate entity and find their bot through the owner id 2, not by
    // sitting on the bot's own entity.
    settings.AddOwner(2);
    TimeoutEntity& flight = world.contexts.timeout.CreateEntity();
    flight.AddFlightTimeout(1, 40);
    flight.AddFixedTimer(35);
    flight.isStrokable(true);
  }

  // Returns the bot's stroke in this step, or nullopt.
  std::optional<PreStrokeInputComponent> Strike() {
    // A new system is made for each strike and its input destroyed afterwards, so repeated calls
    // start alike and a missing stroke can't be hidden by an earlier one.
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

  // Members are initialized in the order of their declaration. The world has to come first, since
  // the references below are taken from it, and they are all valid by the time the constructor's
  // body uses them.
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
  // Without any weights the draw falls back to StandStill.
  EXPECT_EQ(config.GetDecision(0), StandStill);
  config.SetDecisionWeight(Advance, 0.8);
  config.SetDecisionWeight(StandStill, 0.2);
  // StandStill takes the draws below 0.2 although its weight was set last, so the order of the
  // calls doesn't matter. Advance takes those from 0.2 up to 1. A draw of exactly 1 lies behind
  // both shares and gets the fallback, StandStill.
  const std::pair<double, BotReceiveServeDecisionType> draws[] = {
      {0.1, StandStill}, {0.2, Advance}, {0.99, Advance}, {1, StandStill}};
  for (const auto& [draw, decision] : draws) EXPECT_EQ(config.GetDecision(draw), decision) << draw;
}

TEST(BotConfig, KeepsTheShareOfMisses) {
  const auto config = Bot("easy").StrokeConfig;  // 8 % misses
  // One miss in a single stroke would be a share of 100 %, far above 8 %, so the first wish to
  // miss is turned down.
  EXPECT_NE(config->GetDecisionWithOverride(BotStrokeDecisionType::MissStroke, 0.05),
            BotStrokeDecisionType::MissStroke);
  int misses = 0;
  for (int i = 0; i < 500; ++i)
    misses += config->GetDecisionWithOverride(BotStrokeDecisionType::MissStroke, 0.05) ==
              BotStrokeDecisionType::MissStroke;
  // The same wish with the same draw is granted just often enough to keep the share: 8 % of 500 is
  // 40.
  EXPECT_NEAR(misses, 40, 2);
}

TEST(BotConfig, SeldomChoosesReturnBallAgainstAnotherBot) {
  const auto config = Bot("supereasy").StrokeConfig;
  config->PlayAgainstBot();
  int returned = 0;
  // The draws run evenly from 0 to 0.99, so the count is the decision's share in percent, with no
  // randomness involved.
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
    const ContentReader source = Levels().At("easy").At(name);
    // The loop goes over the keys that were written, so a key that stands in the source alone
    // would not be noticed here.
    for (const char* part : {"mode", "parameters"})
      for (const auto& [key, value] : written[part].Members())
        EXPECT_EQ(value.Real(), source.At(part).GetDouble(key)) << name << " " << key;
  }
  // Reading the written form and writing it again must change nothing.
  EXPECT_EQ(BotStrokeConfig(ContentReader(decisions[2].second, "written")).ToJson(), decisions[2].second);
}

TEST(BotRules, BotsAimAcrossTheNetAndWalkOnTheirSide) {
  const auto areas = Areas();
  // The factor own is the sign of the team's half, negative for A and positive for B. Multiplied
  // by it, a coordinate is positive on the team's own side and negative across the net, so one set
  // of checks serves both teams. The y of a rectangle is the z of the court.
  for (const auto& [team, own] : {std::pair(Team::A, -1.f), {Team::B, 1.f}}) {
    EXPECT_LT(areas->GetLeftPerimeterRect(team).Center().y * own, 0);
    EXPECT_LT(areas->GetBackStripeRect(team).Center().y * own, -11.8f);
    EXPECT_GT(areas->GetBaselineArea(team).Center().y * own, 0);
    EXPECT_GT(areas->GetCloseToNetArea(team).Center().y * own, 0);
    // The receiver stands across from the server.
    EXPECT_GT(areas->GetServiceReceiverWalkableArea(0, 0, team).Center().x * own, -5);
    // The side from which the serve comes changes where the receiver may walk.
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
    // The bot stands at z 12, so a stroke across the net has a negative z in both target and
    // velocity.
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
  // This marks the ball as one that will land out. Leaving it alone wins the point, so no stroke
  // is expected.
  ball.isValidTrajectory(false);
  EXPECT_FALSE(Strike());
  bot.AddServing(0);  // a bot always strikes its own serve
  EXPECT_TRUE(Strike());
}

TEST_F(BotStroke, StrikesBallsThatGoOutTheSeldomerTheFarther) {
  const auto config = Bot("hard").StrokeConfig;
  config->DumbStrokeFarChance = 0.2;
  settings.AddBotStroke(2, config);
  ball.isValidTrajectory(false);
  // The ranges below are laid around the z of the first bounce, so the cases hold whatever the
  // trajectory works out to.
  const double landing = ball.flightState().Trajectory().PositionAndVelocityAtBounce(1).position.z - 0.12;
  // A bounce short of the range is struck every time and one beyond it never. In the middle of the
  // range the chance is halfway between 1 and DumbStrokeFarChance: (1 + 0.2) / 2 = 0.6, which
  // makes 300 of 500.
  const struct {
    BotStrokeConfig::Range range;
    int struck;
  } cases[] = {{{landing + 1, landing + 2}, 500}, {{landing - 1, landing + 1}, 300}, {{0, landing - 1}, 0}};
  for (const auto& [range, expected] : cases) {
    config->DumbStrokeRange = range;
    int struck = 0;
    for (int i = 0; i < 500; ++i) struck += Strike().has_value();
    // The outer cases are certain and allow no deviation. The middle one is random and may be off
    // by 50.
    EXPECT_NEAR(struck, expected, expected % 500 ? 50 : 0) << range.Minimum;
  }
}

TEST_F(BotStroke, WhoeverTrailsAimsAwayFromTheOpponentAndWhoeverLeadsHoldsBack) {
  auto config = std::make_shared<BotStrokeConfig>();
  // With all the weight on RandomTarget, the score alone can change where the bot aims.
  config->SetDecisionWeight(BotStrokeDecisionType::RandomTarget, 1);
  config->MissStrokeOutboundRange = 1;
  config->EnableScoreBasedBehavior = true;
  // The references are 0, so any difference in score makes these targets certain.
  config->AggressiveTargetChance = config->SandbagTargetChance = 1;
  settings.AddBotStroke(2, config);

  const core::Rect inbounds = world.rules->GetRallyInboundsRect(Team::B);
  const core::Rect corner = Areas()->GetLeftBaselineCornerArea(Team::B);  // the opponent stands on the right
  // At 2:1 the bot trails and goes for the free corner, at 1:2 it leads and puts the ball out. A
  // level score leaves the target random within the court. So does 7:6, although the bot trails
  // there too.
  const struct {
    int opponent, own;
    bool in, corner;
  } cases[] = {{2, 1, true, true}, {1, 2, false, false}, {2, 2, true, false}, {7, 6, true, false}};
  for (const auto& c : cases) {
    world.gameState.score().ScoreTeamA = c.opponent;
    world.gameState.score().ScoreTeamB = c.own;
    int in = 0, cornered = 0;
    for (int i = 0; i < 50; ++i) {
      const core::Vector3 target = Strike().value().TargetPosition;
      in += inbounds.Contains({target.x, target.z});
      cornered += corner.Contains({target.x, target.z});
    }
    EXPECT_EQ(in, c.in ? 50 : 0) << c.opponent << ":" << c.own;
    // A random target may hit the corner by chance, so the check is whether all 50 did and not
    // whether any did.
    EXPECT_EQ(cornered == 50, c.corner) << c.opponent << ":" << c.own;
  }
}

namespace {

class BotMoves : public BotStroke {
 protected:
  BotMoves() {
    // The systems are made by name from this registry, so the rules have to be registered before
    // the first Make.
    RegisterRulesSystems(registry);
    timers = Make("FixedTimerSystems");
  }
  std::shared_ptr<ecs::IExecuteSystem> Make(const char* id) {
    return std::dynamic_pointer_cast<ecs::IExecuteSystem>(registry.Make(id, build));
  }

  // Where the bot is sent during these steps.
  std::vector<core::Vector3> Targets(ecs::IExecuteSystem& system, int steps) {
    std::vector<core::Vector3> targets;
    for (int step = 0; step < steps; ++step) {
      // Timers go first, so one that runs out in this step is already seen by the system in the
      // same step.
      timers->Execute();
      system.Execute();
      for (InputEntity& input : world.contexts.input.GetGroup(InputMatcher::PreMoveInput)) {
        EXPECT_TRUE(input.isApproved());
        targets.push_back(input.preMoveInput().Position);
        // Removing the move keeps it from being counted again in the next step.
        input.Destroy();
      }
    }
    return targets;
  }

  SystemRegistry registry;
  MatchBuild build{.Contexts = world.contexts, .Config = world.config, .RemoteConfig = world.remoteConfig};
  std::shared_ptr<ecs::IExecuteSystem> timers;
};

bool IsIn(const core::Rect& area, core::Vector3 point) { return area.Contains({point.x, point.z}); }

}  // namespace

TEST_F(BotMoves, WalksAreDecidedOncePerRunAndActedOnATickLater) {
  auto config = std::make_shared<BotMovementConfig>();
  config->SetDecisionWeight(BotMovementDecisionType::RandomWalk, 1);
  settings.AddBotMovement(config);
  bot.AddMovement({0, 0, 12}, 0, {3, 0, 12}, 3);
  bot.isJogging(true);

  const auto walk = Make("BotPreMoveOnWalkSystem");
  // The first step of a run makes the decision and sends the bot nowhere. Six more steps bring
  // exactly one target, since the decision isn't repeated while the run lasts.
  EXPECT_TRUE(Targets(*walk, 1).empty());
  const auto first = Targets(*walk, 6);
  ASSERT_EQ(first.size(), 1u);
  EXPECT_TRUE(IsIn(Areas()->GetRandomWalkableArea(Team::B), first[0]));
  bot.isJogging(false);
  // A step without jogging ends the run, and the next run gets a decision of its own.
  EXPECT_TRUE(Targets(*walk, 1).empty());
  bot.isJogging(true);
  EXPECT_EQ(Targets(*walk, 3).size(), 1u);
}

TEST_F(BotMoves, HurriesOnlyWhenItWouldBeFarTooLate) {
  // At speed 1.5 the 3 m take 2 s, longer than the 1.5 s that are left, and the threshold then
  // settles whether the bot hurries: 3 lets it, 1 does not. At speed 3 it needs 1 s and is in
  // time, so even the threshold 3 brings no hurry.
  const struct {
    float speed;
    double threshold;
    bool hurries;
  } cases[] = {{1.5f, 3, true}, {1.5f, 1, false}, {3, 3, false}};  // 3 m to run, 1.5 s until the bounce
  const auto walk = Make("BotPreMoveOnWalkSystem");
  auto config = std::make_shared<BotMovementConfig>();
  config->SetDecisionWeight(BotMovementDecisionType::FastWalk, 1);
  settings.AddBotMovement(config);
  for (const auto& [speed, threshold, hurries] : cases) {
    config->FastWalkDistanceThreshold = threshold;
    bot.ReplaceMovement({0, 0, 12}, 0, {3, 0, 12}, speed);
    bot.isJogging(true);
    const auto targets = Targets(*walk, 3);
    ASSERT_EQ(targets.size(), hurries ? 1u : 0u) << speed << " " << threshold;
    // Hurrying keeps the destination of the movement and doesn't choose a new one.
    for (const core::Vector3& target : targets) EXPECT_EQ(target, (core::Vector3{3, 0, 12}));
    bot.isJogging(false);
    // Without this idle step the next case would still belong to the same run and get no decision.
    Targets(*walk, 1);
  }
}

TEST_F(BotMoves, ComesToTheNetForASlowReturnUnlessItIsThere) {
  auto config = std::make_shared<BotMovementConfig>();
  config->SetDecisionWeight(BotMovementDecisionType::AutoWalk, 1);
  // A chance of 1 makes coming forward certain, so a case without a target must have been ruled
  // out by the ball's score or the bot's place.
  config->AdvanceOnPowerDumpChance = 1;
  settings.AddBotMovement(config);
  bot.AddMovement({0, 0, 12}, 0, {3, 0, 12}, 3);
  opponent.AddReceiver(1);
  const core::Rect net = Areas()->GetCloseToNetArea(Team::B);
  // The bot comes forward from z 12 for a ball score of 0. It stays when it already stands at z
  // 4.5, and also when the score is 90.
  const struct {
    int score;
    core::Vector3 from;
    bool comes;
  } cases[] = {{0, {0, 0, 12}, true}, {0, {0, 0, 4.5f}, false}, {90, {0, 0, 12}, false}};
  const auto walk = Make("BotPreMoveOnWalkSystem");
  for (const auto& [score, from, comes] : cases) {
    ball.ballScore().Score = score;
    bot.ReplacePosition(from);
    bot.isJogging(true);
    const auto targets = Targets(*walk, 3);
    ASSERT_EQ(targets.size(), comes ? 1u : 0u) << score << " " << from.z;
    for (const core::Vector3& target : targets) EXPECT_TRUE(IsIn(net, target));
    bot.isJogging(false);
    Targets(*walk, 1);
  }
}

TEST_F(BotMoves, MovesOnceWhileItWaitsForAServe) {
  using enum BotReceiveServeDecisionType;
  const core::Rect area = Areas()->GetServiceReceiverWalkableArea(0, 0, Team::B);
  // The bot starts at z 12 and walks 1.5, so Advance ends at 10.5 and StepBack at 13.5. Each
  // rectangle is 0.02 wide around that point to allow for rounding. Advance keeps x at 0, while
  // StepBack goes to the middle of the service area. StandStill has an empty rectangle because no
  // target is expected.
  const std::pair<BotReceiveServeDecisionType, core::Rect> cases[] = {
      {StandStill, {}},
      {Advance, {-0.01f, 10.49f, 0.02f, 0.02f}},
      {StepBack, {area.Center().x - 0.01f, 13.49f, 0.02f, 0.02f}},
      {Random, area},
  };
  // The fixture makes the bot the receiver of a ball in flight, which doesn't fit a bot that still
  // waits for the serve.
  bot.RemoveReceiver();
  const auto wait = Make("BotPreMoveOnServeReceiveSystem");
  for (const auto& [decision, expected] : cases) {
    auto config = std::make_shared<BotReceiveServeConfig>();
    config->SetDecisionWeight(decision, 1);
    config->WalkMagnitude = 1.5;
    settings.ReplaceBotServeReceiveMove(config);
    EXPECT_TRUE(Targets(*wait, 20).empty());  // the bot takes a second to decide
    const auto targets = Targets(*wait, 60);
    ASSERT_EQ(targets.size(), decision == StandStill ? 0u : 1u);
    for (const core::Vector3& target : targets)
      EXPECT_TRUE(IsIn(expected, target)) << target.x << " " << target.z;
    // One step during a fault ends this wait, so the next case starts with a new delay and a new
    // decision.
    world.gameState.isFault(true);
    Targets(*wait, 1);
    world.gameState.isFault(false);
  }
}
