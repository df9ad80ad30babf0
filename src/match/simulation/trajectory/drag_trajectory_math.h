/*
 * Holds the part of the trajectory math that does not depend on which drag model is used, marked
 * final so that the models cannot replace it. The landing time search calls back into operations
 * that this class leaves to the models, such as the initial velocity and the net crossing time.
 * BisectTime is a template in the header so that other searches can use it too.
 */
#pragma once

#include "match/simulation/trajectory/trajectory_math.h"

namespace match {

// What both drag models have in common.
class DragTrajectoryMath : public ITrajectoryMath {
 public:
  float GetXAxisIntersectionX(Vector3 strokeDirection, Vector3 ballPosition) const final;
  float CalculateMinTimeToLandToReachTarget(const WorldConstants& constants, Vector3 initialPosition,
                                            Vector3 targetPosition, float netHeight, float ballRadius,
                                            float maxTimeToLand) const final;
  PlaneBasis SetBitangentOrthonormalAxis(Vector3 terminalVelocity, Vector3 initialVelocity) const final;
  // Takes the direction from the way to the target instead of from a velocity.
  PlaneBasis SetBitangentOrthonormalAxis(Vector3 terminalVelocity, Vector3 initialPosition,
                                         Vector3 targetPosition) const;
  float TimeToReachXInPrincipalSpace(const WorldConstants& constants, float velocityX, float x) const final;
  // The height returned is relative to the point from which x is measured.
  float YPositionAtXPositionPrincipalSpace(const WorldConstants& constants, float x, float velocityX,
                                           float velocityY) const final;
  Vector2 WorldToPrincipalPosition(Vector3 position, Vector3 initialPosition,
                                   const PlaneBasis& plane) const final;
  Vector3 PrincipalToWorldPosition(Vector3 initialPosition, float x, float y,
                                   const PlaneBasis& plane) const final;
  Vector2 WorldToPrincipalVelocity(Vector3 velocity, const PlaneBasis& plane) const final;
};

// Searches [0.01, high] for a time by bisection, in 16 steps. `tooShort` returns true for times below the one
// searched for.
template <class TooShort>
float BisectTime(float high, TooShort tooShort) {
  float low = 0.01f, middle = 0;
  for (int i = 0; i < 16; ++i) {
    // Each step halves the range, so 16 steps narrow [0.01, 2.01] to about 0.00003. This only
    // works if `tooShort` changes from true to false once as the time grows.
    middle = (high + low) * 0.5f;
    (tooShort(middle) ? low : high) = middle;
  }
  return middle;
}

}  // namespace match
