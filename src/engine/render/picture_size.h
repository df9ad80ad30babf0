#pragma once

namespace render {

// Width and height of a picture's file, without decoding it. None: it is no picture.
std::optional<std::pair<int, int>> PictureSize(std::span<const std::byte> file);

}  // namespace render
