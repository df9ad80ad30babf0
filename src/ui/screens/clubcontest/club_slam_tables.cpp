/*
 * Fills two club slam tabs by turning slam data into ranking rows and handing them to the shared
 * ranking view. The world tab fetches its ranking once and keeps it, trying again on a later
 * Present if that failed. The group tab needs no request: it rebuilds its rows from `_info` on
 * each Present, while the view's per-frame event keeps its countdown and progress bar moving.
 */
#include "ui/screens/clubcontest/club_slam_tables.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/club_slam_assets_factory.h"
#include "engine/ui/layout.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_slam_client.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/session_clients.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/clubcontest/club_ladder.h"
#include "ui/screens/ranking/league_head.h"

namespace ui {

using metagame::ClubSlamPodiumClub;
using metagame::ClubSlamResult;

// The world ranking asks for one decimal, the group for two, where clubs are compared more
// closely.
static std::string SlamScore(int64_t points, int32_t decimals) {
  return Localizer::Localize("club_slam_points_short", {MetagameUtil::FormatBigNumber(points, decimals)})
      .Text;
}

// The world

ClubSlamRankingsTabViewController::ClubSlamRankingsTabViewController(const Services& services, ClubInfo info)
    : ClubTableViewController(services, std::move(info), ClubRankingView::Create("ClubSlamRankingsTabView"),
                              "ClubSlamRank") {}

LocalizedString ClubSlamRankingsTabViewController::GetName() const {
  return Localizer::Localize("league_tab_global");
}

void ClubSlamRankingsTabViewController::Present() {
  _services->Analytics->ClubSlamStatsTabSelected("Global");
  // The flag is set before the load starts, so a second Present during the wait does not send
  // another request.
  if (!std::exchange(_hasLoaded, true)) Load().Forget();
}

core::Task<> ClubSlamRankingsTabViewController::Load() {
  // This reference does not keep the tab alive. It is tested after the wait, because the tab or
  // its view may be gone by then.
  const core::Ref<ClubSlamRankingsTabViewController> self = this;
  TView().ShowLoading();
  const auto loading = _services->Clients->ClubSlam->GetGlobalRankingsData(_info.Club.Id);
  // Waits for the end rather than for the result, so that a failure can be handled below with
  // HasSucceeded. Get may be called only after that check.
  co_await loading.Ended();
  if (!self || !self->View()) co_return;
  if (!loading.HasSucceeded()) {
    // Lets the next Present try again.
    _hasLoaded = false;
    constexpr const char* why = "popup_ranking_error_description";
    ShowToast(_services, why);
    co_return TView().ShowMessage(Localizer::Localize(why));
  }
  const metagame::ClubSlamRankingData& ranking = loading.Get();
  std::vector<ClubRankingRow> rows;
  const assets::ClubSlamAssetsFactory art(_services->AssetBundleLibrary);
  const auto add = [&](const std::vector<metagame::ClubSlamClubRank>& clubs) {
    for (const metagame::ClubSlamClubRank& club : clubs) {
      ClubRankingRow& row = rows.emplace_back(ClubRankingRow{.ClubId = club.ID,
                                                             .Name = club.Name,
                                                             .Badge = club.Badge,
                                                             .Place = club.Rank,
                                                             .Score = SlamScore(club.SlamPoints, 1),
                                                             .IsOwn = club.ID == _info.Club.Id});
      // The row marked here is that of the club on display, whereas the group tab asks IsOwnClub.
      // Its colours come from its badge; other rows keep theirs unset.
      if (row.IsOwn) row.OwnColors = art.GetClubColors(club.Badge);
    }
  };
  add(ranking.Top100);
  // The divider stands between the two blocks and is left out when they adjoin or the second is
  // empty. With 140 skipped positions, the rows run: top clubs, a divider for 140, then the clubs
  // around this one.
  if (!ranking.AroundClub.empty() && ranking.SkippedPositions > 0)
    rows.push_back({.Kind = ClubRankingRow::RowKind::Skipped, .Skipped = ranking.SkippedPositions});
  add(ranking.AroundClub);
  // Pinned keeps the list at its top instead of opening it at the marked club.
  TView().Setup(_services, std::move(rows), OwnClubRow::Pinned);
}

// One group

ClubSlamProgressBarView& ClubSlamProgressBarView::Create(theme::Parent parent) {
  RectTransform& whole = RectTransform::Create("ClubSlamProgressBarView", &parent.transform);
  whole.SetAnchors({0, 0}, {1, 0});
  whole.SetOffsets({0, 0}, {0, Height});
  auto& view = whole.GetObject().Add<ClubSlamProgressBarView>();
  view._bar = &theme::CreateProgressBar(whole);
  view._bar->GetRect().SetAnchors({0, 1}, {1, 1});
  view._bar->GetRect().SetOffsets({0, -36}, {0, -8});
  view._days = &RectTransform::Create("Days", &whole);
  // Of the height of 92, the bar takes the strip from 8 to 36 below the top, and the labels get
  // the lowest 52.
  view._days->Fill(0, 0, 0, 40);
  view._days->GetObject().Add<Row>(StackStyle{.stretch = true});
  return view;
}

void ClubSlamProgressBarView::Setup(int32_t days, const theme::Tone& tone) {
  _bar->filling = theme::BarFilling(tone);
  // Starts from the labels already there, so a repeated call makes no duplicates: with 5 present
  // and 7 wanted, it adds days 6 and 7.
  for (int32_t day = int32_t(_days->Children().Count()); day < days; ++day) {
    Text& name = theme::CreateText(*_days, "", theme::Strong(theme::Pale, 30));
    // Equal flexible widths give each day the same share of the bar above.
    name.GetRect().SetHints({.flexible = {1, -1}, .shrinksFirst = true});
    Localizer::ApplyLocalization(&name, "day", {day + 1});
  }
}

void ClubSlamProgressBarView::SetProgress(float share) { _bar->value = share; }

// The head's height is the sum of the league head, a gap of 20 and the progress bar, which clings
// to the lower edge.
ClubSlamSummaryTabViewController::ClubSlamSummaryTabViewController(const Services& services, ClubInfo info)
    : ClubTableViewController(
          services, std::move(info),
          ClubRankingView::Create("ClubSlamSummaryTabView",
                                  LeagueHeadView::Height + 20 + ClubSlamProgressBarView::Height),
          "ClubSlamSummary") {
  auto& head = LeagueHeadView::Create(TView().Head());
  head.Setup(_info.Club.Division, DivisionNameKey(services, _info.Club.Division));
  _time = &DateCountdown::Create(head.Free(), 38);
  theme::RectOf(*_time).Fill();
  _progress = &ClubSlamProgressBarView::Create(TView().Head());
  constexpr double day = 86'400;
  // Rounds to whole days, with at least one label: 6 days and 23 hours give 7, while 10 hours
  // round to 0 and become 1.
  _progress->Setup(std::max(1, int32_t(std::nearbyint(double(_info.Slam.TotalTime()) / day))),
                   LeagueTone(_info.Club.Division));
  TView().Updated.Add<&ClubSlamSummaryTabViewController::UpdateTime>(this);
}

LocalizedString ClubSlamSummaryTabViewController::GetName() const {
  return Localizer::Localize("summary_label");
}

void ClubSlamSummaryTabViewController::UpdateTime() {
  // One reading of the clock serves the label, the countdown and the bar, so they agree within a
  // frame.
  const int64_t now = _services->Clock->Now(), left = _info.Slam.RemainingTime(now);
  const metagame::ClubSlamStatus status = _info.Slam.Status(now);
  using enum metagame::ClubSlamStatus;
  _time->SetLabel(Localizer::Localize(status == Running              ? "ends_in_colon"
                                      : status == CalculatingResults ? "club_slam_calculating_results"
                                                                     : "clubs_club_league_cycle_finished"));
  // The countdown runs only while the slam does; in the other states the label stands alone.
  _time->SetTimerActive(status == Running);
  _time->SetRemainingTime(left);
  _progress->SetProgress(_info.Slam.CycleTimeProgressPercent(now));
}

// A club without points has no place yet.
void ClubSlamSummaryTabViewController::Present() {
  _services->Analytics->ClubSlamStatsTabSelected("Summary");
  std::vector<ClubRankingRow> rows;
  const auto add = [&](ClubSlamResult result) {
    // Before a group is known, no clubs are added.
    if (!_info.Slam.Group) return;
    for (const ClubSlamPodiumClub& club : _info.Slam.Group->ClubsWith(result))
      rows.push_back({.ClubId = club.Id,
                      .Name = club.Name,
                      .Badge = club.Badge.ToString(),
                      .Place = club.SlamPoints > 0 ? club.Rank : 0,
                      .Score = SlamScore(club.SlamPoints, 2),
                      .BagType = club.RewardBagType,
                      .IsOwn = IsOwnClub(club.Id)});
  };
  const metagame::MetagameClubSlamConfig& slam = *_services->Configs->ClubSlamConfig;
  add(ClubSlamResult::Promoted);
  // Rows are added from the top down, so each line falls between two results. The last division
  // has none to rise to and the first none to fall to, so there the line is left out.
  if (_info.Club.Division != slam.GetLastDivision().internalName) rows.push_back(ClubRankingRow::Line(true));
  add(ClubSlamResult::Remain);
  if (_info.Club.Division != slam.GetFirstDivision().internalName)
    rows.push_back(ClubRankingRow::Line(false));
  add(ClubSlamResult::Demoted);
  TView().Setup(_services, std::move(rows));
}

// A deleted club can still be listed in the group, so touching it gives a message instead of the
// usual handling. A club not found in the group takes the usual way.
void ClubSlamSummaryTabViewController::OnClub(const ClubRankingRow& row) {
  const ClubSlamPodiumClub* const club = _info.Slam.GetPodiumClub(row.ClubId);
  if (club && club->Deleted)
    ShowToast(_services, "deleted_club_message");
  else
    ClubTableViewController::OnClub(row);
}

}  // namespace ui
