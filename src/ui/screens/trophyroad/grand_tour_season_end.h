#pragma once

#include "assets/factories/trophy_road_assets.h"
#include "metagame/model/seasons/grand_tour_season.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class GrandTourSeasonCountdownView;
class Image;
class PlayerPictureView;
class RewardHandler;

// A season of the grand tour: its logo, its name, and the trophies that the player has in it.
class GrandTourLogoView : public core::Behaviour {
 public:
  static GrandTourLogoView& Create(core::Transform& parent);

  void Setup(const assets::TrophyRoadTourAssets* look, const LocalizedString& seasonTitle,
             std::string_view trophyIcon, int32_t trophiesNumber);

 private:
  core::Ref<Image> _grandTourLogoImage, _trophies;
  core::Ref<Text> _seasonTitle;
};

// A season of the grand tour has ended, and the next one begins.
class GrandTourSeasonEndView : public PopupView {
 public:
  using Season = metagame::PlayerGrandTourSeason;

  static GrandTourSeasonEndView& Create();

  core::Event<> ButtonClicked;

  void Setup(const Services& services, Season previous, Season current);

 private:
  void CreateStage();
  void CreatePlayer();
  void SetupSeasons();
  void ShowSeason(GrandTourLogoView& view, const Season& season, const assets::TrophyRoadTourAssets* look);
  void SetBackground(const assets::TrophyRoadTourAssets& look);
  void ShowPlacement(int32_t rank);

  std::optional<assets::TrophyRoadAssetsFactory> _trophyRoadAssetsFactory;
  std::optional<Season> _previousSeason, _currentSeason;
  core::Ref<Image> _stage, _rankingVfx;
  core::Ref<GrandTourLogoView> _previousSeasonView, _currentSeasonView;
  core::Ref<PlayerPictureView> _playerProfileImage;
  core::Ref<RectTransform> _rankingContainer;
  core::Ref<Text> _playerName, _rankingPositionLabel, _seasonLabel, _resetMsg, _buttonLabel;
  core::Ref<GrandTourSeasonCountdownView> _remainingTime;
  std::array<core::Connection, 2> _looks;
};

// The popup's only button hands out the rewards left from the previous season.
class GrandTourSeasonEndViewController final : public PopupViewController<GrandTourSeasonEndView> {
 public:
  explicit GrandTourSeasonEndViewController(const Services& services);

  void Destroy() override;

 protected:
  void Present() override;
  void Back() override { OnButtonClicked(); }

 private:
  void OnButtonClicked();
  core::Task<> ClaimAndClose();
  metagame::RewardList CollectRewards() const;

  const Services _services;
  const std::shared_ptr<RewardHandler> _rewardHandler;
  metagame::PlayerGrandTourSeason _previousGrandTourSeason;
  core::CancelSource _cancellationTokenSource;
  bool _isClaiming = false;
};

// Only call this while TrophyRoadCache::ShouldShowGrandTourSeasonEnd().
std::shared_ptr<GrandTourSeasonEndViewController> CreateGrandTourSeasonEndViewController(
    const Services& services);

}  // namespace ui
