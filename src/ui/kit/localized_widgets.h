#pragma once

#include "ui/kit/animated_button.h"
#include "ui/theme/widgets.h"

// The usual widgets with words in the player's language. Tests find them by their names.
namespace ui {

// Without a key the words come later.
AnimatedButton& CreateTextButton(theme::Parent parent, std::string name, std::string_view textKey,
                                 const theme::ButtonStyle& style = theme::ButtonStyle::Blue);
Text& CreateLocalizedText(theme::Parent parent, std::string_view textKey,
                          const theme::Lettering& lettering = theme::Plain());
// What stands in it counts from the right if the player's language runs from there.
void MirrorForLanguage(theme::Parent widget);
InputField& CreateTextField(theme::Parent parent, std::string name, std::string_view placeholderKey);

}  // namespace ui
