/*
 * Builds tweens that change a rectangle's layout, a panel's gradient or a transform's position.
 * The rectangle tweens go through TweenPart, which pairs a getter with a setter, and the colour
 * tweens through TweenColor, which is given a function that finds the colour to change.
 * DoTransform and SimpleGradient::TweenToSequence put such parts into one sequence, all starting
 * at 0, so that they run side by side.
 */
#include "ui/kit/fx/custom_tweeners.h"

namespace ui {

using core::Color;
using core::Tween;
using core::Vector2;

// The anchors keep their default, the parent's centre, and the offsets count from there: a size of
// 100 by 40 at (10, 0) gives offsets from (-40, -20) to (60, 20).
RectTarget RectTarget::Around(Vector2 place, Vector2 size, float degrees) {
  return {.OffsetMin = place - size / 2,
          .OffsetMax = place + size / 2,
          .LocalRotation = core::Quaternion::Euler(0, 0, degrees)};
}

void RectTarget::ApplyTo(RectTransform& rect) const {
  rect.SetAnchors(AnchorMin, AnchorMax);
  rect.SetOffsets(OffsetMin, OffsetMax);
  rect.SetLocalRotation(LocalRotation);
}

// Animates one corner of the anchors or offsets. The setters passed in read the opposite corner
// afresh at each step, so tweens of the minimum and the maximum can run at once without undoing
// each other's changes.
static Tween& TweenPart(RectTransform& rect, Vector2 (RectTransform::*get)() const,
                        void (*set)(RectTransform& rect, Vector2 to), Vector2 to, float seconds,
                        bool snapping = false) {
  return core::TweenTo<Vector2>(
      rect, [&rect, get] { return (rect.*get)(); },
      [&rect, set, snapping](Vector2 now) {
        set(rect, snapping ? Vector2{std::round(now.x), std::round(now.y)} : now);
      },
      to, seconds);
}

Tween& TweenAnchorMin(RectTransform& rect, Vector2 to, float seconds) {
  return TweenPart(
      rect, &RectTransform::AnchorMin,
      [](RectTransform& r, Vector2 min) { r.SetAnchors(min, r.AnchorMax()); }, to, seconds);
}
Tween& TweenAnchorMax(RectTransform& rect, Vector2 to, float seconds) {
  return TweenPart(
      rect, &RectTransform::AnchorMax,
      [](RectTransform& r, Vector2 max) { r.SetAnchors(r.AnchorMin(), max); }, to, seconds);
}
Tween& TweenOffsetMin(RectTransform& rect, Vector2 to, float seconds, bool snapping) {
  return TweenPart(
      rect, &RectTransform::OffsetMin,
      [](RectTransform& r, Vector2 min) { r.SetOffsets(min, r.OffsetMax()); }, to, seconds, snapping);
}
Tween& TweenOffsetMax(RectTransform& rect, Vector2 to, float seconds, bool snapping) {
  return TweenPart(
      rect, &RectTransform::OffsetMax,
      [](RectTransform& r, Vector2 max) { r.SetOffsets(r.OffsetMin(), max); }, to, seconds, snapping);
}

// Each part gets the ease itself. Only the offsets can snap: rounding anchors such as 0.5 would
// throw them to an edge of the parent.
Tween& DoTransform(RectTransform& rect, const RectTarget& to, float seconds, core::Ease ease, bool snapping) {
  core::Sequence& all = core::Sequence::Create(rect);
  for (Tween* part :
       {&TweenAnchorMin(rect, to.AnchorMin, seconds), &TweenAnchorMax(rect, to.AnchorMax, seconds),
        &TweenOffsetMin(rect, to.OffsetMin, seconds, snapping),
        &TweenOffsetMax(rect, to.OffsetMax, seconds, snapping),
        &core::TweenLocalRotation(rect, to.LocalRotation, seconds)})
    all.Insert(0, part->Eased(ease));
  return all;
}

static Color& StartOf(Image& panel) { return panel.surface.fill.stops.front().color; }
// The last stop in use is found through count, which must be at least 1. With a single stop, start
// and end are the same colour.
static Color& EndOf(Image& panel) {
  return panel.surface.fill.stops[size_t(panel.surface.fill.count) - 1].color;
}

// Replaces the whole fill, whereas TweenToSequence changes just its first and last stops and
// leaves those between them alone.
void SimpleGradient::ApplyTo(Image& panel) const { panel.surface.fill = {TopColor, BottomColor}; }

Tween& SimpleGradient::TweenToSequence(Image& panel, float seconds, core::Ease ease) const {
  return core::Sequence::Create(panel)
      .Insert(0, TweenStartColor(panel, TopColor, seconds).Eased(ease))
      .Insert(0, TweenEndColor(panel, BottomColor, seconds).Eased(ease));
}

static Tween& TweenColor(Image& panel, Color& (*color)(Image&), Color to, float seconds) {
  return Tween::Run(panel, seconds,
                    [&panel, color, to, from = std::optional<Color>()](float progress) mutable {
                      // The starting colour is read at the first step, not when the tween is
                      // created, so a tween that begins later starts from the colour shown by
                      // then.
                      if (!from) from = color(panel);
                      // Looks the stop up anew each time instead of keeping a reference, so it
                      // also finds the right one after the fill has got another number of stops.
                      color(panel) = Lerp(*from, to, progress);
                    });
}
Tween& TweenStartColor(Image& panel, Color to, float seconds) {
  return TweenColor(panel, StartOf, to, seconds);
}
Tween& TweenEndColor(Image& panel, Color to, float seconds) { return TweenColor(panel, EndOf, to, seconds); }

Tween& TweenMoveTowardsTransform(core::Transform& target, const core::Transform& toFollow, float seconds) {
  return Tween::Run(
             target, seconds,
             [&target, from = target.Position(),
              followed = core::Ref<const core::Transform>(&toFollow)](float progress) {
               // Here the start is fixed at creation, while the goal is read at each step: from 0,
               // halfway, a goal that has moved from 10 to 20 gives 10. Progress beyond 1 is not
               // cut off, so an ease that overshoots can carry the target past the goal.
               target.SetPosition(followed ? LerpUnclamped(from, followed->Position(), progress) : from);
             })
      .Eased(core::Ease::Linear);
}

}  // namespace ui
