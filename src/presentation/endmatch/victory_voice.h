#pragma once

#include "ui/sound/metagame_audio_collection.h"

namespace presentation::EndMatchVictoryAudioHelper {

inline constexpr float DefaultVictoryVODelay = 0.65f;  // seconds

// Characters without an own voice have the usual one.
ui::CharacterEventSFX GetCharacterVictorySfx(std::string_view character);
void DelayAndPlayVictoryVo(float delay, ui::CharacterEventSFX character,
                           std::shared_ptr<const ui::MetagameAudioCollection> audioPlayer);

}  // namespace presentation::EndMatchVictoryAudioHelper
