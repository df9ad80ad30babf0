#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

// A few words that lie over the screen and fade by themselves, which calls `faded`.
void TellPlayer(const Services& services, std::string_view textKey, Localizer::TokenList tokens = {},
                std::function<void()> faded = nullptr);

}  // namespace ui
