#include "match/simulation/strokes/fill_aim_with_stroke_info_system.h"

#include "match/model/components/stroke_info_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

FillAimWithStrokeInfoSystem::FillAimWithStrokeInfoSystem(GameContext& gameContext)
    : _aiming(gameContext.GetGroup(
          GameMatcher::AllOf(GameMatcher::Player, GameMatcher::StrokeInfo, GameMatcher::Aim))) {}

void FillAimWithStrokeInfoSystem::Execute() {
  for (GameEntity& player : _aiming) {
    const StrokeInfoComponent& stroke = player.strokeInfo();
    player.ReplaceAim(stroke.AimDirection, stroke.SwipeLength, stroke.SwipeSpeed, stroke.NormalizedSpeed,
                      stroke.StrokeVelocity, stroke.TimeToLand, stroke.TimeToLandWithoutPowerDump,
                      stroke.MinTimeToLand, stroke.TargetPosition, stroke.RandomPosition);
  }
}

}  // namespace match
