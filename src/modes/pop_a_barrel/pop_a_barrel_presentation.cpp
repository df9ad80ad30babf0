/*
 * Dresses the shared ball machine presentation for a mode with bombs: it replaces the audience
 * sound with crowd loops, gives the ball visual a bomb to show, and adds an energy drink button to
 * the gameplay view.
 */
#include "modes/pop_a_barrel/pop_a_barrel_presentation.h"

#include "engine/core/scene_object.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/game_entity.h"
#include "modes/pop_a_barrel/barrel_views.h"
#include "presentation/assembly/match_controls.h"
#include "presentation/audio/gameplay_audio_objects.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/hud/gameplay_basic_view_controller.h"

namespace modes {

void PopABarrelPresentation::SetupAudienceAudio(match::MatchBuildContext&) {
  // The base version is not called, so these loops stand in for whatever it sets up.
  _sounds->ambianceAudioPlayer.PlayCrowdLoops(Pool(core::SceneObject::Create("CrowdAmbiance")));
}

void PopABarrelPresentation::CreateBallVisual(match::MatchBuildContext& context, match::GameEntity& ball) {
  BallMachinePresentation::CreateBallVisual(context, ball);
  // The base call has to come first, because Visual is dereferenced here.
  ball.ballVisual().Visual->SetBombInstance(&CreatePopABarrelBomb());
}

void PopABarrelPresentation::CreateGameplayViewController(match::MatchBuildContext& context,
                                                          match::GameEntity& player,
                                                          match::GameEntity& machine) {
  BallMachinePresentation::CreateGameplayViewController(context, player, machine);
  presentation::CreateEnergyDrinkButton(View().GetTransform(), *_camera, context, player);
}

}  // namespace modes
