#pragma once

#include "engine/core/enumeration.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

// Upper and lower case follow the rules of the text's language.
LocalizedString ToUpper(const LocalizedString& text);
LocalizedString ToLower(const LocalizedString& text);
LocalizedString ToFirstUpper(const LocalizedString& text);  // first letter upper case, all others lower
LocalizedString ToTitleCase(const LocalizedString& text);   // the same for each word

ENUM(TextProcessingMode, int32_t, None, AllUpperCase, AllLowerCase, FirstUpperCase, TitleCase)
LocalizedString ToProcessingMode(const LocalizedString& text, TextProcessingMode mode);
LocalizedString LocalizeWithPreprocessing(std::string_view key, TextProcessingMode mode,
                                          Localizer::TokenList tokens = {});

}  // namespace ui
