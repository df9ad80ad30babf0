/*
 * Starts the loops of an arena and its crowd, and plays the audience's reactions. Construction
 * sets the arena's size and zeroes the match parameters, so that loops started later begin from a
 * known state. A crowd with its own bank gets a second player, used beside the shared one.
 */
#include "presentation/audio/arena_ambience_audio_collection.h"

#include "assets/factories/tour_assets.h"
#include "engine/audio/sound_engine.h"
#include "engine/core/guard.h"

namespace presentation {

ArenaAmbienceAudioCollection::Crowd::Crowd(match::ArenaSize size, const assets::SoundBank& bank)
    : SoundPlayer("crowd" + std::string(core::Name(size)), json::Write(bank.Bank)) {}

ArenaAmbienceAudioCollection::ArenaAmbienceAudioCollection(match::ArenaSize size,
                                                           std::shared_ptr<const assets::SoundBank> crowd)
    : SoundPlayer("match") {
  // If the crowd's player fails to build, _crowd stays empty and PlayCrowdLoops posts just the
  // shared event.
  if (crowd) core::Guarded("the sounds of a crowd", [&] { _crowd.emplace(size, *crowd); });
  SetParameter("ArenaSize", float(size));
  ResetAllRTCP();
}

void ArenaAmbienceAudioCollection::PlayCrowdLoops(core::SceneObject& source) const {
  PostEvent("PlayCrowdLoops", &source);
  if (_crowd) _crowd->Play(source);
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
  // Voices and hands are resolved separately against the same path. An id of 0 means no sound, so
  // one may play without the other.
  for (const char* part : {"AudienceVoices", "AudienceHands"})
    if (const uint32_t sound = engine.Resolve(audio::IdOf(part), path)) engine.PlaySound(sound, audience);
}

}  // namespace presentation
