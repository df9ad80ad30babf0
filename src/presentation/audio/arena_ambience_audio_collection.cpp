#include "presentation/audio/arena_ambience_audio_collection.h"

#include "engine/audio/sound_engine.h"

namespace presentation {

ArenaAmbienceAudioCollection::ArenaAmbienceAudioCollection(match::ArenaSize size) : SoundPlayer("match") {
  SetParameter("ArenaSize", float(size));
  ResetAllRTCP();
}

void ArenaAmbienceAudioCollection::ResetAllRTCP() const {
  SetMatchProgressionRTCP(0);
  SetMatchStageRTCP(0);
  SetCrowdIntensityRTCP(0);
  SetCrowdOneShotIntensityRTCP(0);
  SetSlowMotionRTCP(0);
}

void ArenaAmbienceAudioCollection::PlayDialogue(core::SceneObject* audience,
                                                std::span<const uint32_t> path) const {
  audio::SoundEngine& engine = audio::SoundEngine::Get();
  for (const char* part : {"AudienceVoices", "AudienceHands"})
    if (const uint32_t sound = engine.Resolve(audio::IdOf(part), path)) engine.PlaySound(sound, audience);
}

}  // namespace presentation
