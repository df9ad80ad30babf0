#include "presentation/presentation_systems.h"

namespace presentation {

void RegisterPresentationSystems(match::SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterAimSystems, RegisterAnimationSystems, RegisterAudioSystems,
                   RegisterBallSystems, RegisterCameraSystems, RegisterCharacterSystems,
                   RegisterEffectSystems, RegisterHudSystems, RegisterInputSystems,
                   RegisterSignatureMoveSystems);
}

}  // namespace presentation
