/*
 * Shares one set of court, net and drag model between the trajectory tests, so that their numbers
 * can be compared.
 */
#pragma once

#include "match/simulation/trajectory/net_slab.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "match/simulation/trajectory/quadratic_drag_trajectory_math.h"

// A hard court with its net, and flights over it.
namespace match::testing {

inline const auto kMath = std::make_shared<const QuadraticDragTrajectoryMath>();
inline const core::Vector3 kHardCourt{0.7f, 0.6f, 0.7f};
inline const core::Rect kNetMesh{-5.03f, 0, 10.06f, 1.07f};

inline std::shared_ptr<const WorldConstants> HardCourt() {
  auto constants = std::make_shared<WorldConstants>(-9.8f, core::Vector3{0, -30, 0});
  constants->Net = std::make_shared<NetSlab>(0.914f, 1.07f, 5.03f, 0.05f);
  return constants;
}

// Rises evenly from the middle to the posts: at x = 2.515 it is 0.992.
inline float NetHeight(float x) { return 0.914f + std::abs(x) * (1.07f - 0.914f) / 5.03f; }

// The net height is taken where the flight crosses z = 0. Beyond the posts, or at the infinite x
// of a flight that never crosses, it is 0.
inline NewRudaraBallTrajectory Launch(core::Vector3 position, core::Vector3 velocity) {
  const float x = kMath->GetXAxisIntersectionX(velocity, position);
  return NewRudaraBallTrajectory(std::abs(x) <= 5.03f ? NetHeight(x) : 0, position, velocity, kHardCourt,
                                 {0.034f, 1}, {0.1f, 0.5f}, HardCourt(), kMath, kNetMesh);
}

}  // namespace match::testing
