/*
 * Gives a camera a render target with the pixel size of an image, and tells whether a picture can
 * be seen at all. The target belongs to a builder on a child object of the camera, and a change of
 * size replaces this child. The two functions share no state, so a caller can test visibility
 * first and skip the filming.
 */
#include "ui/screens/common/film.h"

#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "foundation/client/scene/render_texture_builder.h"

namespace ui {

void Film(render::Camera& camera, Image& image) {
  const core::Vector2 size = image.GetRect().Size();
  // Pixels per canvas unit: on a screen of 1080 pixels and a canvas of 1500 units, an image 500
  // units wide gets 360 pixels.
  const float scale = float(render::Screen::Width()) / Canvas::ScreenSize().x;
  const int width = std::max(1, int(std::round(size.x * scale))),
            height = std::max(1, int(std::round(size.y * scale)));
  const auto& film = camera.targetTexture;
  if (film && film->Width() == width && film->Height() == height) return;

  constexpr const char* name = "Film";
  for (core::Transform& part : camera.GetTransform().Children())
    if (part.GetObject().name == name) {
      part.GetObject().DestroyNow();
      break;
    }
  core::SceneObject& object = core::SceneObject::Create(name, &camera.GetTransform());
  // Inactive while the builder gets its fields, so that all three are set before it becomes
  // active.
  object.SetActive(false);
  auto& builder = object.Add<foundation::RenderTextureBuilder>();
  builder.rawImage = &image;
  builder.camera = &camera;
  builder.renderTexture = std::make_shared<render::RenderTarget>(width, height, render::Format::Rgba8,
                                                                 /*depth=*/true, /*samples=*/4);
  object.SetActive(true);
}

bool CanBeSeen(const RectTransform& picture) {
  core::Rect seen = picture.WorldRect();
  const auto cut = [&](const core::Rect& by) {
    const core::Vector2 from{std::max(seen.x, by.x), std::max(seen.y, by.y)};
    seen = {from.x, from.y, std::min(seen.XMax(), by.XMax()) - from.x,
            std::min(seen.YMax(), by.YMax()) - from.y};
  };
  for (const core::Transform* above = &picture; above; above = above->Parent()) {
    const RectTransform* rect = RectTransform::Of(const_cast<core::Transform*>(above));
    if (!rect) continue;
    for (const Enclosure* enclosure : rect->Enclosures()) {
      const auto* group = dynamic_cast<const Group*>(enclosure);
      if (group && group->alpha <= 0) return false;
      if (dynamic_cast<const RectMask*>(enclosure)) cut(rect->WorldRect());
    }
    if (rect->HasCanvas()) cut(rect->WorldRect());
  }
  // Rectangles that don't overlap leave a negative size: 0 to 100 cut by 150 to 300 starts at 150,
  // ends at 100 and is -50 wide.
  return seen.width > 0 && seen.height > 0;
}

}  // namespace ui
