#include "presentation/audio/audio_systems.h"

namespace presentation {

void RegisterAudioSystems(match::SystemRegistry&) {}

}  // namespace presentation
