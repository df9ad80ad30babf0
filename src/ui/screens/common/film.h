#pragma once

namespace render {
class Camera;
}

namespace ui {

class Image;
class RectTransform;

// Lets an image show what a camera sees, with as many pixels as it has on the screen. To be told again whenever
// its size may have changed.
void Film(render::Camera& camera, Image& image);

// Neither beyond the screen or what cuts it off, nor faded away. Nobody needs to film for others.
bool CanBeSeen(const RectTransform& picture);

}  // namespace ui
