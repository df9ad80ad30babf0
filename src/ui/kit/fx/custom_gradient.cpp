/*
 * Recolours the quads of the Visual on the same object, with which it is registered while enabled.
 * ModifyMesh measures the extent of all quads together, so one gradient spans the whole text or
 * picture rather than each quad. Update moves a phase back and forth that ModifyMesh adds to the
 * place of each corner in an animated horizontal gradient.
 */
#include "ui/kit/fx/custom_gradient.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/ui/visual.h"

namespace ui {

void CustomGradient::OnEnable() {
  if (auto* visual = GetObject().Get<Visual>()) visual->AddEffect(*this);
}
void CustomGradient::OnDisable() {
  if (auto* visual = GetObject().Get<Visual>()) visual->RemoveEffect(*this);
}

// The animation runs forwards and backwards, two seconds each way.
void CustomGradient::Update() {
  if (!AnimateColor) return;
  // The time may overshoot by one step before the direction flips. Clamping it here brings the
  // next step back inside the range, so the direction doesn't flip again at once.
  if (_animationTime > 1 || _animationTime < 0) _factor = -_factor;
  _animationTime = core::Clamp01(_animationTime) + core::Time::Delta() * _factor * 0.5f;
}

void CustomGradient::ModifyMesh(std::span<Quad> quads) {
  const bool isHorizontal = GradientType == Type::Horizontal;
  // Negating y makes the top the least value, so StartColor lands there.
  const auto along = [&](core::Vector2 corner) { return isHorizontal ? corner.x : -corner.y; };
  float least = std::numeric_limits<float>::max(), most = -least;
  for (const Quad& quad : quads)
    for (const core::Vector2 corner : quad.corners) {
      least = std::min(least, along(corner));
      most = std::max(most, along(corner));
    }
  // Also true without quads, and prevents a division by zero when all corners lie on one line
  // across the gradient.
  if (!(most > least)) return;
  const float offset = isHorizontal ? Offset : -Offset;  // shifts to the right, or up
  for (Quad& quad : quads)
    for (size_t i = 0; i < quad.corners.size(); ++i) {
      float place = (along(quad.corners[i]) - least) / (most - least) - offset;
      bool isSwapped = false;
      if (isHorizontal && AnimateColor) {
        place += _animationTime;
        // Past the end the gradient runs back: 0.7 + 0.5 = 1.2 becomes 0.2 on the way from
        // EndColor to StartColor. Both sides of the wrap meet in EndColor, so no edge shows.
        isSwapped = place > 1;
        if (isSwapped) place -= 1;
      }
      const core::Color color =
          isSwapped ? Lerp(EndColor, StartColor, place) : Lerp(StartColor, EndColor, place);
      // Multiplying keeps the transparency that the quad already had.
      quad.colors[i] = color.WithAlpha(color.a * quad.colors[i].a);
    }
}

}  // namespace ui
