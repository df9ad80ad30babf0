#pragma once

#include "metagame/clubs/metagame_club_client.h"
#include "ui/screens/clubcontest/club_ranking.h"
#include "ui/screens/clubs/club_info_popup.h"
#include "ui/screens/ranking/league_hub.h"

namespace ui {

// Shows how a club does in this week's contest, whether it is the player's own or any other.
class ClubLeagueHubViewController final : public LeagueHubViewController {
 public:
  ClubLeagueHubViewController(const Services& services, bool isSlam, int32_t initialTab);

 protected:
  void ReportTab(const std::string& event) const override;
  Pointer CreateInfo() const override;

 private:
  const std::string _clubId;  // the player's own club
};
std::shared_ptr<ClubLeagueHubViewController> CreateClubLeagueHubViewController(
    const Services& services, metagame::MetagameClubClient::ClubInfo info);
// Presents a ClubLeagueHubViewController for the club in `info`, once its art is loaded.
core::Task<> ShowClubLeagueHub(core::Ref<ViewController> over, Services services,
                               metagame::MetagameClubClient::ClubInfo info);

// A page with a table of clubs. Touching a club opens its details.
class ClubTableViewController : public LeagueHubTab<ClubRankingView> {
 public:
  using ClubInfo = metagame::MetagameClubClient::ClubInfo;

 protected:
  ClubTableViewController(const Services& services, ClubInfo info, ClubRankingView& view,
                          std::string_view location);

  virtual void OnClub(const ClubRankingRow& row);
  bool IsOwnClub(std::string_view clubId) const;

  const Services _services;
  const ClubInfo _info;

 private:
  const std::string_view _location;  // for reports
  const std::shared_ptr<ClubInfoPopupBuilder> _popups;
};

}  // namespace ui
