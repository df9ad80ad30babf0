#pragma once

#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

// Returns a text in capitals, as all words over a match are written.
inline ui::LocalizedString InCapitals(std::string_view key) {
  return ui::ToUpper(ui::Localizer::Localize(key));
}

}  // namespace presentation
