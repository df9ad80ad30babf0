#include "ui/screens/signaturemoves/move_texts.h"

#include "metagame/model/items/metagame_signature_moves_config.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

static LocalizedString TextOf(const metagame::SignatureMoveConfig& move, const char* part) {
  return Localizer::Localize("signature_move_" + move.Name + part);
}

LocalizedString GetMoveTitle(const metagame::SignatureMoveConfig& move) { return TextOf(move, "_title"); }
SignatureMoveDescriptions GetMoveDescriptions(const metagame::SignatureMoveConfig& move) {
  return {TextOf(move, "_activation"), TextOf(move, "_effect"), TextOf(move, "_reset")};
}

}  // namespace ui
