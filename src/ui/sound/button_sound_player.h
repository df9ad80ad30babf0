#pragma once

#include "engine/core/enumeration.h"

namespace ui {

class MetagameAudioCollection;

ENUM(ButtonSoundType, int32_t, None = -1, Default, Back, Cancel, Confirm, Blocked, Play, Select, ShopConfirm,
     ShopSelect, Equip, EquipString)

// Plays the sounds and vibrations of buttons, and the sound of popups that report errors. No-op until Init is
// called.
class ButtonSoundPlayer {
 public:
  static void Init(std::shared_ptr<const MetagameAudioCollection> sounds);
  static void PlaySound(ButtonSoundType type);
  static void PlayErrorMessage();

 private:
  static inline std::shared_ptr<const MetagameAudioCollection> _sounds;
};

}  // namespace ui
