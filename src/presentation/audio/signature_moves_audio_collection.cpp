/*
 * Joins a signature move's type and a moment into the name of a sound event and posts it for the
 * player.
 */
#include "presentation/audio/signature_moves_audio_collection.h"

#include "engine/core/log.h"

namespace presentation {

void SignatureMovesAudioCollection::Play(std::string_view moment, Source player,
                                         match::SmSfxType type) const {
  const std::string_view name = core::Name(type);
  // Without a type's name the result would be a bare "PlaySkillHit", so nothing is posted.
  if (type == match::SmSfxType::None || name.empty())
    logging::Error("No defined Signature move type attributed");
  else
    PostEvent("PlaySkill" + std::string(name) + std::string(moment), player);
}

}  // namespace presentation
