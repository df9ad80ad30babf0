#include "modes/pop_a_barrel/pop_a_barrel_presentation.h"

#include "engine/core/scene_object.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/game_entity.h"
#include "modes/pop_a_barrel/barrel_views.h"
#include "presentation/audio/gameplay_audio_objects.h"
#include "presentation/ball/ball_visual.h"

namespace modes {

void PopABarrelPresentation::SetupAudienceAudio(match::MatchBuildContext&) {
  _sounds->ambianceAudioPlayer.PlayCrowdLoops(Pool(core::SceneObject::Create("CrowdAmbiance")));
}

void PopABarrelPresentation::CreateBallVisual(match::MatchBuildContext& context, match::GameEntity& ball) {
  BallMachinePresentation::CreateBallVisual(context, ball);
  ball.ballVisual().Visual->SetBombInstance(&CreatePopABarrelBomb());
}

}  // namespace modes
