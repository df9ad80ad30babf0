/*
 * Builds a flight as a chain of segments, each starting where the last one landed, with the
 * velocity left after the bounce. The constructor solves the first segment, and SegmentAfterBounce
 * adds more when a query reaches that far. Queries by time go through Find, which compares the
 * time with the cumulative ends in _ends. Once the ball rests, they answer with _stopPosition and
 * zero velocity.
 */
#include "match/simulation/trajectory/ball_trajectory.h"

namespace match {
namespace {

using core::Vector3;

constexpr float kRestHeight = 0.01f;

bool Moves(Vector3 position, Vector3 velocity) {
  // The speed is compared squared, so the limit of 0.01 means a speed of 0.1.
  return position.y > kRestHeight || velocity.SqrMagnitude() > 0.01f;
}
Vector3 Resting(Vector3 position) { return {position.x, kRestHeight, position.z}; }

}  // namespace

BallTrajectory::BallTrajectory(Vector3 initialPosition, Vector3 initialVelocity, Vector3 restitution,
                               std::shared_ptr<const WorldConstants> constants,
                               std::shared_ptr<const ITrajectoryMath> math)
    : _restitution(restitution), _constants(std::move(constants)), _math(std::move(math)) {
  Solve(initialPosition, initialVelocity);
  // The first segment is solved even for a ball that never moves, because the bounce times read
  // it. The stop position then has to be set again, from the start instead of the landing.
  _neverMoves = !Moves(initialPosition, initialVelocity);
  if (_neverMoves) _stopPosition = Resting(initialPosition);
}

void BallTrajectory::Solve(Vector3 position, Vector3 velocity) const {
  const size_t i = static_cast<size_t>(_solved++);
  _segments[i] = SegmentTrajectory(position, velocity, _constants->MaxTimeToLand, *_constants, *_math);
  // Ends count from the launch: segments of 1.0 and 0.6 seconds give 1.0 and 1.6.
  _ends[i] = (i > 0 ? _ends[i - 1] : 0) + _segments[i].TimeToLand();
  const Vector3 landing = _segments[i].TargetPosition();
  _nextVelocity = BounceVelocityOf(_segments[i]);
  // Forcing rest at the last slot keeps later calls from writing past the arrays.
  _atRest = _solved == kMaxSegments || !Moves(landing, _nextVelocity);
  if (_atRest) _stopPosition = Resting(landing);
}

const SegmentTrajectory* BallTrajectory::SegmentAfterBounce(int bounce) const {
  while (bounce >= _solved && !_atRest) {
    Solve(_segments[static_cast<size_t>(_solved - 1)].TargetPosition(), _nextVelocity);
  }
  return bounce < _solved ? &_segments[static_cast<size_t>(bounce)] : nullptr;
}

const SegmentTrajectory* BallTrajectory::Find(float time, float& timeInSegment) const {
  if (_neverMoves) return nullptr;
  for (int bounce = 0; const SegmentTrajectory* segment = SegmentAfterBounce(bounce); ++bounce) {
    const size_t i = static_cast<size_t>(bounce);
    // A time equal to an end belongs to the next segment. With ends 1.0 and 1.6, time 1.2 gives
    // the second segment at about 0.2.
    if (time >= _ends[i]) continue;
    timeInSegment = time - (i > 0 ? _ends[i - 1] : 0);
    return segment;
  }
  return nullptr;
}

BallMotion BallTrajectory::PositionAndVelocityAtTime(float time) const {
  float timeInSegment = 0;
  const SegmentTrajectory* segment = Find(time, timeInSegment);
  if (!segment) return {_stopPosition, {}};
  return {segment->PositionAtTime(timeInSegment), segment->VelocityAtTime(timeInSegment)};
}

Vector3 BallTrajectory::PositionAtTime(float time) const {
  float timeInSegment = 0;
  const SegmentTrajectory* segment = Find(time, timeInSegment);
  return segment ? segment->PositionAtTime(timeInSegment) : _stopPosition;
}

Vector3 BallTrajectory::VelocityAtTime(float time) const {
  float timeInSegment = 0;
  const SegmentTrajectory* segment = Find(time, timeInSegment);
  return segment ? segment->VelocityAtTime(timeInSegment) : Vector3{};
}

float BallTrajectory::TimeTillNthBounce(int bounce) const {
  if (bounce < 1) return 0;
  // Bounce n ends segment n − 1.
  if (SegmentAfterBounce(bounce - 1)) return _ends[static_cast<size_t>(bounce - 1)];
  // After the ball has come to rest, further bounces are computed as if it went on in ever smaller hops.
  float time = _ends[static_cast<size_t>(_solved - 1)];
  SegmentTrajectory segment = _segments[static_cast<size_t>(_solved - 1)];
  for (int i = _solved; i < bounce; ++i) {
    segment = SegmentTrajectory(segment.TargetPosition(), BounceVelocityOf(segment),
                                _constants->MaxTimeToLand, *_constants, *_math);
    time += segment.TimeToLand();
  }
  return time;
}

int BallTrajectory::BouncesTillTime(float time) const {
  if (time < 0) return -1;
  int bounces = 0;
  // A bounce counts only after its time has passed and only if a segment follows it, so the one
  // that brings the ball to rest is left out. With ends 1.0 and 1.6, time 1.0 gives 0 and 1.2
  // gives 1.
  while (!_neverMoves && _ends[static_cast<size_t>(bounces)] < time && SegmentAfterBounce(bounces + 1))
    ++bounces;
  return bounces;
}

float BallTrajectory::TimeTillBallOutOfGame() const {
  const Vector3 launch = _segments[0].InitialVelocity();
  // A ball launched straight up or down is out at its first bounce, others at their second.
  return TimeTillNthBounce(launch.x * launch.x + launch.z * launch.z == 0 ? 1 : 2);
}

}  // namespace match
