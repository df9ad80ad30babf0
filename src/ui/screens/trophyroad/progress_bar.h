#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/task.h"
#include "ui/screens/trophyroad/animation_speed.h"

namespace ui {

class Image;
class RecordSparks;

// The way from a marker to the next one. It is filled up to the player's trophies, and in a paler colour up
// to the most trophies they ever had. Both values are −1 if there is no next marker.
class TrophyRoadProgressBarView : public core::Behaviour {
 public:
  static TrophyRoadProgressBarView& Create(core::Transform& cell);

  void SetProgress(float progress, float lifetimeProgress);
  core::Task<> AnimateProgressBarAsync(float progress, float lifetimeProgress, TrophyRoadAnimationSpeed speed,
                                       core::CancelToken cancel);
  core::Task<> AnimateLifetimeProgressBarAsync(float lifetimeProgress, bool isRecord,
                                               TrophyRoadAnimationSpeed speed, core::CancelToken cancel);

 private:
  core::Ref<Image> _track, _progressBar, _lifetimeProgressBar, _progressOverlay, _recordOverlay;
  core::Ref<RecordSparks> _recordParticles;
};

}  // namespace ui
