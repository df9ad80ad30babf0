#include "ui/kit/localization/localized_text.h"

#include "engine/core/scene_object.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

void LocalizedText::SetKey(std::string key) {
  _key = std::move(key);
  UpdateTextContent();
}

void LocalizedText::SetTextProcessingMode(TextProcessingMode mode) {
  _textProcessingMode = mode;
  UpdateTextContent();
}

void LocalizedText::SetTokens(std::vector<core::Token> tokens) {
  _tokens = std::move(tokens);
  UpdateTextContent();
}

void LocalizedText::UpdateTextContent() {
  Localizer::ApplyLocalization(&GetObject(),
                               ToProcessingMode(Localizer::Localize(_key, _tokens), _textProcessingMode));
}

void LocalizedText::OnEnable() {
  Localization::StringsLoaded.Add<&LocalizedText::UpdateTextContent>(this);
  Localization::LanguageChanged.Add<&LocalizedText::UpdateTextContent>(this);
  UpdateTextContent();
}

void LocalizedText::OnDisable() {
  Localization::StringsLoaded.Remove<&LocalizedText::UpdateTextContent>(this);
  Localization::LanguageChanged.Remove<&LocalizedText::UpdateTextContent>(this);
}

}  // namespace ui
