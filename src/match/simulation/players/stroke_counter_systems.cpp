#include "match/simulation/players/stroke_counter_systems.h"

#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/rally_stroke_counter_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"

namespace match {

static ecs::Group<GameEntity> CountedPlayers(GameContext& game) {
  return game.GetGroup(GameMatcher::AllOf(GameMatcher::RallyPlayerStrokeCounter, GameMatcher::Player));
}
static ecs::Group<GameEntity> OwnedBalls(GameContext& game) {
  return game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::Owner));
}

StrokeCounterSystem::StrokeCounterSystem(Contexts& contexts)
    : _players(CountedPlayers(contexts.game)),
      _balls(OwnedBalls(contexts.game)),
      _rallies(contexts.game.GetGroup(GameMatcher::RallyStrokeCounter)) {}

void StrokeCounterSystem::Execute() {
  for (GameEntity& player : _players) {
    const bool owns = OwnsStrokedBall(player.player().Id);
    if (owns && !player.isRallyPlayerStrokeCounted()) {
      ++player.rallyPlayerStrokeCounter().count;
      CountRallyStroke();
    }
    player.isRallyPlayerStrokeCounted(owns);
  }
}

bool StrokeCounterSystem::OwnsStrokedBall(int32_t playerId) const {
  for (GameEntity& ball : _balls) {
    const bool inHisHands = ball.hasServing() && !ball.isService();
    if (ball.owner().Id == playerId && !inHisHands) return true;
  }
  return false;
}

void StrokeCounterSystem::CountRallyStroke() const {
  for (GameEntity& rally : _rallies) ++rally.rallyStrokeCounter().Count;
}

StrokeCounterResetSystem::StrokeCounterResetSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameState,
                     {GameStateMatcher::Serve.Added(), GameStateMatcher::RetryServe.Added()}),
      _players(CountedPlayers(contexts.game)),
      _balls(OwnedBalls(contexts.game)),
      _rallies(contexts.game.GetGroup(GameMatcher::RallyStrokeCounter)) {}

bool StrokeCounterResetSystem::Filter(GameStateEntity& state) {
  return state.hasServe() || state.hasRetryServe();
}

void StrokeCounterResetSystem::ExecuteOn(const std::vector<GameStateEntity*>&) {
  for (GameEntity& rally : _rallies) rally.rallyStrokeCounter().Count = 0;
  for (GameEntity& player : _players) {
    player.rallyPlayerStrokeCounter().count = 0;
    player.isRallyPlayerStrokeCounted(OwnsBall(player.player().Id));
  }
}

bool StrokeCounterResetSystem::OwnsBall(int32_t playerId) const {
  for (GameEntity& ball : _balls) {
    if (ball.owner().Id == playerId) return true;
  }
  return false;
}

PreviousRallyStrokeCounterSystem::PreviousRallyStrokeCounterSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameState, {GameStateMatcher::Intermission.Added()}),
      _rallies(contexts.game.GetGroup(GameMatcher::RallyStrokeCounter)) {}

bool PreviousRallyStrokeCounterSystem::Filter(GameStateEntity& state) { return state.isIntermission(); }

void PreviousRallyStrokeCounterSystem::ExecuteOn(const std::vector<GameStateEntity*>&) {
  for (GameEntity& rally : _rallies)
    rally.ReplacePreviousRallyStrokeCounter(rally.rallyStrokeCounter().Count);
}

}  // namespace match
