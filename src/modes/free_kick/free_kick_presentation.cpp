#include "modes/free_kick/free_kick_presentation.h"

#include "match/model/components/ball_visual_component.h"
#include "match/model/components/player_component.h"
#include "match/model/game_entity.h"
#include "modes/free_kick/free_kick_gameplay_assets_factory.h"
#include "presentation/ball/ball_visual.h"

namespace modes {

void FreeKickPresentation::CreateBallVisual(match::MatchBuildContext& context, match::GameEntity& ball) {
  BallMachinePresentation::CreateBallVisual(context, ball);
  FreeKickGameplayAssetsFactory::DressAsFootball(*ball.ballVisual().Visual);
}

void FreeKickPresentation::CreateStrokeTypeIndicators(match::MatchBuildContext& context,
                                                      match::GameEntity& player, match::GameEntity&) {
  constexpr core::Vector3 overPlayer{-50, 350, 0};
  CreateStrokeTypeIndicator(context, player.player().Id, overPlayer);
}

}  // namespace modes
