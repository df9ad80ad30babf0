/*
 * Holds the flight models to their own promises: a launch computed for a target and time must land
 * there then, and velocity must be the slope of position. Most checks run a result back through
 * another function of the same model, so changing one formula without its counterpart shows up
 * here. The quadratic and linear models share these checks, while the reference stroke pins the
 * quadratic one to fixed numbers.
 */
#include <gtest/gtest.h>

#include "flight.h"
#include "match/simulation/trajectory/linear_drag_trajectory_math.h"
#include "match/simulation/trajectory/null_trajectory_math.h"

using namespace match;
using core::Vector3;
using match::testing::kMath;

namespace {
const auto constants = match::testing::HardCourt();

void ExpectNear(Vector3 a, Vector3 b, float tolerance) {
  EXPECT_LE(core::Distance(a, b), tolerance) << ToString(a) << " is not " << ToString(b);
}
}  // namespace

TEST(TrajectoryMath, ReferenceStrokes) {
  struct {
    const char* name;
    Vector3 from, to, velocity;
    float time, aboveNet;
  } const cases[] = {
      {"serve", {1, 2.7f, -12.2f}, {-1.99f, 0, 4.92f}, {-3.25f, 2.18f, 18.65f}, 1.010f, 0.88f},
  };
  for (const auto& [name, from, to, expected, time, aboveNet] : cases) {
    // Goes from target and time to a velocity, then from that velocity back to time and target,
    // and finally to the height at the net.
    const Vector3 velocity = kMath->GetWorldSpaceInitialVelocity(*constants, from, to, time);
    ExpectNear(velocity, expected, 0.02f);
    const ShotData shot = kMath->GivenInitialVelocitySetupShotData(*constants, from, velocity, 2);
    EXPECT_NEAR(shot.timeToLand, time, 1e-3) << name;
    ExpectNear(shot.targetPosition, to, 0.02f);
    const float netTime = kMath->NetCrossTime(*constants, from, velocity);
    const Vector3 atNet = kMath->WorldSpacePositionAtTime(*constants, from, velocity, netTime, true);
    EXPECT_NEAR(atNet.z, 0, 1e-4);
    // The height is measured from the tape where the ball crosses, as the net is higher away from
    // the middle.
    EXPECT_NEAR(atNet.y - match::testing::NetHeight(atNet.x), aboveNet, 0.01) << name;
  }
}

// Both models, from a hard serve down to a ball that hardly moves over the ground.
TEST(TrajectoryMath, VelocityIsTheChangeOfPosition) {
  const LinearDragTrajectoryMath linear;
  // The casts give both pointers one type, without which the braced list could not be deduced.
  for (const ITrajectoryMath* math :
       {static_cast<const ITrajectoryMath*>(kMath.get()), static_cast<const ITrajectoryMath*>(&linear)}) {
    for (const float speed : {40.f, 8.f, 0.3f, 1e-3f, 2e-5f, 0.f}) {
      // (0.6, 0.8) has length 1, so `speed` is exactly the speed over the ground. At 0 the ball
      // has no horizontal direction at all, and the result must still be finite.
      const Vector3 velocity{speed * 0.6f, 6, speed * 0.8f};
      for (const float time : {0.f, 0.4f, 1.2f}) {
        const float h = 0.01f;
        // A central difference over 0.02 s. At time 0 it asks for a position before the launch, so
        // the formulas must hold for slightly negative times, too.
        const Vector3 before =
            math->WorldSpacePositionAtTime(*constants, {0, 2, 0}, velocity, time - h, false);
        const Vector3 after =
            math->WorldSpacePositionAtTime(*constants, {0, 2, 0}, velocity, time + h, false);
        ExpectNear((after - before) / (2 * h), math->WorldSpaceVelocityAtTime(*constants, velocity, time),
                   0.01f);
      }
    }
  }
}

TEST(TrajectoryMath, LaunchesReachTheirTarget) {
  const LinearDragTrajectoryMath linear;
  for (const ITrajectoryMath* math :
       {static_cast<const ITrajectoryMath*>(kMath.get()), static_cast<const ITrajectoryMath*>(&linear)}) {
    // The targets come ever closer: across the court, 2 cm away, and straight below the start,
    // where there is no horizontal distance to divide by.
    for (const Vector3 target : {Vector3{-3, 0, 11}, Vector3{1.02f, 0, -12}, Vector3{1, 0, -12}}) {
      const Vector3 from{1, 1, -12};
      const Vector3 velocity = math->GetWorldSpaceInitialVelocity(*constants, from, target, 1.3f);
      const ShotData shot = math->GivenInitialVelocitySetupShotData(*constants, from, velocity, 2);
      EXPECT_NEAR(shot.timeToLand, 1.3f, 1e-3);
      ExpectNear(shot.targetPosition, target, 0.02f);
    }
  }
}

TEST(TrajectoryMath, FastestFlightJustClearsTheNet) {
  const LinearDragTrajectoryMath linear;
  for (const ITrajectoryMath* math :
       {static_cast<const ITrajectoryMath*>(kMath.get()), static_cast<const ITrajectoryMath*>(&linear)}) {
    const Vector3 from{0, 0.8f, -11}, target{2, 0, 10};
    const float time = math->CalculateMinTimeToLandToReachTarget(*constants, from, target, 1, 0.034f, 2);
    const Vector3 velocity = math->GetWorldSpaceInitialVelocity(*constants, from, target, time);
    const float netTime = math->NetCrossTime(*constants, from, velocity);
    // The flight crosses near x = 1.05, where the tape is at about 0.947, so the fastest launch
    // passes roughly 6 cm above it.
    EXPECT_NEAR(math->WorldSpacePositionAtTime(*constants, from, velocity, netTime, true).y, 1.005f, 1e-3);
  }
}

TEST(TrajectoryMath, StrokeAlongTheNetNeverMeetsIt) {
  // Without movement along z there is no crossing, and Launch relies on this infinite value to
  // leave out the net.
  EXPECT_EQ(kMath->GetXAxisIntersectionX({1, 0, 0}, {0, 1, -5}), -INFINITY);
  // 4 m at 2 m/s takes 2 s, in which x goes from 3 to 5.
  EXPECT_FLOAT_EQ(kMath->GetXAxisIntersectionX({1, 0, 2}, {3, 1, -4}), 5);
  EXPECT_THROW(NullTrajectoryMath().GetXAxisIntersectionX({}, {}), core::InvalidOperation);
}
