#pragma once

#include "ui/theme/colors.h"

namespace ui::art {

// Registers every icon with Sprites, so that screens and texts find them by name.
//
// Names may include a colour and a kind: "gold_bag", "club_badge_7", "portrait_Maya". For an unknown name,
// the icon of its last known word is shown, in a colour that depends on the name. So nothing is blank.
void ProvideIcons();

// Returns the tone that a sprite's name includes, such as gold in "gold_bag", or nullopt.
std::optional<theme::Tone> ToneNamed(std::string_view spriteName);

}  // namespace ui::art
