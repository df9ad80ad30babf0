#include "match/ecs/group.h"
#include "match/ecs/remove_present.h"
#include "match/ecs/system.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/server_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using S = GameStateMatcher;

// After the intermission that follows a fault or a let, orders another serve.
class EndServeSystem : public ecs::IExecuteSystem {
 public:
  // A player may forfeit between a fault and the second serve: no serve follows then.
  explicit EndServeSystem(Contexts& contexts)
      : _retry(contexts.gameState.GetGroup(
            S::AllOf(S::Intermission, S::Expired).AndAnyOf(S::Fault, S::Let).NoneOf(S::EndGame))),
        _servers(contexts.game.GetGroup(GameMatcher::Server)) {}

  void Execute() override {
    for (GameStateEntity& state : _retry) {
      const GameEntity& server = _servers.Single();
      const bool counts = state.isFault() && !server.isRetryServeIndefinetely();
      state.AddRetryServe(server.server().TimesTried + (counts ? 1 : 0), state.isLet());
      ecs::RemoveIfPresent(state, {S::Let, S::Fault, S::Intermission});
    }
  }

 private:
  const ecs::Group<GameStateEntity> _retry;
  const ecs::Group<GameEntity> _servers;
};

// After the intermission that follows a point, orders the next rally or ends the game.
class EndRallySystem : public ecs::IExecuteSystem {
 public:
  explicit EndRallySystem(Contexts& contexts)
      : _rallyEnd(contexts.gameState.GetGroup(
            S::AllOf(S::Score, S::Rules, S::Point, S::Intermission, S::Expired).NoneOf(S::EndGame))),
        _scores(contexts.gameState.GetGroup(S::Score)) {}

  void Execute() override {
    for (GameStateEntity& state : _rallyEnd) {
      ecs::RemoveIfPresent(state, {S::Point, S::Intermission});

      const ScoreComponent& score = state.score();
      Rules& rules = *state.rules().Rules;
      if (score.IsGame(rules.PointsToWinGame())) {
        state.AddEndGame(score.ScoreTeamA > score.ScoreTeamB ? Team::A : Team::B, {});
      } else {
        state.AddStartRally(rules.GetServer(score.ScoreTeamA, score.ScoreTeamB));
      }

      for (GameStateEntity& scored : _scores) {
        ScoreComponent& course = scored.score();
        course.RallyLengths.push_back(course.CurrentRallyLength);
        // Pads these lists, because a rally without a stroke adds no values.
        course.LastStrokeRadialError.resize(course.RallyLengths.size());
        course.LastStrokeBallScore.resize(course.RallyLengths.size());
      }
    }
  }

 private:
  const ecs::Group<GameStateEntity> _rallyEnd;
  const ecs::Group<GameStateEntity> _scores;
};

// Numbers serves and rallies from 0: the first ones start only after this system has run.
class RallyCounterSystem : public ecs::IExecuteSystem {
 public:
  explicit RallyCounterSystem(Contexts& contexts)
      : _rallies(contexts.gameState.GetGroup(S::StartRally)),
        _serves(contexts.gameState.GetGroup(S::AnyOf(S::StartRally, S::RetryServe))),
        _counters(contexts.gameState.GetGroup(S::RallyCounter)) {}

  void Execute() override {
    for (GameStateEntity& counter : _counters) {
      counter.rallyCounter().Rally += static_cast<int32_t>(_serves.Count());
      counter.rallyCounter().OfficialRally += static_cast<int32_t>(_rallies.Count());
    }
  }

 private:
  const ecs::Group<GameStateEntity> _rallies;
  const ecs::Group<GameStateEntity> _serves;
  const ecs::Group<GameStateEntity> _counters;
};

}  // namespace

void RegisterEndPointSystems(SystemRegistry& registry) {
  AddSystems<EndServeSystem, EndRallySystem, RallyCounterSystem>(registry);
}

}  // namespace match
