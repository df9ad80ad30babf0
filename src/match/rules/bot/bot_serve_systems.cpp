/*
 * Makes the bot's inputs around a stroke, though not the stroke itself: the toss, the reception of
 * an opponent's ball, and the time until the opponent can strike. The systems keep no progress of
 * their own. They read groups of entities at each step and write approved inputs stamped with the
 * global tick. The toss is tied to one exact tick, while the other two depend on which entities
 * are in their groups.
 */
#include "engine/core/numbers.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/stroke_delay_component.h"
#include "match/model/components/team_component.h"
#include "match/model/components/throw_input_component.h"
#include "match/model/components/time_to_opponent_strike_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/rules/bot/bot_inputs.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/math_util.h"

namespace match {

namespace {

using G = GameMatcher;
// Counted from the start of the serve's time, not from the moment the bot becomes the server.
constexpr float kSecondsBeforeThrow = 1.17f;

// Tosses the ball a moment after the serve's time has begun.
class BotPreThrowInputSystem : public ecs::IExecuteSystem {
 public:
  // A paused serve isn't in the group, so the bot doesn't toss during a pause. A bot that is
  // already serving or striking isn't in its group either.
  BotPreThrowInputSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _servers(contexts.game.GetGroup(G::AllOf(G::Bot, G::Server).NoneOf(G::Serving, G::Stroker))),
        _balls(contexts.game.GetGroup(G::Ball)),
        _serves(contexts.gameState.GetGroup(
            GameStateMatcher::AllOf(GameStateMatcher::Serve, GameStateMatcher::FixedTimer)
                .NoneOf(GameStateMatcher::Paused))) {}

  void Execute() override {
    if (_balls.IsEmpty()) return;
    const float step = _contexts.time.FixedStep;
    // This has to be the same time that the serve's timer started with, or the ticks waited come
    // out wrong.
    const int32_t allowed = core::TruncToInt32(_config->Parameters.BotMatchServeTimeout() / step);
    for (const GameEntity& bot : _servers)
      for (const GameStateEntity& serve : _serves) {
        // The timer counts down, so the ticks waited are those allowed less those left. If 300 are
        // allowed, the timer shows 280 and the delay makes 39 ticks, then 20 have passed and the
        // toss is due in 19.
        const int32_t waited = allowed - serve.fixedTimer().Ticks;
        const int32_t left = core::SecondsToTicks(kSecondsBeforeThrow, step) - waited;
        // The toss needs the exact tick, so a step is requested for it. A step that went past it
        // would leave the bot without a toss.
        _contexts.time.RequireStepIn(left);
        if (left == 0)
          CreateApprovedInput(_contexts).AddPreThrowInput({GlobalTick(_contexts), bot.player().Id});
      }
  }

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _servers, _balls;
  const ecs::Group<GameStateEntity> _serves;
};

// Receives the ball in the step in which the opponent's stroke takes effect.
class BotPreReceiveBallInputSystem : public ecs::IExecuteSystem {
 public:
  // Bots whose movement is locked get no reception input.
  explicit BotPreReceiveBallInputSystem(Contexts& contexts)
      : _contexts(contexts),
        _bots(contexts.game.GetGroup(G::Bot.NoneOf(G::LockedMovement))),
        _balls(contexts.game.GetGroup(G::Ball)),
        _strokes(contexts.timeout.GetGroup(
            TimeoutMatcher::AllOf(TimeoutMatcher::StrokeDelay, TimeoutMatcher::Expired))) {}

  void Execute() override {
    for (const TimeoutEntity& stroke : _strokes) {
      // The timeout knows only the striker's id. The entity is looked up for its team, so that a
      // bot doesn't receive a ball from its own side.
      const GameEntity& striker =
          _contexts.game.GetEntitiesWithPlayer(stroke.strokeDelay().PlayerId).Single();
      for (const GameEntity& bot : _bots) {
        if (bot.team().Team == striker.team().Team) continue;
        for (const GameEntity& ball : _balls)
          CreateApprovedInput(_contexts).AddPreReceiveBallInput(
              {GlobalTick(_contexts), bot.player().Id, ball.ball().Id});
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _bots, _balls;
  const ecs::Group<TimeoutEntity> _strokes;
};

// Reports how long the bot's ball takes to reach the opponent.
class BotPreTimeToOpponentStrikelInputSystem : public ecs::IExecuteSystem {
 public:
  // A bot leaves the group once it has TimeToOpponentStrike. Until then, each step in which a
  // stroke collision is present makes another input.
  explicit BotPreTimeToOpponentStrikelInputSystem(Contexts& contexts)
      : _contexts(contexts),
        _strokers(
            contexts.game.GetGroup(G::AllOf(G::Bot, G::Stroker, G::Team).NoneOf(G::TimeToOpponentStrike))),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Team))),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState))),
        _collisions(contexts.game.GetGroup(G::StrokeCollisionHolder)) {}

  void Execute() override {
    if (_collisions.IsEmpty()) return;
    for (const GameEntity& bot : _strokers)
      for (const GameEntity& opponent : _players) {
        if (opponent.team().Team != bot.team().GetOpponentTeam()) continue;
        // The time follows from the ball's path, how far along it the ball is, and where the
        // opponent stands now, so it holds for this tick only.
        for (const GameEntity& ball : _balls)
          CreateApprovedInput(_contexts).AddPreTimeToOpponentStrikeInput(
              {GlobalTick(_contexts), bot.player().Id,
               MathUtil::TimeToOpponentStrike(ball.flightState().Trajectory(), ball.ball().ParametricTime,
                                              opponent.position().Position)});
      }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _strokers, _players, _balls, _collisions;
};

}  // namespace

void RegisterBotServeSystems(SystemRegistry& registry) {
  AddSystems<BotPreThrowInputSystem, BotPreReceiveBallInputSystem, BotPreTimeToOpponentStrikelInputSystem>(
      registry);
}

}  // namespace match
