#pragma once

#include "engine/core/format.h"
#include "ui/kit/localization/language_info.h"

namespace ui {

// A text with the language it is in. It may fill the hole of another text.
struct LocalizedString {
  std::string Text;
  LanguageEnum Language;

  LocalizedString();  // empty, in the selected language
  explicit LocalizedString(std::string_view text);
  LocalizedString(std::string_view text, LanguageEnum language);

  const std::string& ToString() const { return Text; }
  operator core::Token() const { return Text; }
  bool operator==(const LocalizedString&) const = default;
};

// Texts on screens and in the world want different preparation.
enum class EFormattedFor : int32_t { None = 0, RichText = 1, MeshText = 3 };

// A text prepared for one kind of widget.
struct FormattedLocalizedString {
  std::string Text;
  LanguageEnum Language = LanguageEnum::Unknown;
  EFormattedFor FormattedFor = EFormattedFor::None;

  const std::string& ToString() const { return Text; }
};

// What to look up.
struct LocalizationArguments {
  std::string Key;
  std::vector<core::Token> Tokens;

  std::string ToString() const;
};

}  // namespace ui
