#pragma once

namespace render {
class Camera;
}

namespace ui {

class Image;
class RectTransform;

// Makes an image show what a camera sees, with as many pixels as the image has on the screen. Call this again
// whenever the image's size may have changed.
void Film(render::Camera& camera, Image& image);

// False if the picture is off the screen, cut off or faded out. Nothing needs to be filmed for it then.
bool CanBeSeen(const RectTransform& picture);

}  // namespace ui
