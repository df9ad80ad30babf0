/*
 * Shows the player's own league as a page of the hub: a head with the remaining time and a button
 * for the divisions, and the ranking below it. The controller requests the ranking whenever the
 * page is presented, and the view switches between a notice and the list. Touches on rows, bags
 * and the divisions button travel as events to the controller, which opens the next screen over
 * the hub.
 */
#include "ui/screens/ranking/league_ranking.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/social/metagame_leagues_client.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/profile/profile_hub.h"
#include "ui/screens/ranking/league_divisions.h"
#include "ui/screens/ranking/league_head.h"
#include "ui/screens/ranking/league_list.h"
#include "ui/screens/rewards/bag_content_view.h"

namespace ui {

LeagueRankingView& LeagueRankingView::Create() {
  RectTransform& whole = RectTransform::Create("LeagueRankingView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<LeagueRankingView>();
  RectTransform& column = RectTransform::Create("Column", &whole);
  column.Fill(theme::Margin, 0, theme::Margin, 0);
  view._head = &LeagueHeadView::Create(column);
  RectTransform& free = view._head->Free();
  view._time = &DateCountdown::Create(free, 40);
  theme::Pin(*view._time, {0, 0.5f}, {130, 0}, {260, 70});
  auto& divisions = theme::CreateIconButton<AnimatedButton>(free, "podium");
  divisions.GetObject().name = "Divisions";
  theme::Pin(divisions, {1, 0.5f}, {-52, 5}, {104, 96});
  // The button's click is passed on as the view's own event, which the controller listens to.
  divisions.Clicked.Add<&LeagueRankingView::ViewDivisionsClicked>(&view);

  constexpr float heading = 48;
  RectTransform& room = RectTransform::Create("Room", &column);
  // Leaves space above the list for the head, a gap and the label.
  room.Fill(0, 0, 0, LeagueHeadView::Height + theme::Gap + heading);
  view._ranking = &LeagueRankingScrollView::Create(room);
  // The label is a child of the list, though it stands above its upper edge, so it disappears with
  // the list during loading.
  RectTransform& points = CreateLocalizedText(*view._ranking, "league_points_total_earned_label",
                                              theme::Strong(theme::Pale, 34).At(Align::Right))
                              .GetRect();
  points.SetAnchors({0, 1}, {1, 1});
  points.SetOffsets({0, 10}, {-154, 10 + heading});  // above the points, which have a bag beside them
  // Made in the room and not in the list, so it can be seen while the list is inactive.
  view._notice = &LoadingNotice::Create(room);
  return view;
}

void LeagueRankingView::Setup(const metagame::PlayerLeagueInfo& league) {
  _head->Setup(league.Type, league.NameKey);
}

void LeagueRankingView::SetRankingInfo(const Services& services, const metagame::LeagueRanking& ranking,
                                       std::string_view leagueType) {
  _notice->Hide();
  // Undoes ShowLoading, which switched the list off.
  _ranking->GetObject().SetActive(true);
  _ranking->SetRankingInfo(services, ranking, leagueType);
}

void LeagueRankingView::SetRemainingTime(int64_t secondsLeft) {
  // A league that is already over shows zero instead of a negative time.
  _time->SetRemainingTime(std::max<int64_t>(0, secondsLeft));
}

void LeagueRankingView::ShowLoading() {
  _ranking->GetObject().SetActive(false);
  _notice->ShowLoading();
}

void LeagueRankingView::ShowError() {
  // Only the notice changes here; the list remains hidden since ShowLoading.
  _notice->ShowMessage(Localizer::Localize("popup_ranking_error_description"));
}

LeagueRankingViewController::LeagueRankingViewController(const Services& services)
    : LeagueHubTab(LeagueRankingView::Create()), _services(services) {
  LeagueRankingView& view = TView();
  view.Updated.Add<&LeagueRankingViewController::UpdateRemainingTime>(this);
  view.ViewDivisionsClicked.Add<&LeagueRankingViewController::DisplayDivisionsView>(this);
  view.Ranking().CellClicked.Add<&LeagueRankingViewController::CellClicked>(this);
  view.Ranking().ChestClicked.Add<&LeagueRankingViewController::RankingBagClicked>(this);
}

LocalizedString LeagueRankingViewController::GetName() const {
  return Localizer::Localize("league_tab_my_league");
}

// Runs on each Updated event of the view and reads the time from the cache again, so no countdown
// is kept here.
void LeagueRankingViewController::UpdateRemainingTime() {
  TView().SetRemainingTime(_services->Caches->LeagueCache->LeagueSecondsLeft());
}

void LeagueRankingViewController::Present() {
  // The head is filled from the cache at once, while the ranking is still being requested.
  TView().Setup(_services->Caches->LeagueCache->GetCurrentLeague());
  TView().ShowLoading();
  CreateLeaguesClient(_services)
      ->GetTopnLeague(std::nullopt, /*invalidate=*/true)
      .Then(this, [this](const core::Task<metagame::LeagueRanking>& ranking) {
        // After a cancelled request the loading notice stays.
        if (ranking.IsCancelled()) return;
        if (ranking.HasFailed()) return TView().ShowError();
        // The league's type is read from the cache when the answer arrives, not remembered from
        // the time of the request.
        TView().SetRankingInfo(_services, ranking.Get(),
                               _services->Caches->LeagueCache->GetCurrentLeague().Type);
      });
}

void LeagueRankingViewController::DisplayDivisionsView() {
  PresentOverHub(CreateLeagueDivisionsViewController(_services));
}

void LeagueRankingViewController::CellClicked(const metagame::LeaguePlayerEntry& entry,
                                              const core::Transform& row) {
  // The action keeps its own copy of the id, because it runs later, when the entry may have been
  // replaced in the list.
  const TooltipView::Choice profile{
      "match_history_see_profile", [this, id = entry.PublicId] {
        PresentOverHub(CreateProfilePopupHubViewController(_services, {.PlayerId = id}));
      }};
  TView().Offer(row, entry.PublicId, {&profile, 1});
}

void LeagueRankingViewController::RankingBagClicked(const metagame::LeagueRewardInfo& reward) {
  // The list raises this event only for rewards with at least one chest, so the first can be read.
  // If the bag cannot be described, no popup opens.
  if (const auto bag = DescribeBag(_services, reward.Chests.begin()->first, reward.ChestTourId))
    PresentOverHub(CreateRankingBagPopupController(_services, *bag, nullptr));
}

}  // namespace ui
