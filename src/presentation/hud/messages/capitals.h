#pragma once

#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

// The way words stand over a match.
inline ui::LocalizedString InCapitals(std::string_view key) {
  return ui::ToUpper(ui::Localizer::Localize(key));
}

}  // namespace presentation
