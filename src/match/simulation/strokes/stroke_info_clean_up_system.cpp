#include "match/simulation/strokes/stroke_info_clean_up_system.h"

#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

StrokeInfoCleanUpSystem::StrokeInfoCleanUpSystem(GameContext& gameContext)
    : _strokers(gameContext.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::StrokeInfo))) {}

void StrokeInfoCleanUpSystem::Execute() {
  for (GameEntity& player : _strokers) player.RemoveStrokeInfo();
}

}  // namespace match
