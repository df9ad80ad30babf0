#include "ui/screens/trophyroad/grand_tour_season_end.h"

#include "assets/bundles/asset_bundle_library.h"
#include "engine/core/format.h"
#include "engine/ui/enclosures.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/player_row.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/screens/trophyroad/road_style.h"
#include "ui/screens/trophyroad/season_countdown.h"

namespace ui {

using core::Color;
using core::Vector2;

constexpr float kWidth = theme::PopupWidth - 2 * 64;

// A season

GrandTourLogoView& GrandTourLogoView::Create(core::Transform& parent) {
  RectTransform& rect = RectTransform::Create("GrandTourLogoView", &parent);
  auto& view = rect.GetObject().Add<GrandTourLogoView>();
  view._grandTourLogoImage = &theme::Place(CreateTourLogo(rect, 190), {0, 70}, {190, 190});
  view._seasonTitle = &theme::Place(theme::CreateText(rect, "", theme::Caption(theme::Tone::Player, 44)),
                                    {0, -66}, {380, 60});
  view._trophies = &theme::Place(theme::CreateLabel(rect, "trophy", ""), {0, -134}, {220, 62});
  return view;
}

void GrandTourLogoView::Setup(const assets::TrophyRoadTourAssets* look, const LocalizedString& seasonTitle,
                              std::string_view trophyIcon, int32_t trophiesNumber) {
  const theme::Tone& gold = theme::Tone::Gold;
  const Fill fill = look ? Fill(look->Light, look->Dark) : gold.Fill();
  _grandTourLogoImage->surface = Surface(fill, 95).Border(10);
  theme::IconOf(*_grandTourLogoImage).sprite = Sprites::Find(look ? look->Logo : "star");
  Localizer::ApplyLocalization(_seasonTitle.Get(), seasonTitle);
  theme::IconOf(*_trophies).sprite = Sprites::Find(trophyIcon);
  theme::CaptionOf(*_trophies).SetText(core::FormatNumber(trophiesNumber, "N0"));
}

// The view

GrandTourSeasonEndView& GrandTourSeasonEndView::Create() {
  auto& view = PopupView::Create<GrandTourSeasonEndView>("GrandTourSeasonEndView", "grand_tour");
  view.SetupCloseButton(false);
  view.CreateStage();
  view.CreatePlayer();
  view._resetMsg = &view.AddText("");
  AnimatedButton& button = view.AddButton("Collect", "", view.ButtonClicked, theme::ButtonStyle::Green);
  view._buttonLabel = &theme::CaptionOf(button);
  return view;
}

// The previous season on the left, the new one on the right.
void GrandTourSeasonEndView::CreateStage() {
  _stage = &CreateTourGround(Panel(), Surface());
  _stage->GetObject().name = "Seasons";
  _stage->GetRect().SetSize({kWidth, 480});
  _previousSeasonView = &GrandTourLogoView::Create(_stage->GetTransform());
  _currentSeasonView = &GrandTourLogoView::Create(_stage->GetTransform());
  theme::Place(*_previousSeasonView, {-225, 40}, {400, 400});
  theme::Place(*_currentSeasonView, {225, 40}, {400, 400});
  theme::Place(theme::CreateIcon(*_stage, "next"), {0, 110}, {90, 90});
  _seasonLabel = &theme::Pin(theme::CreateText(*_stage, "", theme::Strong(Color::White, 34).At(Align::Left)),
                             {0, 0}, {230, 42}, {400, 50});
  RectTransform& time = theme::CreatePanel(*_stage, {}, theme::Chip).GetRect();
  time.SetAnchors({1, 0}, {1, 0});
  time.SetSize({430, 60});
  time.SetOffset({-235, 42});
  _remainingTime = &GrandTourSeasonCountdownView::Create(time, 32);
  _remainingTime->showsHours = true;
}

void GrandTourSeasonEndView::CreatePlayer() {
  Image& row = theme::CreatePanel(Panel(), {kWidth, 160}, theme::DarkPanel);
  row.GetObject().name = "Player";
  row.GetObject().Add<RectMask>();
  _playerProfileImage = &theme::Pin(PlayerPictureView::Create(row, 120), {0, 0.5f}, {86, 0}, {120, 120});
  _playerName = &theme::CreateText(row, "", theme::Strong(Color::White, 48).At(Align::Left));
  _playerName->GetRect().Fill(172, 0, 330, 0);
  _rankingContainer = &RectTransform::Create("Ranking", &row.GetTransform());
  _rankingContainer->SetAnchors({1, 0.5f}, {1, 0.5f});
  _rankingContainer->SetSize({290, 150});
  _rankingContainer->SetOffset({-165, 0});
  _rankingVfx = &theme::Place(theme::CreateIcon(*_rankingContainer, "rays"), {0, -14}, {260, 260});
  _rankingVfx->color = theme::PaleGold.WithAlpha(0.5f);
  _rankingVfx->takesTouches = false;
  theme::Place(CreateLocalizedText(*_rankingContainer, "ranking", theme::Strong(theme::Pale, 32)), {0, 46},
               {290, 44});
  _rankingPositionLabel =
      &theme::Place(theme::CreateText(*_rankingContainer, "", theme::Number(84)), {0, -20}, {290, 96});
  _rankingPositionLabel->GetObject().name = "Position";
}

void GrandTourSeasonEndView::Setup(const Services& services, Season previous, Season current) {
  _trophyRoadAssetsFactory.emplace(services->AssetBundleLibrary);
  _previousSeason = std::move(previous);
  _currentSeason = std::move(current);
  const auto& player = *services->Caches->PlayerCache;
  _playerName->SetText(player.Name());
  _playerProfileImage->SetupPlayer(services);
  Localizer::ApplyLocalization(
      _resetMsg.Get(),
      _currentSeason->IsGrandTourSeparate
          ? Localizer::Localize("grand_tour_season_start_description")
          : Localizer::Localize("trophy_road_reset_trophies_popup", {_currentSeason->MinTrophiesToReset}));
  Localizer::ApplyLocalization(_buttonLabel.Get(),
                               _previousSeason->ClaimedMarkers ? "button_collect" : "button_got_it");
  SetupSeasons();
  ShowPlacement(_previousSeason->Ranking);
  _remainingTime->Setup(_currentSeason, "ends_in");
}

void GrandTourSeasonEndView::SetupSeasons() {
  const auto usual = _trophyRoadAssetsFactory->GetTourAssetsByArena("GrandTour");
  ShowSeason(*_previousSeasonView, *_previousSeason, usual.get());
  ShowSeason(*_currentSeasonView, *_currentSeason, usual.get());
  SetBackground(usual ? *usual
                      : assets::TrophyRoadTourAssets{theme::Tone::Gold.light, theme::Tone::Gold.foot});
  if (const auto& current = _currentSeason->GrandTourSeasonAssets)
    Localizer::ApplyLocalization(_seasonLabel.Get(), "season_starts_at", {current->seasonNumber});

  // Seasons may have their own looks, which are loaded later.
  const auto customize = [this](size_t index, GrandTourLogoView& logo, const Season& season) {
    const auto& its = season.GrandTourSeasonAssets;
    if (!its || its->IsBundleEmpty()) return;
    _looks[index] = _trophyRoadAssetsFactory->GetGrandTourAssets(*its)->ApplyToCallback(
        [this, index, &logo, &season](const auto& look) {
          if (!look) return;
          ShowSeason(logo, season, look.get());
          if (index == 1) SetBackground(*look);
        });
  };
  customize(0, *_previousSeasonView, *_previousSeason);
  customize(1, *_currentSeasonView, *_currentSeason);
}

void GrandTourSeasonEndView::ShowSeason(GrandTourLogoView& view, const Season& season,
                                        const assets::TrophyRoadTourAssets* look) {
  LocalizedString title;
  if (const auto& its = season.GrandTourSeasonAssets) {
    title = Localizer::Localize("season_number", {its->seasonNumber});
    title.Text = "GT " + title.Text;
  }
  view.Setup(look, title, season.IsGrandTourSeparate ? "crown" : "trophy", season.Trophies);
}

void GrandTourSeasonEndView::SetBackground(const assets::TrophyRoadTourAssets& look) {
  _stage->surface = Surface({look.Light, look.Dark}, 36);
}

void GrandTourSeasonEndView::ShowPlacement(int32_t rank) {
  _rankingContainer->GetObject().SetActive(rank >= 1);
  if (rank < 1) return;
  _rankingPositionLabel->SetText(std::to_string(rank));
  _rankingVfx->GetObject().SetActive(rank <= 3);
  const auto colors = _trophyRoadAssetsFactory->GetPlacementColorCollection();
  const auto* placement = colors ? colors->GetPlacementDto(colors->KeyOf(rank)) : nullptr;
  if (placement) _rankingPositionLabel->look.fill = {placement->Light, placement->Dark};
}

// The controller

GrandTourSeasonEndViewController::GrandTourSeasonEndViewController(const Services& services)
    : PopupViewController(GrandTourSeasonEndView::Create()),
      _services(services),
      _rewardHandler(core::Make<RewardHandler>(services)),
      _previousGrandTourSeason(services->Caches->TrophyRoadCache->PreviousGrandTourSeason().value()) {
  TView().ButtonClicked.Add<&GrandTourSeasonEndViewController::OnButtonClicked>(this);
}

std::shared_ptr<GrandTourSeasonEndViewController> CreateGrandTourSeasonEndViewController(
    const Services& services) {
  return core::Make<GrandTourSeasonEndViewController>(services);
}

void GrandTourSeasonEndViewController::Present() {
  _previousGrandTourSeason.SetSeenGrandTourSeasonEnd(true);
  TView().Setup(_services, _previousGrandTourSeason,
                _services->Caches->TrophyRoadCache->CurrentGrandTourSeason().value());
  PopupViewController::Present();
}

void GrandTourSeasonEndViewController::OnButtonClicked() {
  if (!std::exchange(_isClaiming, true)) ClaimAndClose().Forget();
}

core::Task<> GrandTourSeasonEndViewController::ClaimAndClose() {
  if (const metagame::RewardList rewards = CollectRewards(); !rewards.empty()) {
    _rewardHandler->Bind(*this);
    const auto showing = _rewardHandler->ShowRewardsAsync(rewards, metagame::RewardOrigin::TrophyRoad,
                                                          _cancellationTokenSource.Token());
    co_await showing.Ended();
    if (showing.IsCancelled()) co_return;
    showing.Forget();
  }
  Close();
}

// Leaves out bags, which are opened on the home screen.
metagame::RewardList GrandTourSeasonEndViewController::CollectRewards() const {
  metagame::RewardList rewards;
  if (!_previousGrandTourSeason.ClaimedMarkers) return rewards;
  for (const auto& reward :
       _services->PlayerRewarder->GetRewardsData(*_previousGrandTourSeason.ClaimedMarkers))
    if (reward->Category() != metagame::RewardCategory::BagRewardCategory)
      rewards.push_back(std::make_shared<metagame::RewardBase>(*reward));
  return rewards;
}

void GrandTourSeasonEndViewController::Destroy() {
  _cancellationTokenSource.Cancel();
  PopupViewController::Destroy();
}

}  // namespace ui
