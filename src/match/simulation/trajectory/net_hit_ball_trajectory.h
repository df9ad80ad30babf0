#pragma once

#include "match/simulation/trajectory/ball_trajectory.h"

namespace match {

// A flight that meets the net: one trajectory up to the net, and another from there. Bounces are numbered
// from the launch, but after the net, BouncesTillTime counts only those since the net.
class NetHitBallTrajectory final : public IBallTrajectory {
 public:
  NetHitBallTrajectory(float crossNetTime, BallTrajectory initial, core::Vector3 velocityFromNet)
      : _crossNetTime(crossNetTime),
        _initial(std::move(initial)),
        _afterHit(_initial.LaunchedFrom(_initial.PositionAtTime(crossNetTime), velocityFromNet)) {}

  core::Vector3 TerminalVelocity() const override { return _initial.TerminalVelocity(); }
  BallMotion PositionAndVelocityAtTime(float time) const override {
    return At(time).PositionAndVelocityAtTime(Local(time));
  }
  core::Vector3 PositionAtTime(float time) const override { return At(time).PositionAtTime(Local(time)); }
  core::Vector3 VelocityAtTime(float time) const override { return At(time).VelocityAtTime(Local(time)); }
  int BouncesTillTime(float time) const override { return At(time).BouncesTillTime(Local(time)); }
  float TimeTillNthBounce(int bounce) const override;
  float TimeTillBallOutOfGame() const override;

 private:
  const BallTrajectory& At(float time) const { return time > _crossNetTime ? _afterHit : _initial; }
  float Local(float time) const { return time > _crossNetTime ? time - _crossNetTime : time; }

  float _crossNetTime;
  BallTrajectory _initial, _afterHit;
};

}  // namespace match
