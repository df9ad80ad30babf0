#pragma once

#include "engine/animation/timeline.h"
#include "engine/core/scene_object.h"

namespace animation {

// Lets a timeline go on for as long as it is wanted: from a marker near its end, or whenever somebody asks, it goes
// back to where its last part begins.
class TimelineLoopController : public core::Behaviour {
 public:
  CLONEABLE(TimelineLoopController)

  core::Ref<Timeline> director;  // by default the nearest one, here or above
  double loopStartFrame = 0;
  double frameRate = 60;

  void JumpToLoopFrame() { JumpToFrame(loopStartFrame); }
  void JumpToFrame(double frame);

 protected:
  void Awake() override;
  void OnCloned(const core::Copies& copies) override { copies.Follow(director); }
};

}  // namespace animation
