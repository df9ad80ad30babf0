#pragma once

#include "engine/animation/running.h"

namespace animation {

class Timeline;
class Animator;
class Constraint;

// Adds the frame's steps of this unit, once: timelines, then animators; before the cameras, what corrects
// their poses.
struct Steps {
  Running<Timeline> timelines;
  Running<Animator> animators;
  Running<Constraint> constraints;

  static Steps& Get();
};

}  // namespace animation
