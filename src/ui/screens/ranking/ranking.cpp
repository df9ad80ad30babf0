#include "ui/screens/ranking/ranking.h"

#include "engine/core/tween.h"
#include "engine/core/utf8.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/social/ranking_clients.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/profile/profile_hub.h"

namespace ui {

using metagame::LeaderboardData;
using metagame::RankingEntry;

CharacterScopedRankingViewController::CharacterScopedRankingViewController(const Services& services,
                                                                           CharacterRanking characters)
    : LeagueHubTab(RankingView::Create()), _services(services), _characters(std::move(characters)) {
  RankingView& view = TView();
  view.CellClicked.Add<&CharacterScopedRankingViewController::CellClicked>(this);
  if (!_characters.Selection) return;
  view.SetupScopeTabs();
  view.CharacterSelector().Setup(services, _characters.Options);
  view.ScopeClicked.Add<&CharacterScopedRankingViewController::OnScope>(this);
  view.CharacterSelector().Selected.Add<&CharacterScopedRankingViewController::OnCharacterSelected>(this);
}

void CharacterScopedRankingViewController::Present() {
  if (CharacterRankingSelection* selection = _characters.Selection.get()) {
    _selectionChanged = selection->Changed.Add([this] { OnSelectionChanged(); });
    ApplyScopeState(false);
    if (selection->Scroll)
      TView().CharacterSelector().SetScrollNormalized(*selection->Scroll);
    else
      TView().CharacterSelector().FocusOnCharacter(selection->SelectedCharacterId(), false);
  }
  LoadBoard();
}

void CharacterScopedRankingViewController::Dismiss() {
  StopLoading();
  _selectionChanged = {};
  if (_characters.Selection)
    _characters.Selection->Scroll = TView().CharacterSelector().GetScrollNormalized();
}

void CharacterScopedRankingViewController::StopLoading() {
  if (_loadDebounce) _loadDebounce->Kill();
  ++_loadGeneration;
  std::exchange(_loading, {}).Cancel();
}

std::string CharacterScopedRankingViewController::SelectedCharacterId() const {
  const bool isOfCharacter = _characters.Selection && _characters.Selection->IsChampions();
  return isOfCharacter ? _characters.Selection->SelectedCharacterId() : "";
}

// Scrolls to the selected champion when the list of champions unfolds. It can't scroll while it is folded.
void CharacterScopedRankingViewController::OnScope(RankingScope scope) {
  _characters.Selection->SetScope(scope);
  TView().CharacterSelector().FocusOnCharacter(_characters.Selection->SelectedCharacterId(), false);
}

void CharacterScopedRankingViewController::ApplyScopeState(bool animate) {
  TView().CharacterSelector().SetSelected(_characters.Selection->SelectedCharacterId());
  TView().SetScope(_characters.Selection->Scope(), animate);
}

// Loads after a short delay: if the player tries several champions quickly, only the last one is loaded.
void CharacterScopedRankingViewController::OnSelectionChanged() {
  ApplyScopeState(true);
  TView().ShowLoading();
  StopLoading();
  _loadDebounce = &core::Tween::Run(*this, 0.2f, [](float) {}).InRealTime().OnEnd([this] { LoadBoard(); });
}

void CharacterScopedRankingViewController::LoadBoard() {
  TView().ShowLoading();
  TView().SetNoEntryExpanded(false, true);
  LoadRows(SelectedCharacterId()).Then(this, [this, generation = ++_loadGeneration](const auto& loaded) {
    if (generation == _loadGeneration) Show(loaded);
  });
}

void CharacterScopedRankingViewController::Show(const core::Task<std::optional<RankingRows>>& loaded) {
  if (loaded.IsCancelled()) return;
  if (!loaded.HasSucceeded() || !loaded.Get()) return TView().ShowError();
  const RankingRows& rows = *loaded.Get();
  TView().SetNoEntryExpanded(!SelectedCharacterId().empty() && !rows.PlayerRow(), true);
  TView().SetDatabase(_services, rows);
}

void CharacterScopedRankingViewController::CellClicked(const RankingEntry& entry,
                                                       const core::Transform& row) {
  if (entry.IsPlayer) return;
  const TooltipView::Choice profile{"match_history_see_profile", [this, id = entry.PublicId] {
                                      RootViewController->PresentViewController(
                                          CreateProfilePopupHubViewController(_services, {.PlayerId = id}));
                                    }};
  TView().Offer(row, entry.PublicId, {&profile, 1});
}

RankingViewController::RankingViewController(const Services& services, metagame::RankingType type,
                                             CharacterRanking characters)
    : CharacterScopedRankingViewController(services, std::move(characters)), _rankingType(type) {
  if (type == metagame::RankingType::GlobalGrandTour) TView().SetupGrandTour();
}

LocalizedString RankingViewController::GetName() const { return Localizer::Localize("league_tab_global"); }

core::Task<std::optional<RankingRows>> RankingViewController::LoadRows(std::string characterId) {
  metagame::MetagameRankingClient client(_services->ClientQueue, _services->Caches->PlayerCache);
  LeaderboardData top = co_await client.GetGlobalRanking(_rankingType, characterId, _loading.Token());
  if (top.Players.empty()) {
    RankingRows alone;
    if (top.Self) alone.Entries.push_back(*top.Self);
    co_return alone;
  }
  const core::Task<LeaderboardData> asking =
      client.GetGlobalRankingAroundPlayer(_rankingType, characterId, _loading.Token());
  co_await asking.Ended();
  LeaderboardData around;
  if (asking.HasSucceeded()) around = asking.Get();
  // If the players around the local player couldn't be loaded, the local player must be in the top list. The
  // rankings of a champion and of the Grand Tour are exempt, as not everybody has a place in them.
  const bool isComplete = !around.Players.empty() || !characterId.empty() ||
                          _rankingType == metagame::RankingType::GlobalGrandTour ||
                          std::ranges::any_of(top.Players, &RankingEntry::IsPlayer);
  if (!isComplete) co_return std::nullopt;
  co_return RankingRows::Join(std::move(top.Players), std::move(around.Players));
}

LocalizedString RegionRankingViewController::GetName() const {
  LocalizedString name = Localizer::Localize("region_label");
  if (!_countryCode.empty()) name.Text += " (" + core::utf8::ToUpper(_countryCode) + ")";
  return name;
}

core::Task<std::optional<RankingRows>> RegionRankingViewController::LoadRows(std::string characterId) {
  metagame::MetagameLeaderboardClient client(_services->ClientQueue, _services->Caches->PlayerCache);
  const LeaderboardData data = co_await client.GetLeaderboard(characterId, _loading.Token());
  RankingRows rows{.Entries = RankingComparer::SortRanking(data.Players)};
  if (data.Self && !rows.PlayerRow()) rows.Entries.push_back(*data.Self);
  co_return rows;
}

}  // namespace ui
