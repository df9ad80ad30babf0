#pragma once

#include "match/simulation/trajectory/i_ball_trajectory.h"
#include "match/simulation/trajectory/segment_trajectory.h"

namespace match {

// The flight of a ball that touches nothing but the ground. The ball comes to rest at its sixth bounce at the
// latest. Not thread-safe: each stretch between bounces is computed on first use.
class BallTrajectory final : public IBallTrajectory {
 public:
  BallTrajectory(core::Vector3 initialPosition, core::Vector3 initialVelocity, core::Vector3 restitution,
                 std::shared_ptr<const WorldConstants> constants,
                 std::shared_ptr<const ITrajectoryMath> math);

  static core::Vector3 GetBounceVelocity(core::Vector3 justBeforeLanding, core::Vector3 restitution) {
    return {justBeforeLanding.x * restitution.x, -(restitution.y * justBeforeLanding.y),
            justBeforeLanding.z * restitution.z};
  }

  core::Vector3 TerminalVelocity() const override { return _constants->TerminalVelocity; }
  BallMotion PositionAndVelocityAtTime(float time) const override;
  core::Vector3 PositionAtTime(float time) const override;
  core::Vector3 VelocityAtTime(float time) const override;
  float TimeTillNthBounce(int bounce) const override;
  int BouncesTillTime(float time) const override;
  float TimeTillBallOutOfGame() const override;

  // Returns the stretch that starts at a bounce, or null if the ball is at rest by then.
  const SegmentTrajectory* SegmentAfterBounce(int bounce) const;
  const WorldConstants& Constants() const { return *_constants; }
  const ITrajectoryMath& Math() const { return *_math; }
  // Returns the flight of the same ball after another launch.
  BallTrajectory LaunchedFrom(core::Vector3 position, core::Vector3 velocity) const {
    return BallTrajectory(position, velocity, _restitution, _constants, _math);
  }

 private:
  static constexpr int kMaxSegments = 6;

  void Solve(core::Vector3 position, core::Vector3 velocity) const;
  const SegmentTrajectory* Find(float time, float& timeInSegment) const;  // null once the ball rests
  core::Vector3 BounceVelocityOf(const SegmentTrajectory& segment) const {
    return GetBounceVelocity(segment.VelocityJustBeforeLanding(), _restitution);
  }

  core::Vector3 _restitution;
  std::shared_ptr<const WorldConstants> _constants;
  std::shared_ptr<const ITrajectoryMath> _math;
  bool _neverMoves = false;

  mutable std::array<SegmentTrajectory, kMaxSegments> _segments;
  mutable std::array<float, kMaxSegments> _ends;  // since the launch
  mutable int _solved = 0;
  mutable bool _atRest = false;         // after the last solved segment
  mutable core::Vector3 _nextVelocity;  // after the bounce that ends that segment
  mutable core::Vector3 _stopPosition;
};

}  // namespace match
