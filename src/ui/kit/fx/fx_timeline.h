#pragma once

#include "engine/animation/timeline.h"
#include "ui/kit/fx/fx_effect.h"

namespace ui {

// Effects on a timeline, all at once: they follow its time, and stand at their end once it has left them.
struct FxTimelineClip {
  double start = 0, duration = 0.3;  // seconds
  std::vector<std::shared_ptr<const FxEffect>> effects;
  core::Ref<core::Transform> MoveTowardsOrigin, MoveTowardsTarget;
  std::function<void(double)> eventAction;  // an FxEventStartEffect calls it
};

// Clips on the SceneObject that the track is bound to. When the timeline stops, it is as it was before.
//
//   asset->tracks.push_back(FxTrack("Logo", {{.start = 0.2, .effects = {spring}}}));
//   timeline.Bind("Logo", &logo);
animation::TimelineTrack FxTrack(std::string name, std::vector<FxTimelineClip> clips);

// From here the time goes back to a frame, of 60 a second: what lies between plays until the timeline is stopped.
animation::TimelineTrack SectionLoopTrack(double end, uint64_t loopStart);

// For test scenes: plays all of them as it starts.
class UIAnimationTestDelegate : public core::Behaviour {
 public:
  CLONEABLE(UIAnimationTestDelegate)
  std::vector<core::Ref<animation::Timeline>> directors;

 protected:
  void Start() override;
  void OnCloned(const core::Copies& copies) override;
};

}  // namespace ui
