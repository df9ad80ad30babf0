#pragma once

#include "engine/core/vector.h"

namespace ui {

class Graphic;

// How far a character's picture is moved on a screen, and whether it is mirrored.
struct CharacterDetailsAdjustment {
  float xPosition = 0, yPosition = 0;
  bool flipped = false;

  core::Vector2 Position() const { return {xPosition, yPosition}; }
  void AdjustImage(Graphic& image, core::Vector2 usualPlace = {}) const;
};

}  // namespace ui
