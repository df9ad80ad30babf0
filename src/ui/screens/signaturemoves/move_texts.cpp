/*
 * Finds the texts of a signature move by keys made from its name, and the level at which the
 * player owns it.
 */
#include "ui/screens/signaturemoves/move_texts.h"

#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

// With the feature switched off, even an owned move has no level.
std::optional<int32_t> GetMoveLevel(const Services& services, std::string_view characterId) {
  if (!services->Configuration->RemoteConfiguration().SignatureMovesConfiguration.Enabled) return {};
  const metagame::SignatureMoveConfig* const move =
      services->Configs->SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(characterId);
  // The cache counts from 0 and is negative for a move that isn't owned; a champion without a move
  // is treated alike. A cached 0 is returned as 1.
  const int32_t level = move ? services->Caches->SignatureMoveCache->GetSignatureMoveLevel(move->Id) : -1;
  return level < 0 ? std::nullopt : std::optional(level + 1);
}

// A move named "Abc" has its title under signature_move_Abc_title.
static LocalizedString TextOf(const metagame::SignatureMoveConfig& move, const char* part) {
  return Localizer::Localize("signature_move_" + move.Name + part);
}

LocalizedString GetMoveTitle(const metagame::SignatureMoveConfig& move) { return TextOf(move, "_title"); }
SignatureMoveDescriptions GetMoveDescriptions(const metagame::SignatureMoveConfig& move) {
  return {TextOf(move, "_activation"), TextOf(move, "_effect"), TextOf(move, "_reset")};
}

}  // namespace ui
