/*
 * Polls the match state and turns it into events on the arena visuals. A run first reports a
 * rally's start, then goes through the entities that hold score and rules, telling points through
 * TellPoints and the result through TellEnd. Both judge home and opponent by the team of the
 * players in one shared group, so with no such player neither raises anything.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/arena_animation_visual_component.h"
#include "match/model/components/end_game_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/effects/arena_animation_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// Tells the arena how the match goes for the player at its near end.
class ArenaAnimationSystem : public ecs::IExecuteSystem {
 public:
  // CameraAnchor in the player group picks out the player whose side counts as home. If several
  // players matched, the events would be raised for each of them.
  explicit ArenaAnimationSystem(match::Contexts& contexts)
      : _visuals(contexts.game.GetGroup(G::ArenaAnimationVisual)),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Team, G::CameraAnchor, G::Name))),
        _scores(contexts.gameState.GetGroup(S::AllOf(S::Score, S::Rules))),
        _rallyStarts(contexts.gameState.GetGroup(S::AnyOf(S::StartRally, S::StartWithoutRally))),
        _points(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::Point))),
        _endGames(contexts.gameState.GetGroup(S::EndGame)) {}

  // Raises the same event again as long as a point or the match's end lasts. The arena reacts only to the
  // first.
  void Execute() override {
    for (const GameEntity& entity : _visuals) {
      ArenaAnimationVisual& arena = *entity.arenaAnimationVisual().Visual;
      if (!_rallyStarts.IsEmpty()) arena.RaiseRallyStartEvent();
      // Without an entity that has both Score and Rules, neither points nor the end are told,
      // though the rally's start still is.
      for (const GameStateEntity& score : _scores) {
        TellPoints(score, arena);
        TellEnd(arena);
      }
    }
  }

 private:
  void TellPoints(const GameStateEntity& state, ArenaAnimationVisual& arena) const {
    if (state.score().IsGame(state.rules().Rules->PointsToWinGame())) return;  // TellEnd reports the end
    for (const GameStateEntity& point : _points)
      for (const GameEntity& player : _players)
        point.point().ScoringTeam == player.team().Team ? arena.RaiseHomePointEvent()
                                                        : arena.RaiseOpponentPointEvent();
  }

  void TellEnd(ArenaAnimationVisual& arena) const {
    for (const GameStateEntity& state : _endGames)
      for (const GameEntity& player : _players) {
        const auto& end = state.endGame();
        const match::Team team = player.team().Team;
        // Forfeits outrank Winner: once somebody has forfeited, a team wins by not being in the
        // list. With Forfeiters {1}, the team numbered 1 loses and the other one wins, whatever
        // Winner holds.
        const bool isWon = end.Forfeiters.empty()
                               ? end.Winner == team
                               : std::ranges::find(end.Forfeiters, int32_t(team)) == end.Forfeiters.end();
        isWon ? arena.RaiseHomeGameEvent() : arena.RaiseOpponentGameEvent();
      }
  }

  const ecs::Group<match::GameEntity> _visuals, _players;
  const ecs::Group<match::GameStateEntity> _scores, _rallyStarts, _points, _endGames;
};

}  // namespace

void RegisterArenaAnimationSystem(match::SystemRegistry& registry) {
  match::AddSystem<ArenaAnimationSystem>(registry);
}

}  // namespace presentation
