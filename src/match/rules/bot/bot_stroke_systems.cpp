/*
 * Lets bots hit the ball: waits for the tick of contact, decides whether and how to strike, and
 * makes an approved stroke input. Execute finds the tick, StrikesAnyway judges balls that would
 * land out, and Strike calls Decide and ChooseTarget before it works out the flight time and the
 * velocity. Two smaller systems make inputs for a contact that passed without a stroke and for a
 * stroke that has run its course. The choices draw from one shared random source, so adding,
 * dropping or reordering a draw changes those after it.
 */
#include "match/rules/bot/bot_stroke_systems.h"

#include "engine/core/numbers.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/bot_rules_component.h"
#include "match/model/components/bot_stroke_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/flight_timeout_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/no_stroke_input_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/power_dump_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/seed_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/stroke_seed_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/rules/bot/bot_config.h"
#include "match/rules/bot/bot_inputs.h"
#include "match/rules/bot/bot_rules.h"
#include "match/rules/flow/inbounds_update_system.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/config/official_review.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

using core::Rect;
using core::Vector2;
using core::Vector3;
using G = GameMatcher;
using Decision = BotStrokeDecisionType;

namespace {

// Limits the flight time in Strike from below: a target 20 metres away takes at least 0.4 seconds.
constexpr float kFastestStroke = 50;  // metres a second, on average

// The half farther from the net.
Rect BaselineHalf(const Rect& area) {
  // The net lies at y = 0, so the far half begins at the middle of a positive area but at the
  // lower edge of a negative one: 0 to 12 gives 6 to 12, and -12 to 0 gives -12 to -6.
  const float far = area.Center().y > 0 ? area.y + area.height / 2 : area.y;
  return {area.x, far, area.width, area.height / 2};
}

// The quarter whose centre lies closest to the point.
Rect ClosestQuarter(const Rect& area, Vector3 point) {
  // The point may lie outside the area. In a tie the quarter that comes first in this list wins.
  const float width = area.width / 2, height = area.height / 2;
  const Rect quarters[] = {{area.x, area.y + height, width, height},
                           {area.x, area.y, width, height},
                           {area.x + width, area.y + height, width, height},
                           {area.x + width, area.y, width, height}};
  return *std::ranges::min_element(quarters, {}, [&](const Rect& quarter) {
    return core::Distance(quarter.Center(), Vector2{point.x, point.z});
  });
}

// Never chooses the tenth nearest to the net, nor the leftmost tenth as the striker sees it. This is the same
// for both halves of the court, or one side would always have the better strokes.
Vector3 DrawTargetIn(const Rect& rect, MatchRandom& random) {
  // Both low ends are skipped on the positive half and both high ends on the negative: a depth of
  // 0 to 12 leaves 1.2 to 12, and -12 to 0 leaves -12 to -1.2.
  const float skipped = rect.Center().y > 0 ? 0.1f : 0;
  return DrawPointIn(
      {rect.x + rect.width * skipped, rect.y + rect.height * skipped, rect.width * 0.9f, rect.height * 0.9f},
      random);
}

// Moves a target from the court's edge out of the court. The result is always far from the net.
Vector3 PushOut(Vector3 target, float farthest, MatchRandom& random) {
  // One distance serves both axes, each pushed away from the court's centre.
  const float out = random.Range(0.1f, farthest);
  // A target on a side stripe can lie near the net, so its depth is drawn anew before the push.
  // With a push of 0.5, the target x = -4, z = -6 may go to z = -12 first and then end at x =
  // -4.5, z = -12.5.
  if (std::abs(target.z) < 10) target.z = random.Range(10.f, 14.f) * (target.z < 0 ? -1 : 1);
  target.x += target.x > 0 ? out : -out;
  target.z += target.z > 0 ? out : -out;
  return target;
}

// A bot that leads may miss on purpose. One that trails may aim at a more difficult target.
Decision AdjustToScore(Decision decision, Team team, const ScoreComponent& score,
                       const BotStrokeConfig& config, MatchRandom& random) {
  const int32_t own = score.GetTeamScore(team), other = score.GetOpponentTeamScore(team);
  // The limit concerns the bot's own score only. Above it, or at a tie, the decision stands and
  // nothing is drawn.
  if (own > config.MaxScoreForScoreBasedBehavior || own == other) return decision;
  // The added 1 keeps the factor above zero while no rally length is recorded.
  const float rallies = static_cast<float>(score.RallyLengths.size() + 1);
  if (own > other) {
    // Grows with the lead and with the number of rallies. A SandbagTargetChance of 0.2, a lead of
    // 2 against a reference of 2, and 5 rallies against a reference of 10 give 0.2 * 1 * 0.5 =
    // 0.1. Nothing caps the product, so at 1 or more the miss is certain. Both references are
    // divisors and must not be zero.
    const float chance = config.SandbagTargetChance * (float(own - other) / config.HoldbackScoreReference) *
                         (rallies / config.HoldbackRallyLengthReference);
    return random.Value() <= chance ? Decision::MissStroke : decision;
  }
  // The same calculation with the points the bot is behind and the comeback references, which must
  // not be zero either.
  const float chance = config.AggressiveTargetChance * (float(other - own) / config.ComebackScoreReference) *
                       (rallies / config.ComebackRallyLengthReference);
  return random.Value() <= chance ? Decision::ScoreBasedTarget : decision;
}

}  // namespace

// The strategies read _config, not the parameter, which has been moved from by then. Members are
// initialised in the order of their declaration, so _config has to be declared before them. A bot
// that is already stroking isn't in _bots, so it can't strike a second time during its stroke.
BotPreStrokeInputSystem::BotPreStrokeInputSystem(Contexts& contexts,
                                                 std::shared_ptr<const GameplayConfig> config,
                                                 std::shared_ptr<const GameplayRemoteConfig> remoteConfig)
    : _contexts(contexts),
      _config(std::move(config)),
      _remoteConfig(std::move(remoteConfig)),
      _randomStrategy(_config->Parameters, *_config->TrajectoryMath, *_config->WorldConstants),
      _intersectionStrategy(_config->Parameters, *_config->TrajectoryMath, *_config->WorldConstants,
                            PolarGaussianErrorStrokeIntersectionStrategy::IntersectionMode::AlwaysIntersect),
      _bots(
          contexts.game.GetGroup(G::AllOf(G::Bot, G::Clock, G::GameplayAttributes, G::Team, G::StrokeContact)
                                     .AndAnyOf(G::Receiver, G::Serving)
                                     .NoneOf(G::Stroking))),
      _opponents(contexts.game.GetGroup(G::Player.NoneOf(G::Bot))),
      _balls(contexts.game.GetGroup(
          G::AllOf(G::Ball, G::BallScore, G::FlightState, G::StrokeContact, G::Owner))),
      _flights(contexts.timeout.GetGroup(TimeoutMatcher::AllOf(TimeoutMatcher::FlightTimeout,
                                                               TimeoutMatcher::FixedTimer,
                                                               TimeoutMatcher::Strokable)
                                             .NoneOf(TimeoutMatcher::Paused))),
      _gameStates(contexts.gameState.GetGroup(
          GameStateMatcher::AllOf(GameStateMatcher::CourtTerrain, GameStateMatcher::GameState,
                                  GameStateMatcher::Score, GameStateMatcher::Rules))) {}

void BotPreStrokeInputSystem::Execute() {
  if (_gameStates.IsEmpty()) return;
  for (GameEntity& bot : _bots)
    for (GameEntity& ball : _balls)
      for (const TimeoutEntity& flight : _flights) {
        // The flight's timer counts down. With a duration of 120 ticks and 90 left, the ball has
        // flown for 30; if the contact lies 45 ticks from the start, the bot strikes in 15.
        const int32_t flown = flight.flightTimeout().TicksDuration - flight.fixedTimer().Ticks;
        const int32_t left = ball.strokeContact().TicksFromInitialPosition - flown;
        // Strike runs only at the exact tick, so a step is requested for it.
        _contexts.time.RequireStepIn(left);
        if (left != 0) continue;
        // StrikesAnyway may use up a random draw, so it is asked only about a ball without a valid
        // trajectory. A serving bot strikes whatever the answer.
        if (ball.isValidTrajectory() || StrikesAnyway(bot, ball) || bot.hasServing()) Strike(bot, ball);
      }
}

// Whether to strike a ball that would land out. The closer to the line, the more likely.
bool BotPreStrokeInputSystem::StrikesAnyway(GameEntity& bot, const GameEntity& ball) {
  const GameStateEntity& state = _gameStates.Single();
  const BotStrokeConfig& config =
      *_contexts.game.GetEntitiesWithBotStroke(bot.player().Id).Single().botStroke().Config;
  const Rect& inbounds = state.rules().Rules->GetServeInboundsRect(state.score().ScoreTeamA,
                                                                   state.score().ScoreTeamB, bot.team().Team);
  const BallMotion landing = ball.flightState().Trajectory().PositionAndVelocityAtBounce(1);
  const float distance = official_review::BallDistanceToInbounds(
      official_review::BallEllipse::FromBounce(landing.position, landing.velocity), inbounds);
  // Binds by position, so it relies on Range holding Minimum before Maximum.
  const auto [always, never] = config.DumbStrokeRange;
  if (distance < always) return true;
  if (distance >= never) return false;
  // The chance falls in a straight line from 1 at the near limit to DumbStrokeFarChance at the far
  // one. With limits of 0.1 and 0.5 and a far chance of 0.2, a distance of 0.3 gives 1 - 0.8 * 0.2
  // / 0.4 = 0.6. If the limits are equal, one of the two returns above has already applied, so
  // there is no division by zero.
  return _contexts.random.Value() <
         1 - (1 - config.DumbStrokeFarChance) * (distance - always) / (never - always);
}

// A serve doesn't touch the config, so it isn't counted among the decisions and can't become a
// deliberate miss.
BotStrokeDecisionType BotPreStrokeInputSystem::Decide(GameEntity& bot) {
  if (bot.hasServing()) return Decision::RandomTarget;
  BotStrokeConfig& config =
      *_contexts.game.GetEntitiesWithBotStroke(bot.player().Id).Single().botStroke().Config;
  const float draw = _contexts.random.Value();
  // A miss has to pass two tests: the draw must fall below the chance, and the override then
  // compares the share of misses so far with the same chance. Otherwise the weights decide, in the
  // second branch with a draw of their own.
  const Decision decision = draw < config.MissStrokeChance
                                ? config.GetDecisionWithOverride(Decision::MissStroke, draw)
                                : config.GetDecision(_contexts.random.Value());
  if (!config.EnableScoreBasedBehavior) return decision;
  // The config is passed as const, so when the score changes the decision, the tallies stay as
  // they were.
  return AdjustToScore(decision, bot.team().Team, _gameStates.Single().score(), config, _contexts.random);
}

// Uses the place a moving opponent is heading for, since that is where the ball will meet them.
// Only human players count. With several, the last in the group wins; with none, the result is a
// default Vector3.
Vector3 BotPreStrokeInputSystem::OpponentPosition() const {
  Vector3 position;
  for (const GameEntity& opponent : _opponents)
    position = opponent.hasMovement() ? opponent.movement().TargetPosition : opponent.position().Position;
  return position;
}

Rect BotPreStrokeInputSystem::TargetArea(const GameEntity& bot) const {
  const GameStateEntity& state = _gameStates.Single();
  const Team team = bot.team().Team;
  const Rules& rules = *state.rules().Rules;
  // A serve has to land in the area that belongs to the present score, a rally ball anywhere in
  // the team's rally area.
  return TeamIsServing(_contexts.game, team)
             ? rules.GetServeInboundsRect(state.score().ScoreTeamA, state.score().ScoreTeamB, team)
             : rules.GetRallyInboundsRect(team);
}

// Returns a point on the ground. The serve and the rally share the first two cases, with a
// different area for each; the remaining cases use the bot's own areas from BotRules.
Vector3 BotPreStrokeInputSystem::ChooseTarget(Decision decision, GameEntity& bot) {
  MatchRandom& random = _contexts.random;
  const Team team = bot.team().Team;
  const BotRules& areas = *_gameStates.Single().botRules().BotRules;
  const Rect inbounds = TargetArea(bot);
  switch (decision) {
    case Decision::ReturnBall:
      // A serve goes deep into the service area. In a rally the ball goes to the quarter nearest
      // to the opponent, which makes it easy to return.
      return DrawTargetIn(TeamIsServing(_contexts.game, team) ? BaselineHalf(inbounds)
                                                              : ClosestQuarter(inbounds, OpponentPosition()),
                          random);
    case Decision::RandomTarget:
      return DrawTargetIn(TeamIsServing(_contexts.game, team) ? BaselineHalf(inbounds) : inbounds, random);
    case Decision::NobleTarget: {
      const Rect bands[] = {areas.GetLeftPerimeterRect(team), areas.GetRightPerimeterRect(team),
                            areas.GetBackPerimeterRect(team)};
      // The draw has to give 0, 1 or 2. The front perimeter isn't in the list, so this choice
      // doesn't aim short.
      return DrawTargetIn(bands[random.Range(0, 3)], random);
    }
    case Decision::MissStroke: {
      const Rect stripes[] = {areas.GetLeftStripeRect(team), areas.GetRightStripeRect(team),
                              areas.GetBackStripeRect(team)};
      // Starts on the edge of the court, and PushOut then carries the point over it.
      // MissStrokeOutboundRange is the most it can add on each axis.
      const Vector3 edge = DrawTargetIn(stripes[random.Range(0, 3)], random);
      const auto& config =
          *_contexts.game.GetEntitiesWithBotStroke(bot.player().Id).Single().botStroke().Config;
      return PushOut(edge, static_cast<float>(config.MissStrokeOutboundRange), random);
    }
    case Decision::ScoreBasedTarget: {
      const Rect left = areas.GetLeftBaselineCornerArea(team), right = areas.GetRightBaselineCornerArea(team);
      const Vector3 opponent = OpponentPosition();
      const auto distance = [&](const Rect& corner) {
        return core::Distance(corner.Center(), Vector2{opponent.x, opponent.z});
      };
      // Aims at the deep corner farther from the opponent, and at the left one if both are equally
      // far.
      return DrawTargetIn(distance(right) > distance(left) ? right : left, random);
    }
  }
  return {};
}

// Works in a fixed order: the decision gives the target, target and swipe speed give the flight
// time, and the time gives the velocity. Each step needs the result of the one before.
void BotPreStrokeInputSystem::Strike(GameEntity& bot, GameEntity& ball) {
  const ITrajectoryMath& math = *_config->TrajectoryMath;
  const float longest = _remoteConfig->MaxTTL;
  const Vector3 strokePoint = ball.strokeContact().StrokePoint;
  const float ballScore = static_cast<float>(ball.ballScore().Score);
  const BotStrokeConfig& config =
      *_contexts.game.GetEntitiesWithBotStroke(bot.player().Id).Single().botStroke().Config;

  const Decision decision = Decide(bot);
  const Vector3 target = ChooseTarget(decision, bot);
  const float swipeSpeed = _contexts.random.Range(static_cast<float>(config.NormalizedSwipeSpeed.Minimum),
                                                  static_cast<float>(config.NormalizedSwipeSpeed.Maximum));
  // Flat, because only the direction over the ground matters, both for where the path crosses the
  // net and for the swipe.
  const Vector3 aim{target.x - strokePoint.x, 0, target.z - strokePoint.z};

  // The swipe's speed decides between the fastest flight that clears the net and the slowest allowed.
  const float netHeight =
      _gameStates.Single().rules().Rules->GetNetHeight(math.GetXAxisIntersectionX(aim, strokePoint)) +
      2 * ball.ball().RadiusInFlight;
  // The longer of two times wins: the one needed to clear the net, with the ball's diameter added
  // to its height, and the one that keeps the average speed within kFastestStroke.
  const float fastest =
      std::max(math.CalculateMinTimeToLandToReachTarget(*_config->WorldConstants, strokePoint, target,
                                                        netHeight, _config->Parameters.BallRadius(), longest),
               core::Distance(target, strokePoint) / kFastestStroke);
  // A swipe speed of 1 gives the fastest flight and 0 the longest. With times of 0.8 and 2
  // seconds, a speed of 0.75 gives 0.8 + 0.25 * 1.2 = 1.1. The clamp keeps speeds above 1 from
  // going below the fastest time.
  const float chosen = fastest + core::Clamp01(1 - swipeSpeed) * (longest - fastest);
  float timeToLand = chosen;
  // Slows the ball by an amount that depends on its score, but not for the server. The time
  // without this increase stays in `chosen`, as the input reports both.
  if (bot.hasPowerDump() && bot.powerDump().AbsoluteWhole && !bot.hasServer())
    timeToLand += _config->Parameters.TimeToLandIncreaseByScore(ballScore);
  // The increase may have gone past the longest flight allowed.
  timeToLand = std::min(timeToLand, longest);

  // These strokes aim close to the lines or have to land in the service area, so they use the
  // strategy that knows the court's rectangle. A deliberate miss must not, and takes the other
  // one.
  const bool staysIn =
      decision == Decision::NobleTarget || decision == Decision::ScoreBasedTarget || bot.hasServing();
  if (staysIn) {
    // A target this close to the net gets a slow flight. The draw replaces the time worked out
    // above, including any increase, while `chosen` and `fastest` stay as they were.
    if (std::abs(target.z) <= 1.5f) timeToLand = _contexts.random.Range(1.7f, longest);
    // The strategy is a member and keeps its rectangle between strokes, so it has to be set before
    // each use.
    _intersectionStrategy.SetInboundsRect(TargetArea(bot));
  }
  // The cast gives both branches a common type. Without it the operands would be two different
  // classes and the expression wouldn't compile.
  const IStrokeRandomizationStrategy& strategy =
      staysIn ? static_cast<const IStrokeRandomizationStrategy&>(_intersectionStrategy) : _randomStrategy;
  // The error of the stroke depends on the match's seed and the bot's stroke seed, which are
  // passed in here, while the choices above draw from _contexts.random.
  const PolarRandomizedAim stroke = strategy.InitialVelocity(
      ballScore, strokePoint, target, timeToLand, _contexts.game.seed().Seed, bot.strokeSeed().StrokeSeed);
  // Kept on the bot, because the input below doesn't carry it.
  bot.randomPolarInputType() = stroke.RandomPolar;

  // Swipe length and speed are constants here. What differs from stroke to stroke is the
  // normalised speed, the direction and the times.
  CreateApprovedInput(_contexts).AddPreStrokeInput({GlobalTick(_contexts),
                                                    bot.player().Id,
                                                    {.BallId = ball.ball().Id,
                                                     .InitialVelocity = stroke.StrokeVelocity,
                                                     .TargetPosition = target,
                                                     .SwipeNormalizedSpeed = swipeSpeed,
                                                     .SwipeDirection = aim.Normalized(),
                                                     .SwipeLength = 1000,
                                                     .SwipeSpeed = 0.05f,
                                                     .TimeToLand = timeToLand,
                                                     .TimeToLandWithoutPowerDump = chosen,
                                                     .MinTimeToLand = fastest}});
}

// Needs no ball: the contact stored on the bot already holds the tick at which the stroke was due.
BotPreNoStrokeInputSystem::BotPreNoStrokeInputSystem(Contexts& contexts,
                                                     std::shared_ptr<const GameplayRemoteConfig> remoteConfig)
    : _contexts(contexts),
      _remoteConfig(std::move(remoteConfig)),
      _strokers(contexts.game.GetGroup(G::AllOf(G::Player, G::Bot, G::StrokeContact))) {}

void BotPreNoStrokeInputSystem::Execute() {
  const int32_t tolerance =
      core::SecondsToTicks(_remoteConfig->StrokeTimeTolerance, _contexts.time.FixedStep);
  for (const GameEntity& bot : _strokers) {
    const int32_t tick = GlobalTick(_contexts);
    // Due one tick after the tolerance has run out. For a stroke tick of 200 and a tolerance of 5,
    // that is tick 206; at tick 203 there are 3 left. A bot that no longer has a contact by then
    // isn't in the group.
    const int32_t left = bot.strokeContact().StrokeTick + tolerance + 1 - tick;
    _contexts.time.RequireStepIn(left);
    // Tests for the exact tick, so a contact that stays on the bot longer doesn't cause more
    // inputs.
    if (left == 0) CreateApprovedInput(_contexts).AddPreNoStrokeInput({tick, bot.player().Id});
  }
}

BotAfterStrokeSystem::BotAfterStrokeSystem(Contexts& contexts)
    : _contexts(contexts),
      _stroked(contexts.game.GetGroup(G::AllOf(G::Bot, G::Player, G::Stroking, G::Stroked, G::Clock))) {}

void BotAfterStrokeSystem::Execute() {
  for (const GameEntity& bot : _stroked) {
    const int32_t tick = GlobalTick(_contexts);
    // A stroke that starts at tick 300 and lasts 20 ticks is over at 321.
    const int32_t left = bot.stroking().StartTick + bot.stroking().TicksDuration + 1 - tick;
    _contexts.time.RequireStepIn(left);
    // Unlike the test for a missed contact, this one also accepts a late step. The input is then
    // made at each step until the bot leaves the group.
    if (left <= 0) CreateApprovedInput(_contexts).AddPreIdentityInput(tick, bot.player().Id);
  }
}

void RegisterBotStrokeSystems(SystemRegistry& registry) {
  AddSystems<BotAfterStrokeSystem, BotPreNoStrokeInputSystem>(registry);
  // This system takes both configs, so it has a factory of its own that hands them over from the
  // build.
  AddSystem<BotPreStrokeInputSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BotPreStrokeInputSystem>(build.Contexts, build.Config, build.RemoteConfig);
  });
}

}  // namespace match
