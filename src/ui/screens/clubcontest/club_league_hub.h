#pragma once

#include "metagame/clubs/metagame_club_client.h"
#include "ui/screens/clubcontest/club_ranking.h"
#include "ui/screens/clubs/club_info_popup.h"
#include "ui/screens/ranking/league_hub.h"

namespace ui {

// How a club does in the contest of this week, in the player's own or in any other's.
class ClubLeagueHubViewController final : public LeagueHubViewController {
 public:
  ClubLeagueHubViewController(const Services& services, bool isSlam, int32_t initialTab);

 protected:
  void ReportTab(const std::string& event) const override;
  Pointer CreateInfo() const override;

 private:
  const std::string _clubId;  // the player's
};
std::shared_ptr<ClubLeagueHubViewController> CreateClubLeagueHubViewController(
    const Services& services, metagame::MetagameClubClient::ClubInfo info);
// The same, once its art is there.
core::Task<> ShowClubLeagueHub(core::Ref<ViewController> over, Services services,
                               metagame::MetagameClubClient::ClubInfo info);

// A page with a table of clubs. A touch on one shows all about it.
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
