#pragma once

#include "engine/core/vector.h"

namespace ui {

class Graphic;

// How a character's picture stands on screens that show one.
struct CharacterDetailsAdjustment {
  float xPosition = 0, yPosition = 0;
  bool flipped = false;

  core::Vector2 Position() const { return {xPosition, yPosition}; }
  void AdjustImage(Graphic& image, core::Vector2 usualPlace = {}) const;
};

}  // namespace ui
