#pragma once

#include "ui/kit/localization/localizer.h"

namespace ui {

struct PlayerIdExtensions {
  // Enough to tell support who one is.
  static std::string_view GetShortId(std::string_view playerId) {
    return playerId.substr(0, playerId.find('-'));
  }
  static void ApplyPlayerProfileLocalization(Text* text, std::string_view playerId) {
    Localizer::ApplyLocalization(text, "profile_player_id", {GetShortId(playerId)});
  }
};

}  // namespace ui
