#pragma once

#include "engine/core/vector.h"

namespace match {

// The shots that teach a new player to move: how long they fly, and where they land, in seconds and metres.
struct TutorialProperties {
  float minTimeToLand = 1.45f, maxTimeToLand = 1.5f;

  float tapToMoveStep2PlayerMovePositionX = 2;
  float tapToMoveStep2ShotXDistance = 3.2f, tapToMoveStep2ShotDistanceFromNet = 11;

  core::Vector3 tapToMoveStep3ShotRight{3.5f, 0, -11.5f}, tapToMoveStep3ShotAtPlayer{0, 0, -11.5f},
      tapToMoveStep3ShotLeft{-3.5f, 0, -11.5f};
  core::Vector3 tapToMoveStep3ShotSubStep0{3.65f, 0, -9.25f}, tapToMoveStep3ShotSubStep1{-3.75f, 0, -3.75f},
      tapToMoveStep3ShotSubStep2{3.65f, 0, -3.75f}, tapToMoveStep3ShotSubStep3{-3.65f, 0, -9.25f};
};

}  // namespace match
