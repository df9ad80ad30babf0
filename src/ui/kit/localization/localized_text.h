#pragma once

#include "engine/core/behaviour.h"
#include "ui/kit/localization/localized_string_extensions.h"

namespace ui {

// Keeps the text beside it in the player's language.
class LocalizedText : public core::Behaviour {
 public:
  CLONEABLE(LocalizedText)
  LocalizedText() = default;
  explicit LocalizedText(std::string key, TextProcessingMode mode = TextProcessingMode::None)
      : _key(std::move(key)), _textProcessingMode(mode) {}

  const std::string& Key() const { return _key; }
  void SetKey(std::string key);
  TextProcessingMode GetTextProcessingMode() const { return _textProcessingMode; }
  void SetTextProcessingMode(TextProcessingMode mode);
  const std::vector<core::Token>& Tokens() const { return _tokens; }
  void SetTokens(std::vector<core::Token> tokens);

  void UpdateTextContent();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  std::string _key;
  TextProcessingMode _textProcessingMode = TextProcessingMode::None;
  std::vector<core::Token> _tokens;
};

}  // namespace ui
