/*
 * Turns weighted random choices into approved pre-move inputs for bots, both while they jog in a
 * rally and while they wait for a serve. The state sits on settings entities, which hold a config
 * and the owner's id, apart from the bot's own entity. Settings go from undecided to decided with
 * a running timer, then to expired, when the input is made, and are free again once the decision
 * has been removed. The decision component is what prevents a second choice in the meantime.
 */
#include "engine/core/numbers.h"
#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/bot_component.h"
#include "match/model/components/bot_movement_component.h"
#include "match/model/components/bot_movement_decision_component.h"
#include "match/model/components/bot_rules_component.h"
#include "match/model/components/bot_serve_receive_move_component.h"
#include "match/model/components/bot_serve_receive_move_decision_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/rules/bot/bot_config.h"
#include "match/rules/bot/bot_inputs.h"
#include "match/rules/bot/bot_rules.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

namespace {

using core::Rect;
using core::Vector3;
using G = GameMatcher;
using S = GameStateMatcher;

// Unlike Rect::Contains, includes all edges.
bool IsInside(Vector3 p, const Rect& r) {
  // The rectangle's y runs along the court's z; the height above the ground isn't looked at.
  return p.x >= r.XMin() && p.x <= r.XMax() && p.z >= r.YMin() && p.z <= r.YMax();
}

// Finds the bot that a settings entity belongs to, by the id that both carry. The result can be
// null, so callers test it before use.
GameEntity* OwnerOf(Contexts& contexts, const GameEntity& settings) {
  return contexts.game.GetEntitiesWithBot(settings.owner().Id).GetSingleEntity();
}

// Each time the bot starts jogging, decides whether it keeps its automatic walk or is sent somewhere else.
// Acts one tick later.
class BotPreMoveOnWalkSystem : public ecs::IExecuteSystem {
 public:
  // The groups split the settings by stage: undecided ones have no decision, timer or Expired
  // mark, due ones have the mark, and decided ones have a decision with no timer running.
  BotPreMoveOnWalkSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _undecided(
            contexts.game.GetGroup(G::BotMovement.NoneOf(G::FixedTimer, G::Expired, G::BotMovementDecision))),
        _due(contexts.game.GetGroup(G::AllOf(G::BotMovementDecision, G::Owner, G::Expired))),
        _decided(contexts.game.GetGroup(G::AllOf(G::BotMovementDecision, G::Owner).NoneOf(G::FixedTimer))),
        _jogging(contexts.game.GetGroup(G::AllOf(G::Bot, G::Jogging, G::Movement))),
        _waitingPlayers(contexts.game.GetGroup(G::AllOf(G::Player, G::Receiver).NoneOf(G::Bot))),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::BallScore))),
        _gameStates(contexts.gameState.GetGroup(S::AllOf(S::Rules, S::BotRules, S::Score))) {}

  // Acting comes before forgetting, because Act reads the decision that Forget removes. A fresh
  // decision has only just got its timer, so it waits for the Expired mark before Act picks it up.
  void Execute() override {
    Decide();
    Act();
    Forget();
  }

 private:
  // Pairs each jogging bot with its own settings by id. Settings that already hold a decision
  // aren't in the group, so a long jog yields one choice, not one for each step.
  void Decide() {
    for (const GameEntity& bot : _jogging)
      for (GameEntity& settings : _undecided) {
        if (settings.owner().Id != bot.bot().Id) continue;
        BotMovementConfig& config = *settings.botMovement().Config;
        // One draw serves both tests. With a chance of 0.3 and a slow ball, a draw of 0.2 sends
        // the bot to the net, while 0.5 goes on to the weights. If the ball isn't slow, 0.2 goes
        // to the weights too.
        const float draw = _contexts.random.Value();
        // If the opponent's return will be slow, the bot has time to come to the net.
        const bool isSlow =
            !_waitingPlayers.IsEmpty() && !_balls.IsEmpty() &&
            _config->Parameters.TimeToLandIncreaseByScore(_balls.Single().ballScore().Score) > 0;
        // An advance chosen by this shortcut doesn't pass through GetDecision, so the config's
        // tallies don't count it.
        settings.AddBotMovementDecision(isSlow && draw < config.AdvanceOnPowerDumpChance
                                            ? BotMovementDecisionType::AdvanceToNet
                                            : config.GetDecision(draw));
        // The timer also keeps the settings out of _decided, so Forget can't drop the choice
        // before Act has seen it.
        settings.AddFixedTimer(1);
      }
  }

  // Needs a ball, whose flight FastWalk reads, and a game state, which holds the areas. Without
  // either of them no input is made.
  void Act() {
    if (_balls.IsEmpty() || _gameStates.IsEmpty()) return;
    for (GameEntity& settings : _due) {
      const GameEntity* bot = OwnerOf(_contexts, settings);
      if (!bot) continue;
      std::optional<Vector3> target;
      switch (settings.botMovementDecision().Decision) {
        case BotMovementDecisionType::AutoWalk: break;
        case BotMovementDecisionType::RandomWalk:
          target =
              DrawPointIn(_gameStates.Single().botRules().BotRules->GetRandomWalkableArea(bot->team().Team),
                          _contexts.random);
          break;
        case BotMovementDecisionType::FastWalk: target = FastWalk(*bot, settings); break;
        case BotMovementDecisionType::AdvanceToNet: target = AdvanceToNet(*bot); break;
      }
      // AutoWalk sets no target, and FastWalk and AdvanceToNet may decline to give one. No input
      // is made then, and the bot keeps the walk it has.
      if (target)
        CreateApprovedInput(_contexts).AddPreMoveInput({GlobalTick(_contexts), bot->player().Id, *target});
    }
  }

  // Frees the settings for the next jog. The decision stays for as long as the bot jogs, since
  // removing it earlier could let Decide choose again during the same walk.
  void Forget() {
    for (GameEntity& settings : _decided) {
      const GameEntity* bot = OwnerOf(_contexts, settings);
      if (bot && !bot->isJogging()) settings.RemoveBotMovementDecision();
    }
  }

  // Returns a new target only if the ball will bounce before the bot arrives, and the target isn't close by.
  std::optional<core::Vector3> FastWalk(const GameEntity& bot, GameEntity& settings) {
    const BotMovementConfig& config = *settings.botMovement().Config;
    const Vector3 position = bot.position().Position;
    // A bot without a movement is told to go where it already stands.
    if (!bot.hasMovement()) return position;
    const float timeToBounce = _balls.Single().flightState().Trajectory().TimeTillNthBounce(1);
    if (timeToBounce >= bot.movement().TimeToReachParametricTarget()) return std::nullopt;
    const Vector3 target =
        _contexts.random.Value() < config.FastWalkToBaselineChance
            ? DrawPointIn(_gameStates.Single().botRules().BotRules->GetBaselineArea(bot.team().Team),
                          _contexts.random)
            : bot.movement().TargetPosition;
    // Only the sideways distance counts. With 0.8 seconds to the bounce, a speed of 5 and a
    // threshold of 1, this is 1.5 * 0.8 * 5 = 6: a target 4 metres to the side gives no input, one
    // 7 metres away does. A higher threshold makes inputs more frequent.
    const float reached = std::abs(1.5f * timeToBounce * bot.movement().Speed);
    if (reached >= std::abs(target.x - position.x) * config.FastWalkDistanceThreshold) return std::nullopt;
    return target;
  }

  std::optional<core::Vector3> AdvanceToNet(const GameEntity& bot) {
    const Rect& area = _gameStates.Single().botRules().BotRules->GetCloseToNetArea(bot.team().Team);
    // Without this, a bot that is already in the area would be sent to another point of it.
    if (IsInside(bot.position().Position, area)) return std::nullopt;
    return DrawPointIn(area, _contexts.random);
  }

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _undecided, _due, _decided, _jogging, _waitingPlayers, _balls;
  const ecs::Group<GameStateEntity> _gameStates;
};

// Moves the bot a little while it waits for a serve.
class BotPreMoveOnServeReceiveSystem : public ecs::IExecuteSystem {
 public:
  // Bots with a Server, Receiver or Stroker role aren't waiting, so nothing new is decided for
  // them. A decision made before still leads to a move, as Act doesn't check the roles.
  explicit BotPreMoveOnServeReceiveSystem(Contexts& contexts)
      : _contexts(contexts),
        _undecided(contexts.game.GetGroup(
            G::BotServeReceiveMove.NoneOf(G::FixedTimer, G::Expired, G::BotServeReceiveMoveDecision))),
        _due(contexts.game.GetGroup(G::AllOf(G::BotServeReceiveMoveDecision, G::Owner, G::Expired))),
        _decided(contexts.game.GetGroup(G::BotServeReceiveMoveDecision.NoneOf(G::FixedTimer))),
        _waitingBots(
            contexts.game.GetGroup(G::AllOf(G::Bot, G::Position).NoneOf(G::Server, G::Receiver, G::Stroker))),
        _endsOfPoint(contexts.gameState.GetGroup(S::AnyOf(S::Point, S::Fault))),
        _gameStates(contexts.gameState.GetGroup(S::AllOf(S::Rules, S::BotRules, S::Score))) {}

  // Decisions are cleared only when a point or a fault is present, so a waiting bot moves at most
  // once before that. A decision whose timer still runs isn't in _decided and stays.
  void Execute() override {
    Decide();
    Act();
    if (_endsOfPoint.IsEmpty()) return;
    for (GameEntity& settings : _decided) settings.RemoveBotServeReceiveMoveDecision();
  }

 private:
  void Decide() {
    // Nothing is decided before the first tick has passed; a step one tick later is requested
    // instead.
    if (GlobalTick(_contexts) < 1) return _contexts.time.RequireStepIn(1);
    for (const GameEntity& bot : _waitingBots)
      for (GameEntity& settings : _undecided) {
        if (settings.owner().Id != bot.bot().Id) continue;
        const auto decision = settings.botServeReceiveMove().Config->GetDecision(_contexts.random.Value());
        // The bot waits 1 to 1.3 seconds before it moves. With a step of 0.02 seconds, a draw of
        // 1.15 gives 57 ticks.
        settings.AddFixedTimer(
            core::TruncToInt32(_contexts.random.Range(1.f, 1.3f) / _contexts.time.FixedStep));
        settings.AddBotServeReceiveMoveDecision(decision);
      }
  }

  void Act() {
    if (_gameStates.IsEmpty()) return;
    const GameStateEntity& state = _gameStates.Single();
    for (const GameEntity& settings : _due) {
      const GameEntity* bot = OwnerOf(_contexts, settings);
      const auto decision = settings.botServeReceiveMoveDecision().Decision;
      if (!bot || decision == BotReceiveServeDecisionType::StandStill) continue;

      // The serve's side depends on the score, so the area is looked up when the bot moves, not
      // when it decides.
      const Rect& area = state.botRules().BotRules->GetServiceReceiverWalkableArea(
          state.score().ScoreTeamA, state.score().ScoreTeamB, bot->team().Team);
      const float walk = static_cast<float>(settings.botServeReceiveMove().Config->WalkMagnitude);
      Vector3 target = bot->position().Position;
      // The net lies at z = 0, so the sign tells which way is back. With a walk of 0.5, Advance
      // takes a bot from 12 to 11.5 or from -12 to -11.5. StepBack takes it to 12.5 or -12.5, and
      // sideways to the middle of the area.
      const float awayFromNet = target.z > 0 ? 1.f : -1.f;
      switch (decision) {
        case BotReceiveServeDecisionType::Advance: target.z -= awayFromNet * walk; break;
        case BotReceiveServeDecisionType::StepBack:
          target = {area.Center().x, target.y, target.z + awayFromNet * walk};
          break;
        default: target = DrawPointIn(area, _contexts.random);
      }

      // Ahead of the bot's own clock, or the simulation would treat the input as late.
      const int32_t tick = std::max(GlobalTick(_contexts), bot->clock().Tick + 1);
      InputEntity& input = CreateApprovedInput(_contexts);
      input.AddPreMoveInput({tick, bot->bot().Id, target});
      input.AddClock(tick);
      input.AddOwner(bot->bot().Id);
    }
  }

  Contexts& _contexts;
  const ecs::Group<GameEntity> _undecided, _due, _decided, _waitingBots;
  const ecs::Group<GameStateEntity> _endsOfPoint, _gameStates;
};

}  // namespace

void RegisterBotMovementSystems(SystemRegistry& registry) {
  AddSystems<BotPreMoveOnWalkSystem, BotPreMoveOnServeReceiveSystem>(registry);
}

}  // namespace match
