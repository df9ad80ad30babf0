#pragma once

#include "engine/ui/sprite.h"

namespace ui {

// A text without its tags: <b>, <size=28>, <size=60%>, <color=#1F5>, <cspace=4>, <sprite=15> and
// <sprite name="gem">. What isn't one of them stays as it is written.
struct MarkedText {
  struct Style {
    bool bold = false;
    float size = 0;       // in layout units; 0: see sizeShare
    float sizeShare = 1;  // of the text's own size
    float spacing = 0;
    std::optional<core::Color> color;
    std::shared_ptr<Sprite> sprite;  // shown instead of the one character that has this style
  };
  std::u32string characters;
  std::vector<uint16_t> styleOf;  // for each character
  std::vector<Style> styles{{}};

  MarkedText(std::string_view text, bool tags);
};

}  // namespace ui
