#pragma once

#include "match/simulation/trajectory/world_constants.h"

namespace match {

// The vertical plane of a flight: x along the ground, y up. Functions call its coordinates "principal".
struct PlaneBasis {
  core::Vector3 xAxis, yAxis;
};

struct ShotData {
  float timeToLand = 0;
  core::Vector3 targetPosition;
};

// A ball's flight from its launch to the ground, in closed form: client and server never add up steps, so
// they get the same numbers for any time. The net stands in the plane z = 0.
class ITrajectoryMath {
 public:
  using Vector2 = core::Vector2;
  using Vector3 = core::Vector3;

  virtual ~ITrajectoryMath() = default;

  // With clampOnGround, heights below 1 mm become 0.
  virtual Vector3 WorldSpacePositionAtTime(const WorldConstants& constants, Vector3 initialPosition,
                                           Vector3 initialVelocity, float time, bool clampOnGround) const = 0;
  virtual Vector3 WorldSpaceVelocityAtTime(const WorldConstants& constants, Vector3 initialVelocity,
                                           float time) const = 0;
  // Returns the launch velocity with which the ball reaches the target after timeToLand.
  virtual Vector3 GetWorldSpaceInitialVelocity(const WorldConstants& constants, Vector3 initialPosition,
                                               Vector3 targetPosition, float timeToLand) const = 0;
  // Seconds until the ball reaches the net's plane.
  virtual float NetCrossTime(const WorldConstants& constants, Vector3 initialPosition,
                             Vector3 initialVelocity) const = 0;
  // Returns the x at which a stroke's line crosses the net's line.
  virtual float GetXAxisIntersectionX(Vector3 strokeDirection, Vector3 ballPosition) const = 0;
  virtual bool ShotClearsNetWorldSpace(const WorldConstants& constants, Vector3 initialPosition,
                                       float netTime, float netHeight, Vector3 initialVelocity) const = 0;
  // Returns the time to land of the fastest flight to the target that clears the net.
  virtual float CalculateMinTimeToLandToReachTarget(const WorldConstants& constants, Vector3 initialPosition,
                                                    Vector3 targetPosition, float netHeight, float ballRadius,
                                                    float maxTimeToLand) const = 0;
  virtual PlaneBasis SetBitangentOrthonormalAxis(Vector3 terminalVelocity, Vector3 initialVelocity) const = 0;
  virtual float TimeToReachXInPrincipalSpace(const WorldConstants& constants, float velocityX,
                                             float x) const = 0;
  virtual float YPositionAtXPositionPrincipalSpace(const WorldConstants& constants, float x, float velocityX,
                                                   float velocityY) const = 0;
  virtual Vector2 WorldToPrincipalPosition(Vector3 position, Vector3 initialPosition,
                                           const PlaneBasis& plane) const = 0;
  virtual Vector3 PrincipalToWorldPosition(Vector3 initialPosition, float x, float y,
                                           const PlaneBasis& plane) const = 0;
  virtual Vector2 WorldToPrincipalVelocity(Vector3 velocity, const PlaneBasis& plane) const = 0;
  virtual ShotData GivenInitialVelocitySetupShotData(const WorldConstants& constants, Vector3 initialPosition,
                                                     Vector3 initialVelocity, float maxTimeToLand) const = 0;
};

}  // namespace match
