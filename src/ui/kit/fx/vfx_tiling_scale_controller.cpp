/*
 * Each frame, shrinks an image's tiles by `tiling` while the image still covers its parent, and
 * shifts it by a fraction of a tile.
 */
#include "ui/kit/fx/vfx_tiling_scale_controller.h"

#include "engine/core/scene_object.h"
#include "engine/ui/image.h"

namespace ui {

using core::Vector2;

void VFXTilingScaleController::LateUpdate() {
  const auto* image = GetObject().Get<Image>();
  if (!image || !image->sprite || tiling.x <= 0 || tiling.y <= 0) return;
  RectTransform& rect = image->GetRect();
  const Vector2 tile = image->sprite->Size(), room = RectTransform::Of(rect.Parent())->Size();
  // The pattern repeats, so whole tiles of offset are dropped; a shift of less than one tile is
  // covered by the spare tiles.
  const Vector2 scale{1 / tiling.x, 1 / tiling.y}, shift{std::fmod(offset.x, 1.f), std::fmod(offset.y, 1.f)};
  rect.SetAnchors({0, 0}, {1, 1});
  // With a parent 100 wide, tiling 2 and a tile 10 wide, the width becomes 100 + 100 + 20 = 220,
  // which the scale shows as 110.
  rect.SetSizeDelta(Scale(room, tiling - Vector2::One) + tile * 2);  // one more tile on each side
  rect.SetLocalScale({scale.x, scale.y, 1});
  rect.SetOffset(Scale(Scale(tile, shift), scale));
}

}  // namespace ui
