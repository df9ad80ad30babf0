#pragma once

#include "engine/core/tween.h"
#include "engine/ui/image.h"

// Tweens for widgets. Each belongs to the widget that it changes, and ends with it.
namespace ui {

// A rectangle's anchors, offsets and rotation, to apply at once or to animate towards.
struct RectTarget {
  core::Vector2 AnchorMin{0.5f, 0.5f}, AnchorMax{0.5f, 0.5f}, OffsetMin, OffsetMax;
  core::Quaternion LocalRotation;

  // A rectangle whose centre is at `place`, relative to its parent's centre.
  static RectTarget Around(core::Vector2 place, core::Vector2 size, float degrees = 0);
  void ApplyTo(RectTransform& rect) const;
};

core::Tween& TweenAnchorMin(RectTransform& rect, core::Vector2 to, float seconds);
core::Tween& TweenAnchorMax(RectTransform& rect, core::Vector2 to, float seconds);
// `snapping` rounds to whole units, the final value included.
core::Tween& TweenOffsetMin(RectTransform& rect, core::Vector2 to, float seconds, bool snapping = false);
core::Tween& TweenOffsetMax(RectTransform& rect, core::Vector2 to, float seconds, bool snapping = false);
core::Tween& DoTransform(RectTransform& rect, const RectTarget& to, float seconds,
                         core::Ease ease = core::Ease::OutQuad, bool snapping = false);

// A panel's vertical gradient.
struct SimpleGradient {
  core::Color TopColor, BottomColor;
  void ApplyTo(Image& panel) const;
  core::Tween& TweenToSequence(Image& panel, float seconds, core::Ease ease = core::Ease::OutQuad) const;
};
core::Tween& TweenStartColor(Image& panel, core::Color to, float seconds);
core::Tween& TweenEndColor(Image& panel, core::Color to, float seconds);

// Moves `target` to wherever `toFollow` is by then. If `toFollow` is destroyed, `target` returns to where it
// began.
core::Tween& TweenMoveTowardsTransform(core::Transform& target, const core::Transform& toFollow,
                                       float seconds);

}  // namespace ui
