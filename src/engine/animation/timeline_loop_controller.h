#pragma once

#include "engine/animation/timeline.h"
#include "engine/core/scene_object.h"

namespace animation {

// Keeps a timeline running for as long as it is needed: a marker near its end, or anybody else, calls
// JumpToLoopFrame to go back to `loopStartFrame`.
class TimelineLoopController : public core::Behaviour {
 public:
  CLONEABLE(TimelineLoopController)

  core::Ref<Timeline> director;  // null: the nearest one on this object or those above
  double loopStartFrame = 0;
  double frameRate = 60;

  void JumpToLoopFrame() { JumpToFrame(loopStartFrame); }
  void JumpToFrame(double frame);

 protected:
  void Awake() override;
  void OnCloned(const core::Copies& copies) override { copies.Follow(director); }
};

}  // namespace animation
