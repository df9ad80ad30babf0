#include "foundation/client/scene/viewport_rect_cropper.h"

namespace foundation {

void ViewportRectCropper::UpdateViewportRect() {
  const auto* own = ui::RectTransform::Of(&GetTransform());
  if (!targetCamera || !containerRectangle || !own) return;
  const float width = own->Size().x, room = containerRectangle->Size().x;
  const float margin = width > 0 ? core::Clamp01((width - room) / width) / 2 : 0;
  targetCamera->viewport = {margin, 0, 1 - 2 * margin, 1};
}

}  // namespace foundation
