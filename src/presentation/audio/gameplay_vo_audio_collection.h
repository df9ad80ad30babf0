#pragma once

#include "match/simulation/config/umpire.h"
#include "ui/sound/sound_player.h"

namespace presentation {

ENUM(PlayerEffortLevel, int32_t, Light, Medium, Strong)
ENUM(PlayerVOType, int32_t, CongratulateSelf, Effort, Fatigue, Serve, UpsetWithSelf)
ENUM(UmpireScoreOneShot, int32_t, Advantage, Deuce, MatchPoint)

// The voices of players and umpire. The umpire calls the score in two notes, the home player's first. More
// points sound higher.
class GameplayVOAudioCollection : private ui::SoundPlayer {
 public:
  using Source = core::SceneObject*;
  GameplayVOAudioCollection() : SoundPlayer("match") {}

  void PlayPlayerVO(Source player, std::optional<PlayerEffortLevel> effort, PlayerVOType type) const;
  void SetUmpireGender(Source umpire, configuration::GenderState gender) const;
  void PlayUmpireScoreSequence(Source umpire, int32_t home, int32_t visitor) const;
  void PlayUmpireScoreOneShot(Source umpire, UmpireScoreOneShot call) const;
};

}  // namespace presentation
