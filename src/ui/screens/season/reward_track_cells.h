#pragma once

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "engine/ui/recycling_list.h"
#include "ui/kit/animated_button.h"
#include "ui/screens/season/season_assets.h"
#include "ui/screens/season/track_prize_data.h"
#include "ui/theme/widgets.h"

namespace ui {

// One prize of a track: light for the free track, golden for the pro pass.
class RewardTrackPrizeSubCellView : public AnimatedButton {
 public:
  static constexpr core::Vector2 Size{452, 276};
  static RewardTrackPrizeSubCellView& Create(theme::Parent parent, bool isPremium);

  void Customize(const SeasonAssets& look);
  void Setup(const TrackPrizeData& prize, bool hasPremium);
  void PlayAnimations(float origin);  // a ripple that starts `origin` units right of the prize's middle

 private:
  void ShowCurrency(const std::shared_ptr<Sprite>& icon);

  bool _isPremium = false;
  core::Ref<Image> _card, _claimable, _prizeImage, _backgroundGlow, _ripple, _currencyIcon, _lockIcon,
      _claimCheck, _rerolls;
  core::Ref<Text> _title, _subtitle;
  std::optional<assets::SpritePromiseImageWrapper> _picture;
};

// A level, with one prize on either side of the line that shows the progress.
class RewardTrackPrizeCellView : public core::Behaviour {
 public:
  static constexpr float Height = 300;
  static RewardTrackPrizeCellView& Create(theme::Parent parent);

  core::Event<const RewardTrackPrizeCellView&, bool> PrizeClicked;  // true for the pro pass's prize

  struct Data {
    const TrackItemData& Row;
    TrackPrizeData Free, Premium;
    bool HasPremium, IsUnlocked, IsNext;  // IsNext: the first locked level, where the progress line ends
  };
  void Setup(const Data& data, const SeasonAssets& look);
  void PlayUnlockAnimation();

  int32_t Index() const { return _index; }
  RewardTrackPrizeSubCellView& SubCell(bool isPremium) const { return *_prizes[isPremium]; }

 private:
  void ShowWay(bool isUnlocked, bool isNext, const SeasonAssets& look);

  int32_t _index = 0;
  core::Ref<Image> _background, _wayAbove, _wayBelow, _level, _bonusIcon;
  core::Ref<Text> _levelText;
  std::array<core::Ref<RewardTrackPrizeSubCellView>, 2> _prizes;  // free, premium
};

// The bonus that can be earned repeatedly once the track is complete.
struct TrackExtraItemData {
  metagame::PackReward Reward;
  TrackPrizeState State = TrackPrizeState::Locked;
  int32_t ScoreToReach = 0;  // points needed for each bonus
  int32_t ClaimableCount = 0;
  int32_t Score = 0, TargetScore = 0;  // towards the next bonus; 0 until the track is complete
};

class RewardTrackExtraPrizeCellView : public core::Behaviour {
 public:
  static constexpr float Height = 420;
  static RewardTrackExtraPrizeCellView& Create(theme::Parent parent);

  core::Event<> ClaimClicked;

  void Setup(const TrackExtraItemData& extra, const TrackPrizeData& prize, const SeasonAssets& look);
  RectTransform& TooltipAnchor() const;

 private:
  void ShowGlow(bool isShown);

  core::Ref<Image> _card, _wayAbove, _background, _prizeImage, _glow, _claimable;
  core::Ref<Text> _prizeName, _descriptionLabel, _progressText;
  core::Ref<Bar> _progressBar;
  core::Ref<AnimatedButton> _claimButton;
  std::optional<assets::SpritePromiseImageWrapper> _picture;
};

}  // namespace ui
