#pragma once

#include "engine/animation/timeline_asset.h"
#include "ui/kit/fx/fx_effect.h"

namespace ui {

// Effects on the object that a timeline's track is bound to, for as long as the clip lasts; then they are at
// their end.
struct FxTimelineAction {
  std::vector<std::shared_ptr<const FxEffect>> effects;
  core::Ref<core::Transform> MoveTowardsOrigin, MoveTowardsTarget;
  std::function<void(double)> EventAction;
};
animation::TimelineClip FxTimelineClip(double start, double duration, FxTimelineAction action);

}  // namespace ui
