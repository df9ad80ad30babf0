#pragma once

#include "engine/render/texture.h"

namespace render {

struct AnimationFrame {
  std::shared_ptr<Texture> picture;
  float seconds = 0;  // until the next frame
};

// Returns all pictures of a GIF, or the single one of any other file. Throws core::Format if the data is no
// picture. Callable from any thread.
std::vector<AnimationFrame> DecodeFrames(std::span<const std::byte> file, std::string_view name);

}  // namespace render
