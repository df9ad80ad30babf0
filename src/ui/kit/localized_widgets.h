#pragma once

#include "ui/kit/animated_button.h"
#include "ui/theme/widgets.h"

// The usual widgets with texts in the player's language. Tests find them by their names.
namespace ui {

// With an empty key, the caller sets the text later.
AnimatedButton& CreateTextButton(theme::Parent parent, std::string name, std::string_view textKey,
                                 const theme::ButtonStyle& style = theme::ButtonStyle::Blue);
Text& CreateLocalizedText(theme::Parent parent, std::string_view textKey,
                          const theme::Lettering& lettering = theme::Plain());
// Mirrors the layout inside the widget if the player's language is written from the right.
void MirrorForLanguage(theme::Parent widget);
InputField& CreateTextField(theme::Parent parent, std::string name, std::string_view placeholderKey);

}  // namespace ui
