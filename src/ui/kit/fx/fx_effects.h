#pragma once

#include "engine/core/curve.h"
#include "engine/core/enumeration.h"
#include "engine/core/gradient.h"
#include "engine/core/vector.h"
#include "ui/kit/fx/fx_effect.h"

// The effects for FxActionPlayer and FxTrack. Curves map the elapsed share of the time, from 0 to 1, to
// progress. Where progress isn't clamped, it may overshoot the end.
namespace ui {

inline const core::Curve& StraightCurve() {
  static const core::Curve curve = core::Curve::Linear({{0, 0}, {1, 1}});
  return curve;
}

struct FxActiveEffect : FxEffect {
  bool active = true;
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

struct FxAlphaEffect : FxEffect {
  float StartAlpha = 0, FinalAlpha = 1;
  core::Curve EaseCurve = StraightCurve();
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

ENUM(RevealDirection, int32_t, LeftToRight, RightToLeft)

// A box covers the hidden object, which is visible when the box goes away.
struct FxBoxRevealEffect : FxEffect {
  RevealDirection Direction = RevealDirection::LeftToRight;
  core::Color BoxColor;
  core::Curve EaseCurve = StraightCurve();
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

// Blends two gradients: a `blend` of 0 gives `min`, 1 gives `max`.
struct MinMaxGradient {
  core::Gradient min, max;
  core::Color Evaluate(float time, float blend) const {
    return Lerp(min.Evaluate(time), max.Evaluate(time), blend);
  }
};
ENUM(BlendMode, int32_t, Mix, Add, Multiply, AlphaOnly)

struct FxColorEffect : FxEffect {
  MinMaxGradient ColorGradient;
  BlendMode Blend = BlendMode::Mix;
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

// Calls the action's start event.
struct FxEventStartEffect : FxEffect {
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

struct FxMoveEffect : FxEffect {
  core::Vector3 DeltaPosition;
  core::Curve EaseCurve = StraightCurve();
  bool Clamped = false;
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

// Moves the object from the action's origin to its target. All three must have the same parent.
struct FxMoveTowardsEffect : FxEffect {
  core::Curve EaseCurve = StraightCurve();
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};
struct FxMoveTowardsWithCurveEffect : FxEffect {
  core::Curve EaseCurve = StraightCurve();
  float ControlPointX = 0, ControlPointY = 0;  // from 0 at the origin to 1 at the target
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

struct FxRotateEffect : FxEffect {
  core::Vector3 EulerAngles;
  core::Curve RotationCurveX = StraightCurve(), RotationCurveY = StraightCurve(),
              RotationCurveZ = StraightCurve();
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

struct FxScaleEffect : FxEffect {
  core::Vector3 StartScale, FinalScale = core::Vector3::One;
  core::Curve EaseCurve = StraightCurve();
  bool Clamp = true;
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

// The object appears out of a light of RectColor.
struct FxShineEffect : FxEffect {
  core::Color RectColor;
  core::Curve EaseCurve = StraightCurve();
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

struct FxSizeEffect : FxEffect {
  bool AffectWidth = true;
  float StartWidth = 0, FinalWidth = 1;
  bool AffectHeight = true;
  float StartHeight = 0, FinalHeight = 1;
  bool AbsoluteValues = false;  // false: shares of the object's own size
  core::Curve EaseCurve = StraightCurve();
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

ENUM(SlideMode, int32_t, TopToBottom, BottomToTop, LeftToRight, RightToLeft)

// Slides the object in from outside the screen.
struct FxSlideEffect : FxEffect {
  SlideMode Mode = SlideMode::TopToBottom;
  core::Curve EaseCurve = StraightCurve();
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};
// Moves the object in from beside its place, by its own width or height.
struct FxWheelEffect : FxEffect {
  SlideMode Mode = SlideMode::TopToBottom;
  core::Curve EaseCurve = StraightCurve();
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

// Plays several effects at once, applied in this order.
struct FxTimelineEffect : FxEffect {
  std::vector<std::shared_ptr<const FxEffect>> Effects;
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

}  // namespace ui
