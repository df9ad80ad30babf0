/*
 * Keeps the step counts in the DeuceCounter entities, which the client uses for its music. One
 * system adds to them while a state holds a point at one particular level score, and the other
 * sets them back to zero when a rally starts. The two share nothing but those counters, and each
 * returns or skips early when its condition on the game state isn't met.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/deuce_counter_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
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

// For the client's music: counts the steps in which a point is shown while both teams need two more points.
class DeuceCounterSystem : public ecs::IExecuteSystem {
 public:
  explicit DeuceCounterSystem(Contexts& contexts)
      : _points(contexts.gameState.GetGroup(S::AllOf(S::Point, S::Score, S::Rules))),
        _counters(contexts.game.GetGroup(GameMatcher::DeuceCounter)) {}

  void Execute() override {
    for (GameStateEntity& state : _points) {
      const ScoreComponent& score = state.score();
      if (score.ScoreTeamA != score.ScoreTeamB) continue;
      // Exactly one score passes: with 11 points to win, 9:9 counts, while 8:8 and 10:10 don't.
      if (score.ScoreTeamA != state.rules().Rules->PointsToWinGame() - 2) continue;
      for (GameEntity& counter : _counters) ++counter.deuceCounter().Count;
    }
  }

 private:
  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameEntity> _counters;
};

// Clears the counters for the next rally. StartRally alone triggers it, so a RetryServe after a
// fault or a let leaves the count as it is.
class DeuceCounterResetSystem : public ecs::IExecuteSystem {
 public:
  explicit DeuceCounterResetSystem(Contexts& contexts)
      : _startRally(contexts.gameState.GetGroup(S::StartRally)),
        _counters(contexts.game.GetGroup(GameMatcher::DeuceCounter)) {}

  void Execute() override {
    if (_startRally.IsEmpty()) return;
    for (GameEntity& counter : _counters) counter.deuceCounter().Count = 0;
  }

 private:
  const ecs::Group<GameStateEntity> _startRally;
  const ecs::Group<GameEntity> _counters;
};

}  // namespace

void RegisterDeuceCounterSystems(SystemRegistry& registry) {
  AddSystems<DeuceCounterSystem, DeuceCounterResetSystem>(registry);
}

}  // namespace match
