#pragma once

namespace render {

// Returns a picture's width and height without decoding it, or nullopt if the file is no picture.
std::optional<std::pair<int, int>> PictureSize(std::span<const std::byte> file);

}  // namespace render
