#pragma once

#include "ui/theme/colors.h"

namespace ui::art {

// Makes every icon known to Sprites, so that screens and texts find them by name.
//
// Names may say colour and kind: "gold_bag", "club_badge_7", "portrait_Maya". A name that nobody knows shows
// its last known word in a colour of its own: nothing is ever blank.
void ProvideIcons();

// The colours that such a name says, if it says any.
std::optional<theme::Tone> ToneNamed(std::string_view spriteName);

}  // namespace ui::art
