#pragma once

#include "match/model/arena_size.h"
#include "ui/sound/sound_player.h"

namespace assets {
struct SoundBank;
}

namespace presentation {

// The arena and its crowd. Its loops run through the whole match; how much is heard of them follows from the
// parameters, which hold for the whole match whichever object asks.
class ArenaAmbienceAudioCollection : private ui::SoundPlayer {
 public:
  // `crowd` is what its arena's crowd has of its own; null: nothing, or it hasn't come in time.
  explicit ArenaAmbienceAudioCollection(match::ArenaSize size,
                                        std::shared_ptr<const assets::SoundBank> crowd = nullptr);

  // They end with their object.
  void PlayArenaAmbience(core::SceneObject& source) const { PostEvent("PlayArenaAmbience", &source); }
  void PlayCrowdLoops(core::SceneObject& source) const;

  void SetMatchProgressionRTCP(float value) const { SetParameter("MatchProgression", value); }
  void SetMatchStageRTCP(float value) const { SetParameter("MatchStage", value); }  // 1: match point
  void SetCrowdIntensityRTCP(float value) const { SetParameter("CrowdRallyIntensity", value); }
  void SetCrowdOneShotIntensityRTCP(float value) const { SetParameter("CrowdOneShotIntensity", value); }
  void SetSlowMotionRTCP(float value) const { SetParameter("SlowMotion", value); }
  void ResetAllRTCP() const;

  // What the audience has to say about something, given all that it knows.
  void PlayDialogue(core::SceneObject* audience, std::span<const uint32_t> path) const;

 private:
  struct Crowd : ui::SoundPlayer {
    Crowd(match::ArenaSize size, const assets::SoundBank& bank);
    void Play(core::SceneObject& source) const { PostEvent("PlayArenaCrowd", &source); }
  };
  std::optional<Crowd> _crowd;
};

}  // namespace presentation
