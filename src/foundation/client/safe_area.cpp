#include "foundation/client/safe_area.h"

#include "engine/core/numbers.h"
#include "engine/ui/canvas.h"

namespace foundation {

using core::Rect;
using core::Vector2;
using ui::Canvas;

void SafeAreaUtils::Simulate(SimulatedDeviceType device) {
  static constexpr std::array<Vector2, 6> kBottomAndHeight{{{0, 1},
                                                            {0.04187192f, 0.9211823f},
                                                            {0.03794643f, 0.9285714f},
                                                            {0, 0.94222975f},
                                                            {0, 0.9337302f},
                                                            {0, 1}}};
  static_assert(std::size(kBottomAndHeight) == core::MemberCount<SimulatedDeviceType>());
  const auto [bottom, height] = kBottomAndHeight[size_t(device)];
  Canvas::SetSafeArea(0, bottom, 0, 1 - bottom - height);
}

Rect SafeAreaUtils::GetNormalizedSafeArea() {
  const Rect safe = Canvas::SafeArea();
  const Vector2 screen = Canvas::ScreenSize();
  return {safe.x / screen.x + 0.5f, safe.y / screen.y + 0.5f, safe.width / screen.x, safe.height / screen.y};
}

void SafeArea::OnEnable() {
  Canvas::ScreenChanged.Add<&SafeArea::Fit>(this);
  Fit();
}
void SafeArea::OnDisable() { Canvas::ScreenChanged.Remove<&SafeArea::Fit>(this); }

// `way` is the distance from the rectangle's edge to the screen's edge, `inset` the distance from the
// screen's edge to the safe area's. Both are positive inwards.
static float OffsetOf(const SafeAreaSide& side, float offset, float way, float inset) {
  const float base = side.reverse ? offset + way : side.enabled ? 0 : offset;
  if (!side.enabled || core::Approximately(inset, 0)) return base;
  return base + std::max(0.f, inset + side.safeAreaExtraOffset);
}

void SafeArea::Fit() {
  ui::RectTransform* rect = ui::RectTransform::Of(&GetTransform());
  if (!rect) return;
  const Vector2 size = Canvas::ScreenSize();
  const Rect screen{-size.x / 2, -size.y / 2, size.x, size.y}, safe = Canvas::SafeArea(),
                                                               own = rect->WorldRect();
  const Vector2 min = rect->OffsetMin(), max = rect->OffsetMax();
  rect->SetOffsets({OffsetOf(left, min.x, screen.XMin() - own.XMin(), safe.XMin() - screen.XMin()),
                    OffsetOf(bottom, min.y, screen.YMin() - own.YMin(), safe.YMin() - screen.YMin())},
                   {-OffsetOf(right, -max.x, own.XMax() - screen.XMax(), screen.XMax() - safe.XMax()),
                    -OffsetOf(top, -max.y, own.YMax() - screen.YMax(), screen.YMax() - safe.YMax())});
}

}  // namespace foundation
