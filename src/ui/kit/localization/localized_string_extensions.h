#pragma once

#include "ui/kit/localization/localized_string.h"

namespace ui {

// Letters change by the rules of the text's language.
LocalizedString ToUpper(const LocalizedString& text);
LocalizedString ToLower(const LocalizedString& text);
LocalizedString ToFirstUpper(const LocalizedString& text);  // and all others lower

}  // namespace ui
