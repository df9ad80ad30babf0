#pragma once

#include "engine/core/object.h"
#include "engine/core/vector.h"

// The short texts of a match, as its systems ask for them.

namespace presentation {

// The umpire's calls.
class IRefereeMessageView {
 public:
  virtual ~IRefereeMessageView() = default;
  virtual void PointAt(core::Vector3) {}  // the next call is about a ball that bounced there
  virtual void PlayInAnimation() = 0;
  virtual void PlayOutAnimation() = 0;
  virtual void PlayMissAnimation() = 0;
  virtual void PlayFaultAnimation() = 0;
  virtual void PlayNetAnimation() = 0;
  virtual void PlayLetAnimation() = 0;
};

// Names the stroke that a player has just begun, with a "+" when a skill helps it.
class IStrokeTypeIndicatorView {
 public:
  virtual ~IStrokeTypeIndicatorView() = default;
  virtual void PlayVolleyAnimation(bool hasSkill) = 0;
  virtual void PlayBackhandAnimation(bool hasSkill) = 0;
  virtual void PlayForehandAnimation(bool hasSkill) = 0;
  virtual void PlayServeAnimation(bool hasSkill) = 0;
  virtual void PlayServeAnimation(bool hasSkill, int32_t swipePercent) = 0;
  virtual void PlayLuckyAnimation() = 0;
  virtual void PlayTopspinAnimation() = 0;
  virtual void PlayBackspinAnimation() = 0;

  // How a free kick ended.
  virtual void PlayGoalAnimation() = 0;
  virtual void PlayOnTargetAnimation() = 0;
  virtual void PlayMissAnimation() = 0;
  virtual void PlayBlockedAnimation() = 0;

  // How a ball at the bullseye ended. PlayMissAnimation shows clear misses there, too.
  virtual void PlayScoreAnimation(int32_t points, bool isBest) = 0;
  virtual void PlayAlmostAnimation() = 0;
};

// Names what a player's strings did for the stroke.
class IStringSkillIndicatorView {
 public:
  virtual ~IStringSkillIndicatorView() = default;
  virtual void PlayQuickCatchAnimation() = 0;
  virtual void PlayLongCatchAnimation() = 0;
  virtual void PlayCritical() = 0;
  virtual void PlayBackhandCatchAnimation() = 0;
  virtual void PlayForehandCatchAnimation() = 0;
  virtual void PlayVolleyCatchAnimation() = 0;
  virtual void PlayServeCatchAnimation() = 0;
};

// A hint that disappears by itself.
class IGameplayShortLivedMessageViewController {
 public:
  virtual ~IGameplayShortLivedMessageViewController() = default;
  virtual float AnimationTime() const = 0;  // seconds
  virtual void DestroyView() = 0;
};

}  // namespace presentation
