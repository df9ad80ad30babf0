/*
 * Puts Scored on the players of the team that won the point and takes it off the others, by
 * comparing each player's team with ScoringTeam. Stroke counts of the rally decide whether the
 * mark says ace. Outside an intermission nothing is touched, so the marks stay as they are until
 * the next point reaches its own.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/point_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/scored_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Marks the players who won the last point, and whether it was an ace. The mark comes with the intermission:
// that is when clients learn of the point.
class PlayerScoreValidationSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerScoreValidationSystem(Contexts& contexts)
      : _points(contexts.gameState.GetGroup(GameStateMatcher::AllOf(
            GameStateMatcher::GameState, GameStateMatcher::Point, GameStateMatcher::Intermission))),
        _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Team))) {}

  void Execute() override {
    for (GameStateEntity& state : _points) {
      const Team scoringTeam = state.point().ScoringTeam;
      for (GameEntity& player : _players) {
        if (player.team().Team == scoringTeam) {
          const bool isAce = CheckAce(player);
          // The system runs in each step of the intermission, so the mark is replaced just when it
          // is new or its ace value differs.
          if (!player.hasScored() || player.scored().Ace != isAce) player.ReplaceScored(isAce);
        } else if (player.hasScored()) {
          player.RemoveScored();
        }
      }
    }
  }

 private:
  // An ace needs a stroke by the winner and none by the other: counts of 1 and 0 are an ace, 1 and
  // 1 or 0 and 0 are not. Both players must have the stroke counter.
  bool CheckAce(const GameEntity& player) const {
    const GameEntity& other = GetOtherPlayer(player);
    return player.rallyPlayerStrokeCounter().count != 0 && other.rallyPlayerStrokeCounter().count == 0;
  }

  // Compares addresses, not ids or teams, and returns the first player who isn't the given one. It
  // throws when a scoring player is alone in the group.
  const GameEntity& GetOtherPlayer(const GameEntity& player) const {
    for (const GameEntity& other : _players)
      if (&other != &player) return other;
    throw core::OutOfRange("Attempting to get a second player when there's none!");
  }

  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterPlayerScoreValidationSystem(SystemRegistry& registry) {
  AddSystem<PlayerScoreValidationSystem>(registry);
}

}  // namespace match
