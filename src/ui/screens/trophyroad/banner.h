#pragma once

#include "ui/kit/localization/localized_string.h"
#include "ui/screens/trophyroad/marker_view.h"

namespace ui {

class AnimatedButton;

// The beginning of a tour: its name, its court, and the trophies that open it.
class TrophyRoadBannerView final : public TrophyRoadBaseMarkerView {
 public:
  struct Info {
    LocalizedString Name, Number;
    bool IsLocked = false, ShouldUnlock = false;  // ShouldUnlock: open, but not celebrated yet
    bool HasInfo = false, HasPreview = false;
    std::optional<int32_t> TrophiesOfOneCharacter;  // to open a grand tour that has its own road
  };
  static TrophyRoadBannerView& Create(core::Transform& cell, const TrophyRoadTour& tour, const Info& info);

  core::Event<> InfoClicked, PreviewClicked;
  std::function<core::Task<>(core::CancelToken)> CelebrateUnlock;

  void SetTone(const theme::Tone& tone);  // the colours of the tour once it is open
  void SetProgressState(const TrophyRoadFrontCell& cell, const TrophyRoadPresentation& presentation) override;
  void SetExpandOffset(bool) override {}
  core::Task<> AnimateLifetimeProgressAsync(TrophyRoadAnimationSpeed speed,
                                            core::CancelToken cancel) override;
  core::Task<> AnimateProgressAsync(TrophyRoadAnimationSpeed, core::CancelToken) override { co_return; }

 private:
  void Paint(const theme::Tone& tone);
  void Unlock();

  core::Ref<Image> _ground, _photo, _trophy;  // _trophy: null without trophies
  std::optional<theme::Tone> _toneToUnlock;   // set until the player has seen that the tour is open
};

}  // namespace ui
