#pragma once

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "ui/screens/season/season_assets.h"
#include "ui/screens/season/track_prize_data.h"
#include "ui/theme/widgets.h"

namespace ui {

// Slides in below a reward track and shows the best prize ahead. A touch scrolls to that prize.
class BattlePassBestNextPrize : public core::Behaviour {
 public:
  static BattlePassBestNextPrize& Create(theme::Parent parent);  // hidden

  core::Event<> NextBestPrizeClicked;

  void Customize(const SeasonAssets& look);
  void Setup(const TrackPrizeData& prize, int32_t level);
  void SlideIn();
  void SlideOut(std::function<void()> onComplete);

 private:
  void Slide(float to, std::function<void()> onComplete);

  core::Ref<RectTransform> _cellHolder;  // the part that slides
  core::Ref<Image> _cell;
  core::Ref<Text> _prizeLabel;
  std::optional<assets::SpritePromiseImageWrapper> _prizeImage;
};

}  // namespace ui
