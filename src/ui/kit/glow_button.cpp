/*
 * Draws a soft light that sweeps along the upper edge, pauses, and sweeps back along the lower
 * one. Update keeps the time in `_elapsed`, and Draw derives the edge and the light's place from
 * it.
 */
#include "ui/kit/glow_button.h"

#include "engine/core/time.h"
#include "engine/ui/painter.h"

namespace ui {

void GlowStreaks::Update() {
  // With the default times a round lasts 3.5 s: the upper edge has the first 1.75 s, of which the
  // last 0.25 s show nothing.
  _elapsed = std::fmod(_elapsed + core::Time::UnscaledDelta(), 2 * (SweepSeconds + GapSeconds));
}

void GlowStreaks::Draw(Painter& painter) {
  const float oneWay = SweepSeconds + GapSeconds;
  const bool isOnTop = _elapsed < oneWay;
  const float progress = (isOnTop ? _elapsed : _elapsed - oneWay) / SweepSeconds;
  if (progress >= 1) return;

  constexpr float thickness = 8;
  const core::Rect area = Area();
  const float inset = std::min(24.f, area.height / 4), length = area.width * 0.45f;
  const core::Rect way{area.x + inset, isOnTop ? area.YMax() - thickness : area.y, area.width - 2 * inset,
                       thickness};
  // The light starts a full `length` before the way and ends just past it. An area of 200 by 80
  // gives an inset of 20, a way of 160 and a length of 90, so `along` runs from -90 to 160.
  const float along = (way.width + length) * core::Evaluate(core::Ease::InOutSine, progress) - length;
  const float left = isOnTop ? way.x + along : way.XMax() - length - along;
  painter.PushClip(way, {inset, 0});
  painter.Box({left, way.y, length, thickness}, {},
              Fill({{0, color.WithAlpha(0)}, {0.5f, color}, {1, color.WithAlpha(0)}}, 90));
  painter.PopClip();
}

}  // namespace ui
