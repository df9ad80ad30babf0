#pragma once

#include "engine/render/texture.h"

namespace render {

struct AnimationFrame {
  std::shared_ptr<Texture> picture;
  float seconds = 0;  // until the next one
};

// All pictures of a GIF, or the one of any other file. Throws core::Format when the data is no picture. On any
// thread.
std::vector<AnimationFrame> DecodeFrames(std::span<const std::byte> file, std::string_view name);

}  // namespace render
