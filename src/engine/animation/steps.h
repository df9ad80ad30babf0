#pragma once

#include "engine/animation/running.h"

namespace animation {

class Timeline;
class Animator;
class Constraint;

// What animation updates in each frame: timelines, then animators. Just before the cameras, animators that
// were switched on since then take their first pose, and constraints correct the animated poses. The first Get
// adds these steps to the frame.
struct Steps {
  Running<Timeline> timelines;
  Running<Animator> animators;
  Running<Constraint> constraints;

  static Steps& Get();
};

}  // namespace animation
