#pragma once

#include "engine/animation/timeline.h"
#include "ui/kit/fx/fx_effect.h"

namespace ui {

// Effects that run together on a timeline. Once the timeline has passed the clip, they stay in their final
// state.
struct FxTimelineClip {
  double start = 0, duration = 0.3;  // seconds
  std::vector<std::shared_ptr<const FxEffect>> effects;
  core::Ref<core::Transform> MoveTowardsOrigin, MoveTowardsTarget;
  std::function<void(double)> eventAction;  // an FxEventStartEffect calls it
};

// A track of clips for the SceneObject that it is bound to. When the timeline stops, the object's state is
// restored.
//
//   asset->tracks.push_back(FxTrack("Logo", {{.start = 0.2, .effects = {spring}}}));
//   timeline.Bind("Logo", &logo);
animation::TimelineTrack FxTrack(std::string name, std::vector<FxTimelineClip> clips);

// At `end`, in seconds, the timeline jumps back to frame `loopStart`, at 60 frames a second. That section
// repeats until the timeline is stopped.
animation::TimelineTrack SectionLoopTrack(double end, uint64_t loopStart);

// For test scenes: plays all `directors` when it starts.
class UIAnimationTestDelegate : public core::Behaviour {
 public:
  CLONEABLE(UIAnimationTestDelegate)
  std::vector<core::Ref<animation::Timeline>> directors;

 protected:
  void Start() override;
  void OnCloned(const core::Copies& copies) override;
};

}  // namespace ui
