#pragma once

#include "engine/ui/drawing.h"
#include "ui/theme/colors.h"

namespace ui::art {

// A sprite painted by code, around (0, 0) and y down, as tables list them.
struct Icon {
  const char* name;
  void (*paint)(Drawing&);
  core::Vector2 size{100, 100};
};

extern const std::span<const Icon> MatchIcons, PrizeIcons, EmojiIcons;

}  // namespace ui::art
