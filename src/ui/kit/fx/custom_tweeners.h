#pragma once

#include "engine/core/tween.h"
#include "engine/ui/image.h"

// Tweens of what widgets have beyond their place. Each belongs to what it changes and ends with it.
namespace ui {

// How a rectangle stands: to be applied at once, or to be moved to.
struct RectTarget {
  core::Vector2 AnchorMin{0.5f, 0.5f}, AnchorMax{0.5f, 0.5f}, OffsetMin, OffsetMax;
  core::Quaternion LocalRotation;

  // With its middle at a place seen from its parent's.
  static RectTarget Around(core::Vector2 place, core::Vector2 size, float degrees = 0);
  void ApplyTo(RectTransform& rect) const;
};

core::Tween& TweenAnchorMin(RectTransform& rect, core::Vector2 to, float seconds);
core::Tween& TweenAnchorMax(RectTransform& rect, core::Vector2 to, float seconds);
// Snapping: it stands at whole units only, also at the end.
core::Tween& TweenOffsetMin(RectTransform& rect, core::Vector2 to, float seconds, bool snapping = false);
core::Tween& TweenOffsetMax(RectTransform& rect, core::Vector2 to, float seconds, bool snapping = false);
core::Tween& DoTransform(RectTransform& rect, const RectTarget& to, float seconds,
                         core::Ease ease = core::Ease::OutQuad, bool snapping = false);

// The colours of a panel, from its top to its bottom.
struct SimpleGradient {
  core::Color TopColor, BottomColor;
  void ApplyTo(Image& panel) const;
  core::Tween& TweenToSequence(Image& panel, float seconds, core::Ease ease = core::Ease::OutQuad) const;
};
core::Tween& TweenStartColor(Image& panel, core::Color to, float seconds);
core::Tween& TweenEndColor(Image& panel, core::Color to, float seconds);

// To wherever the other one is by then. When that is gone, it is back where it began.
core::Tween& TweenMoveTowardsTransform(core::Transform& target, const core::Transform& toFollow,
                                       float seconds);

}  // namespace ui
