#pragma once

#include "engine/ui/sprite.h"

namespace ui::art {

// Makes every icon known to Sprites, so that screens and texts find them by name.
//
// Names may say colour and kind: "gold_bag", "club_badge_7", "portrait_Maya". A name that nobody knows shows
// its last known word in a colour of its own: nothing is ever blank.
void ProvideIcons();

std::vector<std::string> IconNames();  // as they stand in the tables

}  // namespace ui::art
