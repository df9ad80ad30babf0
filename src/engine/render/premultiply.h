#pragma once

#include "engine/render/texture.h"

namespace render {

// Multiplies colours by their alpha, as widgets expect them. In files they aren't multiplied.
inline void Premultiply(Texture& picture) {
  const std::span<std::byte> bytes = picture.Bytes();
  for (size_t i = 0; i < bytes.size(); ++i)
    if (i % 4 < 3) bytes[i] = std::byte(int(bytes[i]) * int(bytes[i | 3]) / 255);
  picture.Changed();
}

}  // namespace render
