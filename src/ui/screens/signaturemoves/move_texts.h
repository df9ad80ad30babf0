#pragma once

#include "ui/kit/localization/localized_string.h"

namespace metagame {
struct SignatureMoveConfig;
}

namespace ui {

struct SignatureMoveDescriptions {
  LocalizedString Activation, Effect, Reset;  // when it begins, what it does, how it ends
};

LocalizedString GetMoveTitle(const metagame::SignatureMoveConfig& move);
SignatureMoveDescriptions GetMoveDescriptions(const metagame::SignatureMoveConfig& move);

}  // namespace ui
