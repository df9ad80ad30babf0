/*
 * Reuses the ball that the base class builds for ball machine matches and changes only its look
 * and its collider size to those of a football.
 */
#include "modes/free_kick/free_kick_presentation.h"

#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "match/model/components/ball_physics_component.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/game_entity.h"
#include "modes/free_kick/free_kick_gameplay_assets_factory.h"
#include "modes/free_kick/free_kick_props.h"
#include "presentation/ball/ball_physics.h"
#include "presentation/ball/ball_visual.h"

namespace modes {

void FreeKickPresentation::CreateBallVisual(match::MatchBuildContext& context, match::GameEntity& ball) {
  BallOutcomePresentation::CreateBallVisual(context, ball);
  // The base call comes first because it creates the visual that is dressed here.
  FreeKickGameplayAssetsFactory::DressAsFootball(*ball.ballVisual().Visual);
}

void FreeKickPresentation::CreateBallPhysics(match::MatchBuildContext& context, match::GameEntity& ball) {
  BallOutcomePresentation::CreateBallPhysics(context, ball);
  // The collider takes the radius that FreeKickBallSpin uses to turn distance into rotation, so
  // the ball's physical size and its visible roll agree.
  ball.ballPhysics().Value->GetObject().Get<physics::SphereCollider>()->radius = FreeKickBallSpin::Radius;
}

}  // namespace modes
