#pragma once

#include "ui/kit/localization/localized_string.h"
#include "ui/screens/trophyroad/marker_view.h"

namespace ui {

class AnimatedButton;

// Where a tour begins: its name, its court, and the trophies that open it.
class TrophyRoadBannerView final : public TrophyRoadBaseMarkerView {
 public:
  struct Info {
    LocalizedString Name, Number;
    bool IsLocked = false, ShouldUnlock = false;  // the latter: it is open, which is still to be celebrated
    bool HasInfo = false, HasPreview = false;
    std::optional<int32_t> TrophiesOfOneCharacter;  // that open a grand tour with a road of its own
  };
  static TrophyRoadBannerView& Create(core::Transform& cell, const TrophyRoadTour& tour, const Info& info);

  core::Event<> InfoClicked, PreviewClicked;
  std::function<core::Task<>(core::CancelToken)> CelebrateUnlock;

  void SetTone(const theme::Tone& tone);  // of its open tour
  void SetProgressState(const TrophyRoadFrontCell& cell, const TrophyRoadPresentation& presentation) override;
  void SetExpandOffset(bool) override {}
  core::Task<> AnimateLifetimeProgressAsync(TrophyRoadAnimationSpeed speed,
                                            core::CancelToken cancel) override;
  core::Task<> AnimateProgressAsync(TrophyRoadAnimationSpeed, core::CancelToken) override { co_return; }

 private:
  void Paint(const theme::Tone& tone);

  core::Ref<Image> _ground, _photo;
  std::optional<theme::Tone> _toneToUnlock;  // until the player has seen that it is open
};

}  // namespace ui
