#pragma once

#include "match/model/arena_size.h"
#include "ui/sound/sound_player.h"

namespace assets {
struct SoundBank;
}

namespace presentation {

// The sounds of the arena and its crowd. Loops run through the whole match, and parameters decide how much of
// them is heard. Parameters apply to the whole match, whichever object sets them.
class ArenaAmbienceAudioCollection : private ui::SoundPlayer {
 public:
  // `crowd` has the sounds that only this arena's crowd makes. Null if there are none, or if they haven't
  // loaded in time.
  explicit ArenaAmbienceAudioCollection(match::ArenaSize size,
                                        std::shared_ptr<const assets::SoundBank> crowd = nullptr);

  // These sounds end with `source`.
  void PlayArenaAmbience(core::SceneObject& source) const { PostEvent("PlayArenaAmbience", &source); }
  void PlayCrowdLoops(core::SceneObject& source) const;

  void SetMatchProgressionRTCP(float value) const { SetParameter("MatchProgression", value); }
  void SetMatchStageRTCP(float value) const { SetParameter("MatchStage", value); }  // 1: match point
  void SetCrowdIntensityRTCP(float value) const { SetParameter("CrowdRallyIntensity", value); }
  void SetCrowdOneShotIntensityRTCP(float value) const { SetParameter("CrowdOneShotIntensity", value); }
  void SetSlowMotionRTCP(float value) const { SetParameter("SlowMotion", value); }
  void ResetAllRTCP() const;

  // Plays the audience's reaction to an event. `path` lists all that the audience knows about it.
  void PlayDialogue(core::SceneObject* audience, std::span<const uint32_t> path) const;

 private:
  struct Crowd : ui::SoundPlayer {
    Crowd(match::ArenaSize size, const assets::SoundBank& bank);
    void Play(core::SceneObject& source) const { PostEvent("PlayArenaCrowd", &source); }
  };
  std::optional<Crowd> _crowd;
};

}  // namespace presentation
