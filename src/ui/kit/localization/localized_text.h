#pragma once

#include "engine/core/behaviour.h"
#include "ui/kit/localization/localized_string_extensions.h"

namespace ui {

// Keeps the words of the text on its object up to date: they are set anew whenever texts have been loaded, newer
// ones or another language's. One that was switched off meanwhile catches up.
//
//   LocalizedText::Of(title).Show("home_play_button", TextProcessingMode::TitleCase);
class LocalizedText : public core::Behaviour {
 public:
  CLONEABLE(LocalizedText)
  static LocalizedText& Of(const core::Behaviour& text);  // the one that it has, or a new one

  void Show(std::string key, TextProcessingMode mode = TextProcessingMode::None,
            Localizer::TokenList tokens = {});

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void UpdateTextContent();

  LocalizationArguments _text;
  TextProcessingMode _textProcessingMode = TextProcessingMode::None;
};

}  // namespace ui
