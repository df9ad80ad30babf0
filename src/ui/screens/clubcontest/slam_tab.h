#pragma once

#include "ui/kit/press_guard.h"
#include "ui/screens/clubcontest/slam_guide.h"
#include "ui/screens/clubcontest/slam_lineup.h"
#include "ui/screens/clubcontest/slam_tab_view.h"
#include "ui/screens/social/social_tabs.h"

namespace ui {

// The social hub's tab for the clubs' slam, from which the player starts matches for their club.
class ClubSlamTabViewController final : public SocialHubTab<ClubSlamTabView> {
 public:
  explicit ClubSlamTabViewController(const HubRef& hub);

  LocalizedString GetName() const override;
  MusicState GetMusicForTab() const override { return MusicState::ClubSlam; }
  void SetupTabItemView(TabBarItemView& item) override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  void OnSeen() const;
  void Refresh();
  void RefreshLineup();
  bool AreLineupsLoading() const { return _loadingLineups && !_loadingLineups.IsEnded(); }
  void UpdateTimes();
  void ShowBackdrop(RectTransform* backdrop) const;
  void PlayGuideOnce();
  void DownloadCourts() const;

  void OnCourt(metagame::ClubSlamCourt court);
  void OnPlayed(metagame::ClubSlamCourt court, bool hasDoublePoints) {
    Play(court, hasDoublePoints).Forget();
  }
  core::Task<> Play(metagame::ClubSlamCourt court, bool hasDoublePoints);
  void OnCharacter(int32_t position);
  void OnPodium();
  void OnRules() { _guide->Play(); }

  const HubRef _hub;
  const assets::ClubSlamAssetsFactory _art;
  const std::shared_ptr<SlamLineup> _lineup;
  const std::shared_ptr<ClubSlamGuide> _guide;
  core::Ref<Image> _newMatches;  // on the tab's button
  std::vector<core::Connection> _observing;
  std::optional<metagame::ClubSlamStatus> _status;  // of the slam on display
  core::Task<> _loadingLineups;
  bool _isSettingOut = false;
  const PressGuard _openingStandings;
};

std::shared_ptr<ClubSlamTabViewController> CreateClubSlamTabViewController(const HubRef& hub);

}  // namespace ui
