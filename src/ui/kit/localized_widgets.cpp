/*
 * Creates widgets of the theme and puts the text of a key on them. The text is looked up once,
 * during creation.
 */
#include "ui/kit/localized_widgets.h"

#include "engine/core/scene_object.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localization_support.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/text_icon_button.h"

namespace ui {

AnimatedButton& CreateTextButton(theme::Parent parent, std::string name, std::string_view textKey,
                                 const theme::ButtonStyle& style) {
  auto& button = theme::CreateButton<TextIconButton>(parent, "", style);
  // The name is set on the object itself and doesn't depend on the translated caption.
  button.GetObject().name = std::move(name);
  if (!textKey.empty()) Localizer::ApplyLocalization(&theme::CaptionOf(button), textKey);
  return button;
}

Text& CreateLocalizedText(theme::Parent parent, std::string_view textKey, const theme::Lettering& lettering) {
  Text& text = theme::CreateText(parent, "", lettering);
  if (!textKey.empty()) Localizer::ApplyLocalization(&text, textKey);
  return text;
}

void MirrorForLanguage(theme::Parent widget) {
  const bool fromRight = LocalizationSupport::IsRightToLeft(Localization::GetSelectedLanguageEnum());
  // Also called with false, which turns a mirrored widget back after a change to a left-to-right
  // language.
  RectTransform::Of(&widget.transform)->SetMirrored(fromRight);
}

InputField& CreateTextField(theme::Parent parent, std::string name, std::string_view placeholderKey) {
  InputField& field = theme::CreateInputField(parent, "");
  field.GetObject().name = std::move(name);
  // There is no check for an empty key here: the placeholder then gets the formatter's missing
  // text, which is empty with the DefaultTokenFormatter.
  Localizer::ApplyLocalization(field.placeholder.Get(), placeholderKey);
  return field;
}

}  // namespace ui
