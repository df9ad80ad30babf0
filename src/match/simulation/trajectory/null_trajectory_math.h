/*
 * Implements the trajectory interface without any mathematics, so that code which must be given an
 * ITrajectoryMath can hold a real object instead of a null pointer. Each override hands over to
 * Fail, so a call by mistake ends in an exception at once rather than in a made-up number that
 * spreads through a simulation. The class keeps no state, and a pure virtual function added to the
 * interface needs such an override here too.
 */
#pragma once

#include "engine/core/error.h"
#include "match/simulation/trajectory/trajectory_math.h"

namespace match {

// For configurations outside of matches, where no ball ever flies. All functions throw.
class NullTrajectoryMath final : public ITrajectoryMath {
 public:
  Vector3 WorldSpacePositionAtTime(const WorldConstants&, Vector3, Vector3, float, bool) const override {
    Fail();
  }
  Vector3 WorldSpaceVelocityAtTime(const WorldConstants&, Vector3, float) const override { Fail(); }
  Vector3 GetWorldSpaceInitialVelocity(const WorldConstants&, Vector3, Vector3, float) const override {
    Fail();
  }
  float NetCrossTime(const WorldConstants&, Vector3, Vector3) const override { Fail(); }
  float GetXAxisIntersectionX(Vector3, Vector3) const override { Fail(); }
  bool ShotClearsNetWorldSpace(const WorldConstants&, Vector3, float, float, Vector3) const override {
    Fail();
  }
  float CalculateMinTimeToLandToReachTarget(const WorldConstants&, Vector3, Vector3, float, float,
                                            float) const override {
    Fail();
  }
  PlaneBasis SetBitangentOrthonormalAxis(Vector3, Vector3) const override { Fail(); }
  float TimeToReachXInPrincipalSpace(const WorldConstants&, float, float) const override { Fail(); }
  float YPositionAtXPositionPrincipalSpace(const WorldConstants&, float, float, float) const override {
    Fail();
  }
  Vector2 WorldToPrincipalPosition(Vector3, Vector3, const PlaneBasis&) const override { Fail(); }
  Vector3 PrincipalToWorldPosition(Vector3, float, float, const PlaneBasis&) const override { Fail(); }
  Vector2 WorldToPrincipalVelocity(Vector3, const PlaneBasis&) const override { Fail(); }
  ShotData GivenInitialVelocitySetupShotData(const WorldConstants&, Vector3, Vector3, float) const override {
    Fail();
  }

 private:
  // [[noreturn]] tells the compiler that control doesn't come back, so overrides that promise a
  // value need no return statement and raise no warning about it.
  [[noreturn]] static void Fail() {
    throw core::InvalidOperation("This configuration belongs to no match: it can't compute a ball's flight.");
  }
};

}  // namespace match
