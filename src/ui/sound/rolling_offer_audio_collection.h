#pragma once

#include "ui/sound/sound_player.h"

namespace ui {

// Each name becomes a method that plays its event: PlayPopupOpen plays "PlayRollingOfferPopupOpen".
#define ROLLING_OFFER_SOUNDS(PLAY) \
  PLAY(PopupOpen)                  \
  PLAY(MilestoneIntro)             \
  PLAY(MilestoneBuy)               \
  PLAY(MilestoneFail)              \
  PLAY(MilestoneUnlock)

class RollingOfferAudioCollection : private SoundPlayer {
 public:
  RollingOfferAudioCollection() : SoundPlayer("rolling_offer") {}

#define PLAY(Name) \
  void Play##Name() const { PostEvent("PlayRollingOffer" #Name); }
  ROLLING_OFFER_SOUNDS(PLAY)
#undef PLAY
};

}  // namespace ui
