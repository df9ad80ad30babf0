#pragma once

#include "engine/core/curve.h"
#include "engine/core/enumeration.h"
#include "engine/core/gradient.h"
#include "engine/core/vector.h"
#include "ui/kit/fx/fx_effect.h"

// The effects that players know. Curves run over a share from 0 to 1 of the time; where nothing
// is clamped they may swing beyond the end.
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

// A box covers the object, which stands there when the box goes away.
struct FxBoxRevealEffect : FxEffect {
  RevealDirection Direction = RevealDirection::LeftToRight;
  core::Color BoxColor;
  core::Curve EaseCurve = StraightCurve();
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

// Between two gradients, the share that is gone of the way from one to the other.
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

// From the action's origin to its target, both places within the same parent.
struct FxMoveTowardsEffect : FxEffect {
  core::Curve EaseCurve = StraightCurve();
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};
struct FxMoveTowardsWithCurveEffect : FxEffect {
  core::Curve EaseCurve = StraightCurve();
  float ControlPointX = 0, ControlPointY = 0;  // shares of the way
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

// The object comes out of a light.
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
  bool AbsoluteValues = false;  // otherwise shares of its own size
  core::Curve EaseCurve = StraightCurve();
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

ENUM(SlideMode, int32_t, TopToBottom, BottomToTop, LeftToRight, RightToLeft)

// In from outside the screen.
struct FxSlideEffect : FxEffect {
  SlideMode Mode = SlideMode::TopToBottom;
  core::Curve EaseCurve = StraightCurve();
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};
// In from beside its place, by its own size.
struct FxWheelEffect : FxEffect {
  SlideMode Mode = SlideMode::TopToBottom;
  core::Curve EaseCurve = StraightCurve();
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

// Several at once, in this order.
struct FxTimelineEffect : FxEffect {
  std::vector<std::shared_ptr<const FxEffect>> Effects;
  std::unique_ptr<IFxImplementation> GetImplementation() const override;
};

}  // namespace ui
