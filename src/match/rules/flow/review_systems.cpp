/*
 * Steers a decided game state through its pauses by means of marks and a timer on the state
 * itself. OfficialReviewSystem starts the first timer and records which kind of review it is; once
 * Expired appears, IntermissionSystem swaps those marks for Intermission and starts the second
 * timer. The exclusions in both groups keep a state from entering the same pause twice.
 */
#include "match/ecs/group.h"
#include "match/ecs/remove_present.h"
#include "match/ecs/system.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"

// After a decision play pauses twice: for the review, longer when the ball landed close to a line, and for
// the intermission.
namespace match {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

class OfficialReviewSystem : public ecs::IExecuteSystem {
 public:
  OfficialReviewSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _config(std::move(config)),
        _decided(contexts.gameState.GetGroup(
            S::AnyOf(S::Fault, S::Let, S::Point)
                .NoneOf(S::Intermission, S::OfficialReview, S::Cleared, S::NoReview))),
        _closeBalls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::CloseToLine, G::Owner))) {}

  void Execute() override {
    for (GameStateEntity& state : _decided) {
      // One ball with all four components is enough. A ball close to a line but without an Owner
      // does not count.
      const bool isClose = !_closeBalls.IsEmpty();
      const IntermissionParameters& pauses = _config->IntermissionParameters;
      state.AddFixedTimer(isClose ? pauses.OfficialReviewTicks : pauses.NoReviewTicks);
      state.isOfficialReview(isClose);
      // A close ball leaves OfficialReview alone on the state; otherwise Cleared and NoReview are
      // set together.
      state.isCleared(!isClose);
      state.isNoReview(!isClose);
    }
  }

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameStateEntity> _decided;
  const ecs::Group<GameEntity> _closeBalls;
};

class IntermissionSystem : public ecs::IExecuteSystem {
 public:
  IntermissionSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _config(std::move(config)),
        _reviewed(contexts.gameState.GetGroup(S::AllOf(S::Expired, S::Rules, S::Score)
                                                  .AndAnyOf(S::OfficialReview, S::NoReview)
                                                  .NoneOf(S::Intermission))) {}

  void Execute() override {
    for (GameStateEntity& state : _reviewed) {
      // Expired belongs to the review's timer and must go, or the intermission would look finished
      // at once. ScoreUpdateSystem selects on Expired and the review marks too, so it has to run
      // before this or the point is never counted.
      ecs::RemoveIfPresent(state, {S::Expired, S::OfficialReview, S::NoReview, S::Cleared});
      state.isIntermission(true);
      // Reads the score with the latest point already in it. A won game needs no pause, so its
      // timer is a single tick.
      const bool isWon = state.score().IsGame(state.rules().Rules->PointsToWinGame());
      state.AddFixedTimer(isWon ? 1 : _config->IntermissionParameters.IntermissionTicks);
    }
  }

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameStateEntity> _reviewed;
};

}  // namespace

void RegisterReviewSystems(SystemRegistry& registry) {
  AddSystems<OfficialReviewSystem, IntermissionSystem>(registry);
}

}  // namespace match
