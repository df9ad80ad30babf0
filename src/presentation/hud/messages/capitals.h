#pragma once

#include "engine/core/utf8.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

// The way words stand over a match.
inline ui::LocalizedString InCapitals(std::string_view key) {
  ui::LocalizedString text = ui::Localizer::Localize(key);
  text.Text = core::utf8::ToUpper(text.Text);
  return text;
}

}  // namespace presentation
