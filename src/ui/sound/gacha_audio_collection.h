#pragma once

#include "ui/sound/sound_player.h"

namespace ui {

// Each name becomes a method that plays its event, such as PlayOpenDoor.
#define GACHA_SOUNDS(PLAY) \
  PLAY(ProgressRise)       \
  PLAY(CardSwitch)         \
  PLAY(CommonReward)       \
  PLAY(StartTraining)      \
  PLAY(Play)               \
  PLAY(OpenDoor)           \
  PLAY(CloseDoor)          \
  PLAY(Promotion)          \
  PLAY(AcademyMusic)

// Sounds of the academy, where players draw cards. Tiers go from 1 to 3.
class GachaAudioCollection : private SoundPlayer {
 public:
  GachaAudioCollection() : SoundPlayer("gacha") {}

#define PLAY(Name) \
  void Play##Name() const { PostEvent("PlayGacha" #Name); }
  GACHA_SOUNDS(PLAY)
#undef PLAY
  void StopAcademyMusic() const { StopEvent("PlayGachaAcademyMusic"); }

  void PlayTierPromotionTransformation(int32_t tier) const {
    PlayTier("promotion tier", "PlayGachaPromotionTier", tier);
  }
  void PlayTierSpinEnd(int32_t tier) const { PlayTier("tier lock", "PlayGachaLockTier", tier); }
  // The ticking comes from `row`, and ends with it at the latest.
  void PlaySpinStart(int32_t tier, core::SceneObject& row) const {
    PlayTier("spin start", "PlayGachaSpinStartTier", tier, &row);
  }
  void PlaySpinStop(int32_t tier, core::SceneObject& row) const {
    PlayTier("spin stop", "PlayGachaSpinStopTier", tier, &row);
  }

 private:
  void PlayTier(std::string_view what, std::string event, int32_t tier,
                core::SceneObject* source = nullptr) const;
};

}  // namespace ui
