#pragma once

#include "metagame/progress/trophy_road_cache.h"
#include "ui/screens/trophyroad/animation_speed.h"
#include "ui/sound/trophy_road_audio_collection.h"

namespace ui {

class TrophyRoadMainViewBackScrollController;
class TrophyRoadMainViewFrontScrollController;

// Opens a road and animates the changes since the player last saw it: new records, then current trophies.
class TrophyRoadMotionPresenter : public core::Object {
 public:
  using Transition = std::function<core::Task<>(core::CancelToken)>;

  TrophyRoadMotionPresenter(std::shared_ptr<metagame::TrophyRoadCache> cache,
                            const metagame::TrophyRoadProgress& progress, TrophyRoadAnimationSpeed speed,
                            std::shared_ptr<TrophyRoadMainViewFrontScrollController> front,
                            std::shared_ptr<TrophyRoadMainViewBackScrollController> back);

  // If cancelled, everything is shown again next time.
  core::Task<> PresentAsync(Transition transition, core::CancelToken cancel);

 private:
  core::Task<> PresentChangesAsync(core::CancelToken cancel);
  core::Task<> PresentLifetimeProgressionAsync(core::CancelToken cancel);
  core::Task<> PresentProgressionAsync(core::CancelToken cancel);

  const std::shared_ptr<metagame::TrophyRoadCache> _trophyRoadCache;
  metagame::TrophyRoadProgress _progress;
  const TrophyRoadAnimationSpeed _animationSpeed;
  const std::shared_ptr<TrophyRoadMainViewFrontScrollController> _roadScroller;
  const std::shared_ptr<TrophyRoadMainViewBackScrollController> _backScroller;
  const TrophyRoadAudioCollection _audio;
};

}  // namespace ui
