#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

// Shows a short message over the screen. It fades by itself, then `faded` is called.
void ShowToast(const Services& services, std::string_view textKey, Localizer::TokenList tokens = {},
               std::function<void()> faded = nullptr);

}  // namespace ui
