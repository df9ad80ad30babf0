/*
 * Builds a flight once and then answers questions about it. The constructor launches a plain
 * trajectory and has CrossNetFinder time its way to the net. If the ball arrives there without
 * clearing, a trajectory that goes on from the net with RealisticLetMath's velocity takes its
 * place. CrossNet and FreezeTimeForReceivePosition compute their results on demand and cache them.
 */
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

#include "match/simulation/trajectory/cross_net_finder.h"
#include "match/simulation/trajectory/net_hit_ball_trajectory.h"

namespace match {

using core::Vector3;

NewRudaraBallTrajectory::NewRudaraBallTrajectory(float netHeight, Vector3 initialPosition,
                                                 Vector3 initialVelocity, Vector3 restitution,
                                                 BallParameters ball, LetCollisionParameters collision,
                                                 std::shared_ptr<const WorldConstants> constants,
                                                 std::shared_ptr<const ITrajectoryMath> math,
                                                 core::Rect netMeshBounds)
    : _math(math) {
  BallTrajectory flight(initialPosition, initialVelocity, restitution, std::move(constants), std::move(math));
  const CrossNetFinder net(netHeight, ball.radius, flight);
  _crossNetTime = net.CrossNetTime();
  _clearsNet = net.ClearsNet();
  if (!_clearsNet && std::isfinite(_crossNetTime)) {
    const RealisticLetMath let(netHeight, ball, collision, flight, _crossNetTime);
    _collision = BallNetCollision{let.GetCollision()};
    _isLet = let.WillLet();
    // std::move only casts here: the flight is moved from inside make_unique, after `let` has
    // given the launch velocity.
    _trajectory =
        std::make_unique<NetHitBallTrajectory>(_crossNetTime, std::move(flight), let.GetLetLaunchVelocity());
  } else {
    _trajectory = std::make_unique<BallTrajectory>(std::move(flight));
  }
  // Needs _trajectory to be set. At exactly _crossNetTime, a NetHitBallTrajectory still answers
  // from the flight before the net.
  const Vector3 atNet = PositionAtTime(_crossNetTime);
  _collidesNetMesh = netMeshBounds.Contains({atNet.x, atNet.y});
}

bool NewRudaraBallTrajectory::CrossNet() const {
  if (!_crossNet) {
    // A let crosses if its launch and its first bounce have z of opposite signs: −11 and 3 give
    // −33.
    _crossNet = _clearsNet || (_isLet && BouncePosition(1).z * PositionAtTime(0).z < 0);
  }
  return *_crossNet;
}

bool NewRudaraBallTrajectory::IsNet() const {
  return !_clearsNet && _collidesNetMesh && TimeTillNthBounce(1) > _crossNetTime;
}

PlaneBasis NewRudaraBallTrajectory::Plane(float time) const {
  return _math->SetBitangentOrthonormalAxis(TerminalVelocity(), VelocityAtTime(time));
}

float NewRudaraBallTrajectory::TimeAtPosition(Vector3 position, float from, float to, float maxDifference,
                                              int maxIterations) const {
  float depth = PositionAtTime(from).z, middle = 0;
  for (int i = 0; i < std::max(maxIterations, 1); ++i) {
    middle = (to + from) * 0.5f;
    const float there = PositionAtTime(middle).z;
    if (std::abs(there - position.z) < maxDifference) break;
    // Needs z to move one way only between the two times. With z = −10 + 5t, times 0 to 4 and
    // target 5, the first middle, 2, gives z = 0, which lies between −10 and 5. So `from` becomes
    // 2, and the next middle, 3, is the answer.
    const bool notYet = there > position.z ? there < depth : there > depth;
    if (notYet) {
      from = middle;
      depth = there;
    } else {
      to = middle;
    }
  }
  return middle;
}

float NewRudaraBallTrajectory::FreezeTimeForReceivePosition(float z, float maxTimeToLand) const {
  if (std::abs(z - _freezeDepth) <= 0.001f) return _freezeTime;
  // x and y can stay zero because TimeAtPosition compares only z.
  _freezeTime = TimeAtPosition({0, 0, z}, 0, maxTimeToLand, 0.01f, 16);
  _freezeDepth = z;
  return _freezeTime;
}

}  // namespace match
