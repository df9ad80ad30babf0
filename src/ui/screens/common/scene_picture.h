#pragma once

#include "engine/ui/sprite.h"

namespace ui {

// True if an explanation's picture is a scene: wider than high, it fills its place. Other pictures are signs,
// which need a background.
inline bool IsScene(std::string_view picture) {
  const auto sprite = Sprites::Find(picture);
  return sprite && sprite->Size().x > sprite->Size().y;
}

}  // namespace ui
