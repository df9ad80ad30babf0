#pragma once

#include "engine/ui/sprite.h"

namespace ui {

// What an explanation shows: a scene, which is wider than high and fills its stage, or a sign, which needs a ground.
inline bool IsScene(std::string_view picture) {
  const auto sprite = Sprites::Find(picture);
  return sprite && sprite->Size().x > sprite->Size().y;
}

}  // namespace ui
