#pragma once

#include "engine/core/format.h"
#include "ui/kit/localization/language_info.h"

namespace ui {

// A text and its language. It can fill a placeholder of another text.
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

// Texts on screens (RichText) and in the 3D world (MeshText) are prepared differently.
enum class EFormattedFor : int32_t { None = 0, RichText = 1, MeshText = 3 };

// A text prepared for one kind of widget.
struct FormattedLocalizedString {
  std::string Text;
  LanguageEnum Language = LanguageEnum::Unknown;
  EFormattedFor FormattedFor = EFormattedFor::None;

  const std::string& ToString() const { return Text; }
};

// A text's key and the values for its placeholders.
struct LocalizationArguments {
  std::string Key;
  std::vector<core::Token> Tokens;

  std::string ToString() const;
};

}  // namespace ui
