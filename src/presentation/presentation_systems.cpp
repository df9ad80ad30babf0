#include "presentation/presentation_systems.h"

#include "presentation/aim/aim_systems.h"
#include "presentation/animation/animation_systems.h"
#include "presentation/audio/audio_systems.h"
#include "presentation/ball/ball_systems.h"
#include "presentation/camera/camera_systems.h"
#include "presentation/characters/character_systems.h"
#include "presentation/effects/effect_systems.h"
#include "presentation/hud/hud_systems.h"
#include "presentation/input/input_systems.h"
#include "presentation/signature_moves/signature_move_systems.h"

namespace presentation {

void RegisterPresentationSystems(match::SystemRegistry& registry) {
  RegisterBallSystems(registry);
  RegisterCameraSystems(registry);
  RegisterAimSystems(registry);
  RegisterHudSystems(registry);
  RegisterCharacterSystems(registry);
  RegisterAnimationSystems(registry);
  RegisterInputSystems(registry);
  RegisterAudioSystems(registry);
  RegisterEffectSystems(registry);
  RegisterSignatureMoveSystems(registry);
}

}  // namespace presentation
