#include "modes/free_kick/free_kick_presentation.h"

#include "engine/core/scene_object.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/game_entity.h"
#include "modes/free_kick/free_kick_gameplay_assets_factory.h"
#include "presentation/ball/ball_visual.h"

namespace modes {

void FreeKickPresentation::CreateBallVisual(match::MatchBuildContext& context, match::GameEntity& ball) {
  BallOutcomePresentation::CreateBallVisual(context, ball);
  FreeKickGameplayAssetsFactory::DressAsFootball(*ball.ballVisual().Visual);
}

}  // namespace modes
