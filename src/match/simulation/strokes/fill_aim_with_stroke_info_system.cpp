#include "match/simulation/strokes/fill_aim_with_stroke_info_system.h"

#include "match/model/components/aim_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

FillAimWithStrokeInfoSystem::FillAimWithStrokeInfoSystem(GameContext& gameContext)
    : _aiming(gameContext.GetGroup(
          GameMatcher::AllOf(GameMatcher::Player, GameMatcher::StrokeInfo, GameMatcher::Aim))) {}

void FillAimWithStrokeInfoSystem::Execute() {
  for (GameEntity& player : _aiming) player.ReplaceAim({player.strokeInfo()});
}

}  // namespace match
