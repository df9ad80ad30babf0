#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"

namespace metagame {
struct SignatureMoveConfig;
}

namespace ui {

struct SignatureMoveDescriptions {
  LocalizedString Activation, Effect, Reset;  // when it begins, what it does, how it ends
};

// Returns the level of the player's own move, from 1. None if the champion has no move, or the player doesn't
// own it yet.
std::optional<int32_t> GetMoveLevel(const Services& services, std::string_view characterId);

LocalizedString GetMoveTitle(const metagame::SignatureMoveConfig& move);
SignatureMoveDescriptions GetMoveDescriptions(const metagame::SignatureMoveConfig& move);

}  // namespace ui
