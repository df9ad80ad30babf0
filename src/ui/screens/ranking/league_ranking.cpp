#include "ui/screens/ranking/league_ranking.h"

#include "assets/factories/bag_assets_repository.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/leagues/league_utils.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/social/metagame_leagues_client.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/pinned_list.h"
#include "ui/screens/common/player_row.h"

namespace ui {

using metagame::LeaguePlayerEntry;

namespace {

constexpr float kHead = 150, kSeparator = 70;

// A player's row, and the bag for his place over its right end.
RectTransform& FillCell(RectTransform& cell) {
  theme::RectOf(PlayerRowView::Create(cell)).Fill();
  Image& bag = theme::CreateIcon(cell, "", 84);
  bag.takesTouches = false;
  theme::Pin(bag, {1, 0.5f}, {-95, 0}, {84, 84});
  return cell;
}

}  // namespace

const LeaguePlayerEntry* LeagueRows::At(int row) const {
  if (row == PromotionRow() || row == DemotionRow()) return nullptr;
  const int lines = (HasPromotion() && row > PromotionRow()) + (HasDemotion() && row > DemotionRow());
  return &Ranking.Entries.at(size_t(row - lines));
}

std::optional<int> LeagueRows::PlayerRow() const {
  for (int row = 0; row < Count(); ++row)
    if (const LeaguePlayerEntry* entry = At(row); entry && entry->IsPlayer) return row;
  return std::nullopt;
}

LeagueRankingView& LeagueRankingView::Create() {
  RectTransform& whole = RectTransform::Create("LeagueRankingView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<LeagueRankingView>();
  RectTransform& head = theme::CreatePanel(whole, {}, theme::DarkPanel).GetRect();
  head.SetAnchors({0, 1}, {1, 1});
  head.SetOffsets({theme::Margin, -kHead}, {-theme::Margin, 0});
  view._leagueImage = &theme::Pin(theme::CreateIcon(head, ""), {0, 0.5f}, {84, 0}, {120, 120});
  view._leagueLabel = &theme::CreateText(head, "", theme::Strong(core::Color::White, 56).At(Align::Left));
  view._leagueLabel->GetRect().Fill(170, 0, 420, 0);
  view._time = &DateCountdown::Create(head, 44);
  theme::Pin(*view._time, {1, 0.5f}, {-200, 0}, {360, 70});

  RectTransform& room = RectTransform::Create("Room", &whole);
  room.Fill(theme::Margin, 0, theme::Margin, kHead + theme::Gap);
  view._list = &PinnedList::Create(room, PlayerRowView::Height);
  FillCell(view._list->Pinned());
  view._list->Pinned()
      .Children()[0]
      .GetObject()
      .Get<PlayerRowView>()
      ->Clicked.Add<&LeagueRankingView::JumpToPlayer>(&view);
  view._notice = &LoadingNotice::Create(room);

  const auto hidden = [&](const char* name) -> RectTransform& {
    RectTransform& cell = RectTransform::Create(name, &whole);
    cell.GetObject().SetActive(false);
    return cell;
  };
  view._cell = &FillCell(hidden("LeagueRankingViewCell")).GetObject().Add<ListCell>();
  RectTransform& separator = hidden("Separator");
  theme::CreatePill(separator, "").GetRect().Fill(0, 6, 0, 6);
  view._separator = &separator.GetObject().Add<ListCell>();
  view._list->GetScroll().SetDelegate(&view);
  return view;
}

void LeagueRankingView::JumpToPlayer() { _list->JumpToOwnRow(); }

void LeagueRankingView::Setup(const metagame::PlayerLeagueInfo& league) {
  _leagueImage->sprite = Sprites::Find(metagame::LeagueUtils::GetLeague(league.Type).SpriteName);
  Localizer::ApplyLocalization(_leagueLabel.Get(), league.NameKey);
}

void LeagueRankingView::SetRankingInfo(const Services& services, LeagueRows rows,
                                       metagame::LeagueRewardsInfo rewards) {
  _services = services;
  _rows = std::move(rows);
  _rewardsInfo = std::move(rewards);
  _notice->Hide();
  _list->GetObject().SetActive(true);
  _list->GetScroll().Reload();
  const std::optional<int> player = _rows.PlayerRow();
  if (player) Show(_list->Pinned(), *_rows.At(*player));
  _list->SetOwnRow(player);
  _list->JumpToOwnRow(false);
}

void LeagueRankingView::SetRemainingTime(int64_t secondsLeft) {
  _time->SetRemainingTime(std::max<int64_t>(0, secondsLeft));
}

void LeagueRankingView::ShowLoading() {
  _list->GetObject().SetActive(false);
  _notice->ShowLoading();
}

void LeagueRankingView::ShowError() {
  _notice->ShowMessage(Localizer::Localize("popup_ranking_error_description"));
}

float LeagueRankingView::GetCellViewSize(RecyclingList&, int row) {
  return _rows.At(row) ? PlayerRowView::Height : kSeparator;
}

ListCell* LeagueRankingView::GetCellView(RecyclingList& list, int row, int) {
  if (const LeaguePlayerEntry* entry = _rows.At(row)) {
    ListCell& cell = list.Take(*_cell);
    Show(cell.GetTransform(), *entry);
    return &cell;
  }
  ListCell& cell = list.Take(*_separator);
  const bool isPromotion = row == _rows.PromotionRow();
  Image& pill = *cell.GetTransform().Children()[0].GetObject().Get<Image>();
  const theme::Tone& tone = isPromotion ? theme::Tone::Green : theme::Tone::Red;
  pill.surface = theme::PillSurface(tone);
  theme::Dress(theme::CaptionOf(pill), theme::Caption(tone, 36));
  Localizer::ApplyLocalization(&theme::CaptionOf(pill), isPromotion ? "league_promotion" : "league_demotion");
  return &cell;
}

void LeagueRankingView::Show(core::Transform& cell, const LeaguePlayerEntry& entry) const {
  const metagame::LeagueRewardInfo* reward = _rewardsInfo.GetPositionsReward(entry.Rank);
  assets::BagAssetsRepository::Bag bagAssets;
  if (reward && reward->Chests.begin() != reward->Chests.end())
    bagAssets = _services->BagAssets->GetBagAssetsByType(reward->Chests.begin()->first);
  cell.Children()[0].GetObject().Get<PlayerRowView>()->Setup(
      _services, {.Place = entry.Rank,
                  .Name = entry.Name,
                  .PictureUrl = entry.ProviderUserPicUrl,
                  .Score = MetagameUtil::FormatBigNumber(entry.Earnings, 1),
                  .Change = bagAssets ? " " : "",
                  .IsPlayer = entry.IsPlayer});
  Image& bag = *cell.Children()[1].GetObject().Get<Image>();
  bag.GetObject().SetActive(bagAssets != nullptr);
  if (bagAssets) bag.sprite = Sprites::Find(bagAssets->BagSpriteAddress);
}

LeagueRankingViewController::LeagueRankingViewController(const Services& services)
    : LeagueHubTab(LeagueRankingView::Create()), _services(services) {
  TView().Updated.Add<&LeagueRankingViewController::UpdateRemainingTime>(this);
}

LocalizedString LeagueRankingViewController::GetName() const {
  return Localizer::Localize("league_tab_my_league");
}

void LeagueRankingViewController::UpdateRemainingTime() {
  TView().SetRemainingTime(_services->Caches->LeagueCache->LeagueSecondsLeft());
}

void LeagueRankingViewController::Present() {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  const metagame::MetagameConfigCollection& configs = *_services->Configs;
  TView().Setup(caches.LeagueCache->GetCurrentLeague());
  TView().ShowLoading();
  metagame::MetagameLeaguesClient(_services->ClientQueue, caches.LeagueCache, caches.BagCache,
                                  configs.TourConfig, configs.ClubSlamConfig)
      .GetTopnLeague(std::nullopt, /*invalidate=*/true)
      .Then(this, [this](const core::Task<metagame::LeagueRanking>& ranking) {
        if (ranking.IsCancelled()) return;
        if (ranking.HasFailed()) return TView().ShowError();
        const std::string& type = _services->Caches->LeagueCache->GetCurrentLeague().Type;
        TView().SetRankingInfo(_services, {ranking.Get()},
                               _services->Configs->LeaguesConfig->GetLeagueInfo(type).RewardInfos);
      });
}

}  // namespace ui
