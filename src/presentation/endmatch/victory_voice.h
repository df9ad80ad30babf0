#pragma once

#include "ui/sound/metagame_audio_collection.h"

namespace presentation::EndMatchVictoryAudioHelper {

inline constexpr float DefaultVictoryVODelay = 0.65f;  // seconds

// Returns the default sound for characters without a voice of their own.
ui::CharacterEventSFX GetCharacterVictorySfx(std::string_view character);
void DelayAndPlayVictoryVo(float delay, ui::CharacterEventSFX character,
                           std::shared_ptr<const ui::MetagameAudioCollection> audioPlayer);

}  // namespace presentation::EndMatchVictoryAudioHelper
