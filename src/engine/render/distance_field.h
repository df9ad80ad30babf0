#pragma once

namespace render {

// Computes how far each pixel is from the edge of a smooth-edged shape, in pixels, positive inside. `cover`
// holds rows of 0 to 255, for how much of each pixel the shape covers. Takes two passes over the picture.
void DistanceField(std::span<const uint8_t> cover, int width, int height, std::span<float> distances);

}  // namespace render
