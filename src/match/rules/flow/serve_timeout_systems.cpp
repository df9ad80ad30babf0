/*
 * Runs the serve clock from start to verdict, with the game state's own components as the only
 * link between the three systems. The first adds Serve and a timer, the second removes them when
 * the serve no longer needs limiting, and the third acts on a Serve whose timer expired. Serve
 * also keeps the server's id, by which the third finds the player who let the time pass.
 */
#include "engine/core/numbers.h"
#include "match/ecs/group.h"
#include "match/ecs/remove_present.h"
#include "match/ecs/system.h"
#include "match/model/components/player_component.h"
#include "match/model/components/serve_component.h"
#include "match/model/components/server_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/rules/flow/flight_end.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/server/approved_inputs.h"
#include "match/simulation/systems/add_system.h"

// Limits the serving player's time to strike. During that time the game state has Serve and a FixedTimer.
namespace match {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

class ServeTimeoutCreateSystem : public ecs::IExecuteSystem {
 public:
  ServeTimeoutCreateSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _service(contexts.gameState.GetGroup(S::AnyOf(S::StartRally, S::RetryServe))),
        _tutorialOpponentMatch(contexts.gameState.GetGroup(S::TutorialOpponentMatch)),
        _servers(contexts.game.GetGroup(G::AllOf(G::Player, G::Server))),
        _bots(contexts.game.GetGroup(G::Bot)) {}

  void Execute() override {
    for (GameStateEntity& state : _service) {
      // Serve and the timer sit on the state, not on the player, so this counts on one server at a
      // time. Without a server no clock starts.
      for (const GameEntity& server : _servers) {
        const int32_t ticks = GetServeTimeout();
        state.AddServe(server.player().Id, ticks);
        state.AddFixedTimer(ticks);
      }
    }
  }

 private:
  // In steps.
  int32_t GetServeTimeout() const {
    // In practice no limit: at 50 steps a second this many ticks last about 497 days.
    if (!_tutorialOpponentMatch.IsEmpty()) return std::numeric_limits<int32_t>::max();
    const GameplayParameters& parameters = _config->Parameters;
    // A single bot in the match is enough to select the bot timeout.
    const float seconds = _bots.IsEmpty() ? parameters.ServeTimeout() : parameters.BotMatchServeTimeout();
    // A partial step is dropped: 10 seconds at a step of 0.03 is 333.3, so 333 ticks.
    return core::TruncToInt32(seconds / _contexts.time.FixedStep);
  }

  const Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameStateEntity> _service;
  const ecs::Group<GameStateEntity> _tutorialOpponentMatch;
  const ecs::Group<GameEntity> _servers;
  const ecs::Group<GameEntity> _bots;
};

// Stops the timer when the serve is struck, or the point decided otherwise.
class ServeTimeoutCancelSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeTimeoutCancelSystem(Contexts& contexts)
      : _strokes(ApprovedInputs(contexts, InputMatcher::PreStrokeInput)),
        _serves(contexts.gameState.GetGroup(S::Serve)),
        _decidedServes(contexts.gameState.GetGroup(S::AllOf(S::Serve).AndAnyOf(S::Fault, S::Point))) {}

  void Execute() override {
    // An approved stroke stops the clock on all serving states; without one, only states that
    // already have a Fault or Point lose it. Removing Serve also takes the state out of
    // ServeTimeoutSystem's group, so a stopped serve can't be punished later.
    for (GameStateEntity& state : _strokes.IsEmpty() ? _decidedServes : _serves)
      ecs::RemoveIfPresent(state, {S::Serve, S::FixedTimer});
  }

 private:
  const ecs::Group<InputEntity> _strokes;
  const ecs::Group<GameStateEntity> _serves;
  const ecs::Group<GameStateEntity> _decidedServes;
};

// A serve that never came is a fault, the second one the opponent's point.
class ServeTimeoutSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeTimeoutSystem(Contexts& contexts)
      : _contexts(contexts),
        _missedServes(contexts.gameState.GetGroup(S::AllOf(S::Serve, S::Expired).NoneOf(S::EndGame))),
        _flights(contexts.timeout.GetGroup(TimeoutMatcher::FlightTimeout)) {}

  void Execute() override {
    for (GameStateEntity& state : _missedServes) {
      const GameEntity& server = _contexts.game.GetEntitiesWithPlayer(state.serve().ServerId).Single();
      // TimesTried 0 gives a fault, 1 or more gives the opponent the point. The count is only read
      // here.
      if (server.server().TimesTried < 1) {
        state.isFault(true);
      } else {
        GivePoint(_contexts.game, state, server.team().GetOpponentTeam());
      }
      // A leftover Expired would make ScoreUpdateSystem and IntermissionSystem take the coming
      // review for finished as soon as it is marked.
      ecs::RemoveIfPresent(state, {S::Serve, S::Expired});
      // The rally is decided, so no flight timeout may stay behind to decide it again.
      for (TimeoutEntity& flight : _flights) flight.Destroy();
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _missedServes;
  const ecs::Group<TimeoutEntity> _flights;
};

}  // namespace

void RegisterServeTimeoutSystems(SystemRegistry& registry) {
  AddSystems<ServeTimeoutCreateSystem, ServeTimeoutCancelSystem, ServeTimeoutSystem>(registry);
}

}  // namespace match
