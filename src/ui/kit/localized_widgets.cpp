#include "ui/kit/localized_widgets.h"

#include "engine/core/scene_object.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

AnimatedButton& CreateTextButton(theme::Parent parent, std::string name, std::string_view textKey,
                                 const theme::ButtonStyle& style) {
  auto& button = theme::CreateButton<AnimatedButton>(parent, "", style);
  button.GetObject().name = std::move(name);
  if (!textKey.empty()) Localizer::ApplyLocalization(&theme::CaptionOf(button), textKey);
  return button;
}

Text& CreateLocalizedText(theme::Parent parent, std::string_view textKey, const theme::Lettering& lettering) {
  Text& text = theme::CreateText(parent, "", lettering);
  if (!textKey.empty()) Localizer::ApplyLocalization(&text, textKey);
  return text;
}

InputField& CreateTextField(theme::Parent parent, std::string name, std::string_view placeholderKey) {
  InputField& field = theme::CreateInputField(parent, "");
  field.GetObject().name = std::move(name);
  Localizer::ApplyLocalization(field.placeholder.Get(), placeholderKey);
  return field;
}

}  // namespace ui
