#include "presentation/endmatch/victory_voice.h"

#include "engine/core/routine.h"

namespace presentation::EndMatchVictoryAudioHelper {

ui::CharacterEventSFX GetCharacterVictorySfx(std::string_view character) {
  return core::Parse<ui::CharacterEventSFX>(character).value_or(ui::CharacterEventSFX::Default);
}

void DelayAndPlayVictoryVo(float delay, ui::CharacterEventSFX character,
                           std::shared_ptr<const ui::MetagameAudioCollection> audioPlayer) {
  core::Start(core::CallAfter(delay, [=] { audioPlayer->PlayVictoryCharacterSFX(character); }));
}

}  // namespace presentation::EndMatchVictoryAudioHelper
