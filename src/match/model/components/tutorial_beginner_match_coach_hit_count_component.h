/*
 * Lets the coach return balls until HitCount reaches MaxHitCount; at 0 of 0 he returns none.
 */
#pragma once

namespace match {

struct TutorialBeginnerMatchCoachHitCountComponent {
  int32_t HitCount = 0;
  int32_t MaxHitCount = 0;

  bool ShouldCoachReturnBall() const { return HitCount < MaxHitCount; }
};

}  // namespace match
