#include "ui/screens/ranking/league_ranking_popups.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/time.h"
#include "engine/ui/enclosures.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/social/metagame_player_league_cache.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/ranking/league_head.h"
#include "ui/screens/ranking/league_list.h"

namespace ui {

using metagame::LeaguePlayerEntry;
using metagame::LeagueRanking;

LeagueClimb::LeagueClimb(LeagueRanking before, int32_t newPosition)
    : _ranking(std::move(before)), _newPosition(newPosition) {
  const auto player = std::ranges::find(_ranking.Entries, true, &LeaguePlayerEntry::IsPlayer);
  _player = size_t(player - _ranking.Entries.begin());
  if (!HasPlayer()) return;
  _from = player->PreviousEarnings;
  _to = player->Earnings;
  player->Earnings = _from;
}

bool LeagueClimb::CountTo(float share) {
  auto& entries = _ranking.Entries;
  const bool isDone = share >= 1;
  entries[_player].Earnings = isDone ? _to : _from + int64_t(double(_to - _from) * share);
  const size_t before = _player;
  const auto passes = [&](const LeaguePlayerEntry& above) {
    return above.Earnings < entries[_player].Earnings || isDone;  // at the end, the back end's rank decides
  };
  while (_player > 0 && entries[_player].Rank > _newPosition && passes(entries[_player - 1])) {
    std::swap(entries[_player].Rank, entries[_player - 1].Rank);
    std::swap(entries[_player], entries[_player - 1]);
    --_player;
  }
  return _player != before;
}

LeagueRankingPopupView& LeagueRankingPopupView::Create(std::string name, std::string_view titleKey,
                                                       const metagame::PlayerLeagueInfo& league) {
  auto& view = PopupView::Create<LeagueRankingPopupView>(std::move(name), titleKey, 1740);
  RectTransform& column = RectTransform::Create("Head", &view.Panel());
  column.Fill(30, 0, 30, HeaderHeight + 24);
  LeagueHeadView::Create(column).Setup(league.Type, league.NameKey);
  RectTransform& room = CreateInsetPanel(view.Panel(), 210, HeaderHeight + 24 + LeagueHeadView::Height + 20);
  view._ranking = &LeagueRankingScrollView::Create(room);
  view._ranking->Rows().interactable = false;
  AnimatedButton& go =
      CreateTextButton(view.Panel(), "Continue", "end_match_continue", theme::ButtonStyle::Green);
  theme::Pin(go, {0.5f, 0}, {0, 114}, {640, theme::ButtonHeight});
  go.Clicked.Add<&LeagueRankingPopupView::CloseClicked>(&view);
  return view;
}

LeagueLastWeekPopupViewController::LeagueLastWeekPopupViewController(const Services& services,
                                                                     const metagame::PlayerLeagueInfo& league,
                                                                     const LeagueRanking& ranking)
    : PopupViewController(
          LeagueRankingPopupView::Create("LeagueRankingPopupView", "league_last_week_title", league)) {
  TView().Ranking().SetRankingInfo(services, ranking, league.Type);
}

std::shared_ptr<LeagueLastWeekPopupViewController> CreateLeagueLastWeekRankingPopupViewController(
    const Services& services, const metagame::PlayerLeagueInfo& league, const LeagueRanking& ranking) {
  return core::Make<LeagueLastWeekPopupViewController>(services, league, ranking);
}

LeagueRankingUpViewController::LeagueRankingUpViewController(const Services& services,
                                                             LeagueRanking oldRanking,
                                                             int32_t newRankingPosition)
    : PopupViewController(LeagueRankingPopupView::Create("LeagueRankingUpView", "league_rank_up_title",
                                                         services->Caches->LeagueCache->GetCurrentLeague())),
      _services(services),
      _climb(std::move(oldRanking), newRankingPosition) {
  TView().Ranking().KeepPlayerAt(
      services->Configuration->RemoteConfiguration().LeagueRankUpAnimationRemoteConfig.ScrollerOffset);
  TView().Ranking().SetRankingInfo(services, _climb.Ranking(),
                                   services->Caches->LeagueCache->GetCurrentLeague().Type);
  if (!_climb.HasPlayer()) return;
  TView().Ranking().Rows().takesTouches = false;
  TView().Updated.Add<&LeagueRankingUpViewController::Update>(this);
}

void LeagueRankingUpViewController::Update() {
  if (_share >= 1) return;
  const auto& timing = _services->Configuration->RemoteConfiguration().LeagueRankUpAnimationRemoteConfig;
  _elapsed += core::Time::Delta();
  const float share = _share =
      (_elapsed - timing.StartDelaySeconds) / std::max(timing.DurationSeconds, 0.01f);
  if (share <= 0) return;
  if (_climb.CountTo(share)) TView().Ranking().MovePlayer(_climb.Ranking(), timing.ScrollDuration);
  TView().Ranking().UpdatePlayer(_climb.Player());
  if (share >= 1) TView().Ranking().Rows().takesTouches = true;
}

std::shared_ptr<LeagueRankingUpViewController> CreateLeagueRankingUpViewController(
    const Services& services, LeagueRanking oldRanking, int32_t newRankingPosition) {
  return core::Make<LeagueRankingUpViewController>(services, std::move(oldRanking), newRankingPosition);
}

}  // namespace ui
