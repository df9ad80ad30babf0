/*
 * Puts together the hub of contest tabs and holds the base of the tabs that list clubs.
 * ShowClubLeagueHub loads the art first if a slam is visible, then presents what
 * CreateClubLeagueHubViewController builds; that function picks the tabs by the state in the
 * caches. A touch on a club in a table arrives at OnClub, which opens the details through the
 * popup builder that the tab keeps.
 */
#include "ui/screens/clubcontest/club_league_hub.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/club_slam_assets_factory.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/clubcontest/club_league_tables.h"
#include "ui/screens/clubcontest/club_slam_tables.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/ranking/league_points.h"

namespace ui {

using metagame::MetagameClubClient;

// The player's club is read once, here, so the reports of this hub keep naming the same club even
// if the player leaves it meanwhile.
ClubLeagueHubViewController::ClubLeagueHubViewController(const Services& services, bool isSlam,
                                                         int32_t initialTab)
    : LeagueHubViewController(services, isSlam ? "club_slam_stats_label" : "club_rankings_title", initialTab),
      _clubId(services->Caches->ClubCache->ClubSummary() ? services->Caches->ClubCache->ClubSummary()->Id
                                                         : "NotInAClub") {
  if (!isSlam) TView().AddHeaderButton("Info", "info", TView().InfoClicked);
}

void ClubLeagueHubViewController::ReportTab(const std::string& event) const {
  _services->Analytics->ClubLeagueTabSelected(event, _clubId);
}

ViewController::Pointer ClubLeagueHubViewController::CreateInfo() const {
  return CreateLeaguePointsInfoPopupViewController(_services, LeaguePointsType::ClubLeague);
}

std::shared_ptr<ClubLeagueHubViewController> CreateClubLeagueHubViewController(
    const Services& services, MetagameClubClient::ClubInfo info) {
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  const bool isSlam = caches.ClubCache->IsClubSlamVisible();
  const bool hasCycle = caches.ClubSlamCache->Status() != metagame::ClubSlamStatus::NoCycle;
  // The index of the summary among the tabs added below, so it must follow their order. A slam
  // with a cycle opens there; the other cases open at the first tab.
  constexpr int32_t summary = 1;
  const auto hub =
      core::Make<ClubLeagueHubViewController>(services, isSlam, isSlam && hasCycle ? summary : 0);
  if (isSlam) hub->AddTab(core::Make<ClubSlamRankingsTabViewController>(services, info), "ClubSlamRanking");
  // Without a cycle the rankings are the sole tab. With one, the summary and the members follow;
  // the league's hub has members, ranks and the world instead.
  if (isSlam && !hasCycle) return hub;
  if (isSlam) hub->AddTab(core::Make<ClubSlamSummaryTabViewController>(services, info), "ClubSlamSummary");
  hub->AddTab(core::Make<ClubLeagueContributionsTabViewController>(services, info), "MemberContributions");
  if (isSlam) return hub;
  hub->AddTab(core::Make<ClubLeagueRankTabViewController>(services, info), "ClubLeague");
  hub->AddTab(core::Make<ClubLeagueGlobalTabViewController>(services, info), "ClubLeagueGlobal");
  return hub;
}

// Takes its arguments by value because it can be suspended during the download, when the caller's
// own objects may be gone.
core::Task<> ShowClubLeagueHub(core::Ref<ViewController> over, Services services,
                               MetagameClubClient::ClubInfo info) {
  if (services->Caches->ClubCache->IsClubSlamVisible()) {
    const auto art = core::Make<assets::ClubSlamAssetsFactory>(services->AssetBundleLibrary);
    const core::Task<bool> loading = DownloadBehindPopup(over, *art);
    if (!co_await loading) co_return;
  }
  // The download takes time, so the screen below may have been closed by now; then nothing is
  // presented.
  if (over) over->PresentOnTop(CreateClubLeagueHubViewController(services, std::move(info)));
}

ClubTableViewController::ClubTableViewController(const Services& services, ClubInfo info,
                                                 ClubRankingView& view, std::string_view location)
    : LeagueHubTab(view),
      _services(services),
      _info(std::move(info)),
      _location(location),
      _popups(core::Make<ClubInfoPopupBuilder>(services)) {
  view.ClubClicked.Add<&ClubTableViewController::OnClub>(this);
}

void ClubTableViewController::OnClub(const ClubRankingRow& row) {
  _popups->OpenPopup(&TabBarViewController->Controller(), {.ClubId = row.ClubId, .Location = _location})
      .Forget();
}

bool ClubTableViewController::IsOwnClub(std::string_view clubId) const {
  // An empty id is never the player's club, even when the player has no club and the ids would
  // compare equal.
  return !clubId.empty() && _services->Caches->ClubCache->ClubId() == clubId;
}

}  // namespace ui
