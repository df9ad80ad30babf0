#pragma once

namespace ui {

// How far each pixel lies from the edge of a smooth-edged shape, in pixels, positive inside. `cover` holds
// rows of 0 to 255. Two passes over the picture.
void DistanceField(std::span<const uint8_t> cover, int width, int height, std::span<float> distances);

}  // namespace ui
