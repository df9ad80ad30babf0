/*
 * Turns a button's type into one sound of a shared collection, followed by a click of vibration.
 * Init stores that collection for the whole program, and both play methods check it first.
 */
#include "ui/sound/button_sound_player.h"

#include "foundation/client/haptic_service.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

void ButtonSoundPlayer::Init(std::shared_ptr<const MetagameAudioCollection> sounds) {
  _sounds = std::move(sounds);
}

void ButtonSoundPlayer::PlaySound(ButtonSoundType type) {
  // Without sounds there is no vibration either.
  if (!_sounds || type == ButtonSoundType::None) return;
  switch (type) {
    // Returns instead of breaking, so a blocked button makes its sound but doesn't vibrate.
    case ButtonSoundType::Blocked: return _sounds->PlayButtonBlocked();
    case ButtonSoundType::Default: _sounds->PlayButtonDefault(); break;
    case ButtonSoundType::Back: _sounds->PlayButtonBack(); break;
    case ButtonSoundType::Cancel: _sounds->PlayButtonCancel(); break;
    case ButtonSoundType::Confirm: _sounds->PlayButtonConfirm(); break;
    case ButtonSoundType::Play: _sounds->PlayButtonPlay(); break;
    case ButtonSoundType::Select: _sounds->PlayButtonSelect(); break;
    case ButtonSoundType::ShopConfirm: _sounds->PlayButtonShopConfirm(); break;
    case ButtonSoundType::ShopSelect: _sounds->PlayButtonShopSelect(); break;
    case ButtonSoundType::Equip: _sounds->PlayButtonEquip(); break;
    case ButtonSoundType::EquipString: _sounds->PlayButtonEquipString(); break;
    // Already handled above; listed so that the switch names every type.
    case ButtonSoundType::None: break;
  }
  foundation::HapticService::PlayUiClick();
}

// Sound only, without vibration.
void ButtonSoundPlayer::PlayErrorMessage() {
  if (_sounds) _sounds->PlayErrorMessage();
}

}  // namespace ui
