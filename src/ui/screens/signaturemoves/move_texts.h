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

// Of the player's own, from 1. None: this champion has no move, or not yet.
std::optional<int32_t> GetMoveLevel(const Services& services, std::string_view characterId);

LocalizedString GetMoveTitle(const metagame::SignatureMoveConfig& move);
SignatureMoveDescriptions GetMoveDescriptions(const metagame::SignatureMoveConfig& move);

}  // namespace ui
