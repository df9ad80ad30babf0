#pragma once

#include "engine/core/vector.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/strokes/character_util.h"

namespace match {

// A player at the moment from which they can run to the ball. Times are in seconds from the flight's start.
struct PlayerStartReceiveState {
  float NominalSpeed = 0;
  float TimeUnableToMoveToReceive = 0;
  core::Vector3 Position;
  const GameplayAttributes& CharacterAttributes;
  HalfCourtSide PlayerCourtSide;

  // Returns how long the player runs to a place, in seconds.
  float RunningTime(core::Vector3 to) const {
    const core::Vector3 way = to - Position;
    return way.Magnitude() / CharacterUtil::GetCharacterSpeedByMovementDirection(
                                 CharacterAttributes, way, NominalSpeed, PlayerCourtSide);
  }
  float TimeSurplus(float ballTime, core::Vector3 at) const {
    return ballTime - (TimeUnableToMoveToReceive + RunningTime(at));
  }
  float SpeedBoostToReachPositionOnTime(float ballTime, core::Vector3 at) const {
    return RunningTime(at) / (ballTime - TimeUnableToMoveToReceive);
  }
};

}  // namespace match
