#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/task.h"
#include "ui/screens/trophyroad/animation_speed.h"

namespace ui {

class Image;
class RecordSparks;

// The way from a marker up to the next one: filled as far as the player's trophies reach, and paler as far as his
// best ever did. −1 for both: there is no next one.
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
