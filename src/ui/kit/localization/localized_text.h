#pragma once

#include "engine/core/behaviour.h"
#include "ui/kit/localization/localized_string_extensions.h"

namespace ui {

// Keeps the text on its object up to date whenever newer texts, or those of another language, have been
// loaded. If disabled meanwhile, it catches up once enabled.
//
//   LocalizedText::Of(title).Show("home_play_button", TextProcessingMode::TitleCase);
class LocalizedText : public core::Behaviour {
 public:
  CLONEABLE(LocalizedText)
  static LocalizedText& Of(const core::Behaviour& text);  // returns the existing one, or adds one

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
