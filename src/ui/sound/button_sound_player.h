#pragma once

#include "engine/core/enumeration.h"

namespace ui {

class MetagameAudioCollection;

ENUM(ButtonSoundType, int32_t, None = -1, Default, Back, Cancel, Confirm, Blocked, Play, Select, ShopConfirm,
     ShopSelect, Equip, EquipString)

// What a button sounds and feels like. Silent until a program has called Init.
class ButtonSoundPlayer {
 public:
  static void Init(std::shared_ptr<const MetagameAudioCollection> sounds);
  static void PlaySound(ButtonSoundType type);

 private:
  static inline std::shared_ptr<const MetagameAudioCollection> _sounds;
};

}  // namespace ui
