#pragma once

#include "engine/core/enumeration.h"

namespace ui {

class MetagameAudioCollection;

ENUM(ButtonSoundType, int32_t, None = -1, Default, Back, Cancel, Confirm, Blocked, Play, Select, ShopConfirm,
     ShopSelect, Equip, EquipString)

// What buttons sound and feel like, and the popups that report errors. Silent until a program has called
// Init.
class ButtonSoundPlayer {
 public:
  static void Init(std::shared_ptr<const MetagameAudioCollection> sounds);
  static void PlaySound(ButtonSoundType type);
  static void PlayErrorMessage();

 private:
  static inline std::shared_ptr<const MetagameAudioCollection> _sounds;
};

}  // namespace ui
