#pragma once

#include "ui/kit/localization/localized_string.h"

namespace ui {

enum class TextProcessingMode : int32_t { None, AllUpperCase, AllLowerCase, FirstUpperCase, TitleCase };

// Letters change by the rules of the text's language.
LocalizedString ToProcessingMode(const LocalizedString& text, TextProcessingMode mode);
LocalizedString ToUpper(const LocalizedString& text);
LocalizedString ToLower(const LocalizedString& text);
LocalizedString ToFirstUpper(const LocalizedString& text);  // and all others lower
LocalizedString ToTitleCase(const LocalizedString& text);   // so does each word

// The locale of a language that the game is offered in, otherwise none.
std::string GetCultureInfo(LanguageEnum language);

// The text of a key.
LocalizedString ToLocalizedString(std::string_view key);
LocalizedString ToLocalizedStringWithArguments(std::string_view key, std::span<const core::Token> tokens);

}  // namespace ui
