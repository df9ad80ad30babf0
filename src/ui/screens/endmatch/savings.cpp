#include "ui/screens/endmatch/savings.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/numbers.h"
#include "engine/core/tween.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/champion_badge.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "metagame/shop/coins_piggy_bank.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/endmatch/end_match_view.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/offers/champion_badge_view.h"
#include "ui/screens/tutorial/storyboard.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using core::Vector2;
using theme::Tone;

namespace {

Image& CreateGround(theme::Parent parent, const char* name) {
  constexpr Vector2 size{1045, 330};
  Image& ground = theme::CreatePanel(parent, {}, theme::CardSurface(Tone::Violet));
  ground.GetObject().name = name;
  ground.takesTouches = false;
  EndMatchView::Place(ground, 40, 1700, size);
  return ground;
}

}  // namespace

// The badge

EndMatchChampionBadgeView& EndMatchChampionBadgeView::Create(theme::Parent parent) {
  Image& ground = CreateGround(parent, "EndMatchChampionBadgeView");
  auto& view = ground.GetObject().Add<EndMatchChampionBadgeView>();
  theme::Pin(ChampionBadgeView::Create(ground, 310), {0, 0.5f}, {170, 0}, {310, 310});
  theme::Lettering words = theme::Caption(Tone::Violet, 46).At(Align::Left);
  words.style.leastScale = 0.6f;
  view._badgeBonus = &theme::Pin(theme::CreateText(ground, "", words), {0, 1}, {535, -62}, {410, 64});
  Image& earned = theme::CreateLabel(ground, "gem", "", Surface(core::Color::Clear));
  theme::Pin(earned, {1, 1}, {-150, -62}, {240, 80});
  view._earnedGems = &theme::CaptionOf(earned);
  theme::Dress(*view._earnedGems, theme::Number(64));
  view._progressBar = &theme::Pin(ChampionBadgeProgressBarView::Create(ground, 650), {1, 0}, {-370, 112},
                                  {650, ChampionBadgeProgressBarView::Height});
  return view;
}

void EndMatchChampionBadgeView::Setup(const Services& services, int32_t level, const Gems& gems) {
  _gems = gems;
  const ChampionBadgeAssets::Look look = ChampionBadgeAssets::Of(services, level);
  GetTransform().Children()[0].GetObject().Get<ChampionBadgeView>()->Setup(services, look);
  Localizer::ApplyLocalization(_badgeBonus.Get(), "champion_badge_bonus",
                               {ToUpper(Localizer::Localize(look.NameKey)).Text});
  _progressBar->Setup(gems.Start, gems.Min, gems.Max);
  _earnedGems->SetText("+0");
}

void EndMatchChampionBadgeView::PlayProgressBarAnimation() {
  constexpr float seconds = 1;
  core::Tween::Run(*this, seconds, [this](float way) { Show(way); });
}

// Counts the gems in ten steps. Gems that no longer fit into the badge are lost.
void EndMatchChampionBadgeView::Show(float way) {
  const auto isReady = [&](int32_t gems) { return gems >= _gems.Min ? 1.f : 0.f; };
  _progressBar->Show(std::min(float(_gems.Start) + float(_gems.Earned) * way, float(_gems.Max)),
                     std::lerp(isReady(_gems.Start), isReady(_gems.Start + _gems.Earned), way));
  if (_gems.Start >= _gems.Max) _earnedGems->look.fill = core::Lerp(core::Color::White, Tone::Red.light, way);
  std::string counted = "+" + std::to_string(int32_t(way * 10) * _gems.Earned / 10);
  if (counted == _earnedGems->GetText()) return;
  _earnedGems->SetText(std::move(counted));
  GemsCounted();
}

// The bank

EndMatchCoinsPiggyBankView& EndMatchCoinsPiggyBankView::Create(theme::Parent parent, int32_t coins,
                                                               int32_t earnedCoins) {
  Image& ground = CreateGround(parent, "EndMatchCoinsPiggyBankView");
  theme::Pin(theme::CreateIcon(ground, "coin_chest"), {0, 0.5f}, {180, 0}, {270, 270});
  theme::Lettering words = theme::Caption(Tone::Violet, 46).At(Align::Left);
  words.style.leastScale = 0.6f;
  Text& title = theme::Pin(theme::CreateText(ground, "", words), {0, 1}, {535, -72}, {410, 64});
  Localizer::ApplyLocalization(&title, "coins_piggy_bank_title");
  const auto amount = [](Image& label, std::string text, float size) -> Image& {
    theme::Dress(theme::CaptionOf(label), theme::Number(size));
    theme::CaptionOf(label).SetText(std::move(text));
    return label;
  };
  theme::Pin(amount(theme::CreateLabel(ground, "coin", "", Surface(core::Color::Clear)),
                    "+ " + std::to_string(earnedCoins), 64),
             {1, 1}, {-170, -72}, {280, 80});
  theme::Pin(amount(theme::CreateLabel(ground, "coin", ""), std::to_string(coins), 84), {1, 0}, {-370, 106},
             {650, 128});
  return ground.GetObject().Add<EndMatchCoinsPiggyBankView>();
}

// What was saved

EndMatchSavings::EndMatchSavings(const Services& services) : _services(services) {
  const metagame::MetagameChampionBadgeCache& badge = *_services->Caches->ChampionBadgeCache;
  if (badge.HasBadge() && !badge.Current().UsedLastChance) _gemsBefore = badge.Current().HardCurrency;
}

std::vector<EndMatchTrack> EndMatchSavings::Setup(EndMatchView& view, int32_t score) const {
  const bool hasBank = _services->Configuration->RemoteConfiguration().CoinsPiggyBank.Enabled;
  std::vector<EndMatchTrack> tracks = hasBank ? SetupCoinsPiggyBank(view) : SetupChampionBadge(view, score);
  if (!tracks.empty()) view.EnableCurrencySavingAnimation();
  return tracks;
}

std::vector<EndMatchTrack> EndMatchSavings::SetupCoinsPiggyBank(EndMatchView& view) const {
  const metagame::CoinsPiggyBankCache& bank = *_services->Caches->CoinsPiggyBankCache;
  if (!bank.IsAvailable() || bank.IsMaxedOut()) return {};
  constexpr EndMatchTrack track = EndMatchTrack::CoinsPiggyBankAnimation;
  EndMatchCoinsPiggyBankView::Create(view.Track(track), bank.Value()->SoftCurrency,
                                     bank.Value()->CoinsEarnedOnLastPlayedMatch);
  view.Own(view.ProgressBarPlays.Add([sounds = _services->MetagameAudio] { sounds->PlayUpgradePoint(); }));
  return {track};
}

std::vector<EndMatchTrack> EndMatchSavings::SetupChampionBadge(EndMatchView& view, int32_t score) const {
  using enum EndMatchTrack;
  const metagame::MetagameChampionBadgeCache& badge = *_services->Caches->ChampionBadgeCache;
  if (!badge.HasBadge() || badge.IsExpired() || score <= 0) return {};
  const metagame::ChampionBadge& current = *badge.CurrentBadge();
  const float multiplier =
      badge.Instances().GetActiveEventCustomization(_services->Clock->Now()).HardCurrencyPerPointMultiplier;
  const int32_t earned = core::TruncToInt32(multiplier * float(current.HardCurrencyPerPoint * score));
  auto& widget = EndMatchChampionBadgeView::Create(view.Track(ChampionBadgeInAnimation));
  widget.Setup(_services, current.Level,
               {.Start = badge.HasJustUnlocked() ? 0 : _gemsBefore,
                .Earned = earned,
                .Min = current.MinHardCurrency,
                .Max = current.MaxHardCurrency});
  view.Own(widget.GemsCounted.Add([sounds = _services->MetagameAudio] { sounds->PlayUpgradePoint(); }));
  view.ProgressBarPlays.Add<&EndMatchChampionBadgeView::PlayProgressBarAnimation>(&widget);
  const EndMatchTrack bar = badge.Current().HardCurrency < current.MaxHardCurrency
                                ? ChampionBadgeProgressBarNormal
                            : badge.JustBecameFull() ? ChampionBadgeProgressBarFull
                                                     : ChampionBadgeProgressBarOverflow;
  return {ChampionBadgeInAnimation, ChampionBadgeOutAnimation, bar};
}

void EndMatchSavings::Explain(ViewController& screen, EndMatchView& view) const {
  using metagame::Tutorials;
  if (_services->Caches->TutorialCache->GetTutorialStep(Tutorials::ChampionBadgeTutorial) != 0) return;
  view.PauseAnimation();
  StoryboardPresenter::Begin(_services, screen)
      .ThenShowMessage({.Text = Localizer::Localize("tutorial_champion_badge_0")})
      .ThenExecute([services = _services, view = core::Ref<EndMatchView>(&view)] {
        CreateTutorialClient(services)->FinishTutorialStep(Tutorials::ChampionBadgeTutorial, 0).Forget();
        if (view) view->ResumeAnimation();
      })
      .Run();
}

}  // namespace ui
