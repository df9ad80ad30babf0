#pragma once

#include "engine/ui/surface.h"

namespace presentation {

// A player's champion, as the match's screens picture them beside the player's name.
struct ShownChampion {
  std::string Look;     // the built-in character as which the player appears
  std::string Picture;  // the sprite's name
  ui::Fill Ground;      // behind the picture
  bool IsLegendary = false;

  // Returns a built-in character, pictured on the colour of their shirt.
  static ShownChampion OfLook(const std::string& look);
};

}  // namespace presentation
