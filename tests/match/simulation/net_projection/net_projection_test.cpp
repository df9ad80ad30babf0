#include "match/simulation/net_projection/net_projection.h"

#include "match/simulation/match_world.h"
#include "match/simulation/trajectory/linear_drag_trajectory_math.h"

namespace match::testing {
namespace {

using core::Vector2;
using core::Vector3;

TEST(GroundArea, KeepsHolesAndCrossingOutlines) {
  const auto square = [](float half) {
    return GroundArea::Contour{{-half, -half}, {-half, half}, {half, half}, {half, -half}};
  };
  const auto inside = [](std::vector<GroundArea::Contour> outlines) {
    return GroundArea::Inside(outlines).Size();
  };
  EXPECT_FLOAT_EQ(inside({square(2)}), 16);
  EXPECT_FLOAT_EQ(inside({square(2), square(1)}), 4);
  EXPECT_FLOAT_EQ(GroundArea::InsideExcept(std::array{square(2)}, square(1)).Size(), 12);
  EXPECT_FLOAT_EQ(inside({square(1), {{5, 0}, {6, 0}, {6, 1}}}), 0);
  // An hourglass, and a square on its corner that cuts into another.
  EXPECT_FLOAT_EQ(inside({{{-1, -1}, {1, -1}, {-1, 1}, {1, 1}}}), 2);
  EXPECT_FLOAT_EQ(inside({square(1), {{0, -1}, {2, 1}, {0, 3}, {-2, 1}}}), 3);
}

// Compares the projection's areas with flights to a grid of targets.
TEST(NetProjection, CoversTheTargetsThatTheNetKeepsAway) {
  const MatchWorld world{};
  const WorldConstants& constants = *world.config->WorldConstants;
  const RudaraCourtProperties& court = *world.config->Court;
  const LinearDragTrajectoryMath math;
  constexpr float kRadius = 2.4f;

  struct Case {
    const char* name;
    Vector3 strokePoint, target;
    float timeToLand;
  };
  const Case cases[] = {{"from above the net", {1, 1.6f, -11}, {-2, 0, 7}, 0.6f},
                        {"from below", {1, 0.5f, -11}, {-2, 0, 9}, 0.8f},
                        {"from its height", {1, 0.98f, -11}, {-2, 0, 9}, 0.7f},
                        {"from the other half", {-1, 0.5f, 11}, {2, 0, -9}, 0.8f},
                        {"far too fast", {1, 0.5f, -11}, {-2, 0, 9}, 0.5f},
                        {"safe", {1, 1, -11}, {-2, 0, 9}, 1.3f}};
  for (const Case& c : cases) {
    const HalfCourtSide half = c.strokePoint.z < 0 ? HalfCourtSide::Negative : HalfCourtSide::Positive;
    const core::Rect& inbounds = court.GetRallyInboundsRect(half);
    float valid = 0, kept = 0;
    constexpr float kStep = 0.04f;
    for (float x = -kRadius; x <= kRadius; x += kStep)
      for (float z = -kRadius; z <= kRadius; z += kStep) {
        const Vector3 target = c.target + Vector3{x, 0, z};
        if (x * x + z * z > kRadius * kRadius || !inbounds.Contains({target.x, target.z})) continue;
        const Vector3 velocity =
            math.GetWorldSpaceInitialVelocity(constants, c.strokePoint, target, c.timeToLand);
        const float netTime = math.NetCrossTime(constants, c.strokePoint, velocity);
        const Vector3 atNet =
            math.WorldSpacePositionAtTime(constants, c.strokePoint, velocity, netTime, false);
        valid += kStep * kStep;
        if (atNet.y < court.GetExpandedNetHeight(atNet.x) + 0.034f) kept += kStep * kStep;
      }
    const NetProjection projection(c.strokePoint, c.target, inbounds, c.timeToLand, constants, court);
    EXPECT_NEAR(projection.ValidArea(kRadius).Size(), valid, 0.35f) << c.name;
    EXPECT_NEAR(projection.NetArea(kRadius).Size(), kept, 0.35f) << c.name;
  }
}

}  // namespace
}  // namespace match::testing
