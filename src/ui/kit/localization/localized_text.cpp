/*
 * Keeps a key, its tokens and a mode, and writes the resulting text to its object again when
 * StringsLoaded fires. OnEnable and OnDisable have to add and remove the same handler, so that a
 * disabled component isn't called.
 */
#include "ui/kit/localization/localized_text.h"

#include "engine/core/scene_object.h"
#include "ui/kit/localization/localization.h"

namespace ui {

LocalizedText& LocalizedText::Of(const core::Behaviour& text) {
  core::SceneObject& object = text.GetObject();
  auto* localized = object.Get<LocalizedText>();
  return localized ? *localized : object.Add<LocalizedText>();
}

void LocalizedText::Show(std::string key, TextProcessingMode mode, Localizer::TokenList tokens) {
  _text = {std::move(key), tokens};
  _textProcessingMode = mode;
  UpdateTextContent();
}

void LocalizedText::OnEnable() {
  Localization::StringsLoaded.Add<&LocalizedText::UpdateTextContent>(this);
  // Makes up for loads missed while disabled. Before the first Show there is no key, and the
  // widget keeps its text.
  if (!_text.Key.empty()) UpdateTextContent();
}
void LocalizedText::OnDisable() {
  Localization::StringsLoaded.Remove<&LocalizedText::UpdateTextContent>(this);
}

void LocalizedText::UpdateTextContent() {
  Localizer::ApplyLocalization(&GetObject(),
                               ToProcessingMode(Localizer::Localize(_text), _textProcessingMode));
}

}  // namespace ui
