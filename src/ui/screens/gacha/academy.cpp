#include "ui/screens/gacha/academy.h"

#include "analytics/rudara_analytics.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/downloader.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "foundation/client/safe_area.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "metagame/player/player.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/cards/card_widgets.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/horizontal_carousel.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/gacha/buy_tickets.h"
#include "ui/screens/gacha/gacha_cache.h"
#include "ui/screens/gacha/roulette_tutorial.h"
#include "ui/screens/rewards/prize_card.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/support/customer_support.h"

namespace ui {

using core::Vector2;
using metagame::GachaPrize;
using theme::ButtonStyle;
using theme::Tone;

static constexpr const char* kMovesBundle = "signaturemovesassetbundle";

// The view

constexpr float kFootHeight = 1276, kCard = 244;

// Adds lights at the ribbon's ends. Each has two layers of rays, which turn in opposite directions.
static void AddLights(Image& ribbon) {
  constexpr float size = 210, secondsARound = 4;
  for (const float side : {-1.f, 1.f}) {
    const Vector2 end{side * 356, 14};
    theme::Place(theme::CreateIcon(ribbon, "glow"), end, {size, size});
    for (const float way : {-1.f, 1.f}) {
      Image& rays = CreateTurningRays(ribbon, size, core::Color::White.WithAlpha(0.6f), secondsARound);
      theme::Place(rays, end, {size, size}).GetTransform().SetLocalScale({way, 1, 1});
    }
  }
}

GachaMainView& GachaMainView::Create() {
  auto& view = Canvas::Create("GachaMainView").GetObject().Add<GachaMainView>();
  CreateAcademyGround(view, 620);
  RectTransform& free = RectTransform::Create("Free", &view.GetTransform());
  free.Fill();
  auto& safe = free.GetObject().Add<foundation::SafeArea>();
  for (foundation::SafeAreaSide* side : {&safe.top, &safe.bottom}) side->enabled = true;
  view._group = &free.GetObject().Add<Group>();

  constexpr float low = 2200;
  const bool isLow = theme::RectOf(view).Size().y < low;
  const float below = isLow ? 60 : 200, behindFoot = isLow ? 108 : 160;
  RectTransform& foot = RectTransform::Create("Foot", &free);
  foot.SetAnchors({0, 0}, {1, 0});
  foot.SetPivot({0.5f, 0});
  foot.SetSizeDelta({0, kFootHeight});
  foot.SetOffset({0, below});

  // The champions fill the remaining room.
  view._championsRoom = &RectTransform::Create("ChampionsRoom", &free);
  view._championsRoom->Fill(0, below + kFootHeight - behindFoot, 0, 250);
  view._championsRoom->SetAsFirst();
  view._champions = &GachaFeaturedCharactersView::Create(*view._championsRoom);
  RectTransform& champions = theme::RectOf(*view._champions);
  champions.SetAnchors({0.5f, 0}, {0.5f, 0});
  champions.SetPivot({0.5f, 0});
  champions.SetOffset({});
  view._championsRoom->Resized.Add<&GachaMainView::FitChampions>(&view);

  // The head
  const auto header = [&](const char* name, const char* icon, const ButtonStyle& style, float anchor,
                          core::Event<>& clicked) {
    auto& button = theme::CreateIconButton<AnimatedButton>(free, icon, style);
    button.GetObject().name = name;
    theme::Pin(button, {anchor, 1}, {anchor > 0 ? -88.f : 88.f, -124}, {96, 96});
    view.Own(button.Clicked.Add([&clicked] { clicked(); }));
    return &button;
  };
  header("Info", "info", ButtonStyle::Blue, 0, view.InfoClicked);
  header("Close", "cross", ButtonStyle::Red, 1, view.CloseClicked)->SoundType = ButtonSoundType::Back;
  theme::Pin(CreateAcademyTitle(free), {0.5f, 1}, {0, -122}, {700, 110});
  Image& chip = theme::CreatePanel(free, {}, theme::Chip);
  theme::Pin(chip, {0.5f, 1}, {0, -218}, {490, 64});
  view._countdown = &DateCountdown::Create(chip.GetTransform(), 36);
  view._countdown->SetLabel(Localizer::Localize("ends_in"));

  // The foot. `y` counts down from its upper edge.
  const auto place = [](auto& widget, float x, float y, Vector2 size) -> auto& {
    return theme::Pin(widget, {0.5f, 1}, {x, -y}, size);
  };
  Image& ribbon = place(theme::CreateIcon(foot, "ribbon"), 0, 46, {900, 148});
  ribbon.GetObject().Add<Group>();
  view._ribbon = &ribbon;
  AddLights(ribbon);
  theme::Place(CreateLocalizedText(ribbon, "gacha_featured_widget", theme::Caption(Tone::Red, 44)), {0, 14},
               {680, 70});
  Image& panel =
      place(theme::CreatePanel(foot, {}, Surface(Tone::Gold.Fill(), 36).Gloss(0.35f).Shadow(10, 8)), 0, 240,
            {1045, 216});
  panel.GetObject().name = "Jackpot";
  const theme::Lettering dark = theme::Strong(theme::Rgb(0x0D144D), 48);
  view._banner = &theme::Pin(theme::CreateText(panel, "", dark), {0.5f, 1}, {0, -56}, {960, 70});
  view._jackpotUnlocked = &theme::Pin(CreateLocalizedText(panel, "gacha_academy_jackpot_unlocked", dark),
                                      {0.5f, 1}, {0, -56}, {960, 70});
  view._jackpotUnlocked->GetObject().SetActive(false);
  view._progressBar = &theme::Pin(GachaProgressBarPresenter::Create(panel), {0.5f, 1}, {8, -144},
                                  GachaProgressBarPresenter::Size);

  RectTransform& strip = RectTransform::Create("Prizes", &foot);
  strip.SetAnchors({0, 1}, {1, 1});
  strip.SetOffsets({0, -386 - kCard}, {0, -386});
  view._carousel = &strip.GetObject().Add<HorizontalCarousel>();
  view._carousel->Spacing = 20;
  view._carousel->AutoCircling = true;
  view._carousel->Speed = 45;
  view._carousel->OnCircleBack.Add<&GachaMainView::OnCarouselRecycle>(&view);
  view.Own(strip.Resized.Add([&view] {  // wider windows need more cards
    if (!view._prizes.empty()) view.SetupCardCarousel(view._services, view._prizes);
  }));

  view._shardProgress =
      &place(AcademyShardProgressView::Create(foot), 0, 768, AcademyShardProgressView::Size);

  auto& tickets = theme::CreateButton<AnimatedButton>(foot, "", ButtonStyle::Blue);
  place(tickets, 0, 963, {501, 110}).GetObject().name = "Tickets";
  tickets.Clicked.Add<&GachaMainView::TicketsClicked>(&view);
  theme::Place(theme::CreateIcon(tickets, "ticket"), {-170, 0}, {110, 110});
  view._tickets =
      &theme::Place(theme::CreateText(tickets, "", theme::Caption(Tone::Blue, 56)), {-20, 0}, {210, 80});
  Image& plus = theme::CreatePanel(tickets, {}, theme::ButtonSurface(Tone::Green, 22));
  theme::Place(theme::CreateIcon(theme::Place(plus, {187, 2}, {76, 76}), "plus"), {}, {48, 48});
  view._ticketsButton = &tickets;

  AnimatedButton& single =
      view.CreatePullButton(foot, "PullOne", ButtonStyle::Blue, view._singlePullLabel, view._singlePullCost);
  place(single, -267, 1171, {510, 210}).Clicked.Add<&GachaMainView::SinglePullClicked>(&view);
  view._singlePull = &single;
  AnimatedButton& multi =
      view.CreatePullButton(foot, "PullMany", ButtonStyle::Green, view._multiPullLabel, view._multiPullCost);
  place(multi, 267, 1171, {510, 210}).Clicked.Add<&GachaMainView::MultiPullClicked>(&view);
  view._multiPull = &multi;

  view.FitChampions();  // for the current size of the screen

  const auto appear = std::make_shared<FxAlphaEffect>();
  view._transitionEnter = &free.GetObject().Add<FxActionPlayer>();
  view._transitionEnter->blockInput = true;  // a double tap that opens the academy must not pay for a pull
  view._transitionEnter->AddAction({appear, &free.GetObject(), 0.3});
  return view;
}

AnimatedButton& GachaMainView::CreatePullButton(theme::Parent parent, std::string name,
                                                const ButtonStyle& style, core::Ref<Text>& label,
                                                core::Ref<Text>& cost) {
  auto& button = theme::CreateButton<AnimatedButton>(parent, "", style);
  button.GetObject().name = std::move(name);
  label = &theme::Place(theme::CaptionOf(button), {0, 42}, {470, 90});
  theme::Dress(*label, theme::Caption(style, 64));
  theme::Place(theme::CreateIcon(button, &style == &ButtonStyle::Green ? "tickets" : "ticket"), {-50, -44},
               {100, 100});
  cost = &theme::Place(theme::CreateText(button, "", theme::Caption(style, 56).At(Align::Left)), {70, -44},
                       {110, 80});
  return button;
}

// Scales the champions, who stand on the ribbon, to the room that there is.
void GachaMainView::FitChampions() {
  const Vector2 room = _championsRoom->Size();
  constexpr Vector2 size = GachaFeaturedCharactersView::Size;
  _champions->GetTransform().SetLocalScale(core::Vector3::One * std::min(room.x / size.x, room.y / size.y));
}

void GachaMainView::SetupCardCarousel(const Services& services, std::vector<GachaPrize> prizes) {
  _services = services;
  _prizes = std::move(prizes);
  _carousel->GetObject().SetActive(!_prizes.empty());
  if (_prizes.empty()) return;
  _cards = _carousel->SetupCards<GachaPrizeCardView>(
      [](RectTransform& parent) -> GachaPrizeCardView& {
        return GachaPrizeCardView::Create(parent, {kCard, kCard});
      },
      kCard);
  _nextCard = _nextPrize = 0;
  for (size_t i = 0; i < _cards.size(); ++i) OnCarouselRecycle();
}

void GachaMainView::OnCarouselRecycle() {
  _cards[_nextCard]->WithPrize(_services, _prizes[_nextPrize]);
  _nextCard = (_nextCard + 1) % _cards.size();
  _nextPrize = (_nextPrize + 1) % _prizes.size();
}

RectTransform& GachaMainView::PlayButton() const { return theme::RectOf(*_singlePull); }

void GachaMainView::SetTimer(int64_t seconds) { _countdown->SetRemainingTime(seconds); }

void GachaMainView::UpdatePlayerTickets(int32_t tickets) { _tickets->SetText("x" + std::to_string(tickets)); }

void GachaMainView::ToggleBuyTicketButton(bool available) {
  theme::Dress(*_ticketsButton, available ? ButtonStyle::Blue : ButtonStyle::Grey);
}

void GachaMainView::UpdatePullButtons(int32_t entryFee, int32_t multiPullCount, bool canAffordSinglePull) {
  Localizer::ApplyLocalization(_singlePullLabel.Get(), "gacha_pulls_button_label", {1});
  _singlePullCost->SetText(std::to_string(entryFee));
  theme::Dress(*_singlePull, canAffordSinglePull ? ButtonStyle::Blue : ButtonStyle::Grey);
  _multiPull->GetObject().SetActive(multiPullCount > 1);
  Localizer::ApplyLocalization(_multiPullLabel.Get(), "gacha_pulls_button_label", {multiPullCount});
  _multiPullCost->SetText(std::to_string(entryFee * multiPullCount));
  theme::RectOf(*_singlePull)
      .SetOffset({multiPullCount > 1 ? -267.f : 0.f, theme::RectOf(*_singlePull).Offset().y});
}

void GachaMainView::UpdateJackpotBanner(int32_t pullsLeftForJackpot) {
  Localizer::ApplyLocalization(_banner.Get(), "gacha_academy_guaranteed_in_pulls", {pullsLeftForJackpot});
}

void GachaMainView::TickJackpotBanner(int32_t pullsLeftForJackpot) {
  UpdateJackpotBanner(pullsLeftForJackpot);
  TextHighlightPop::Play(*_banner, 0.36f);
}

void GachaMainView::PlayJackpotUnlocked() {
  if (_unlocking) _unlocking->Kill();
  _progressBar->SetChecked();  // until the next jackpot's amount replaces the tick
  Text& words = *_jackpotUnlocked;
  core::Transform& place = words.GetTransform();
  words.GetObject().SetActive(true);
  words.color.a = 0;
  place.SetLocalScale(core::Vector3::One * 0.9f);
  _banner->SetEnabled(false);
  core::Sequence& sequence = core::Sequence::Create(words);
  sequence.Append(core::TweenTo(words, words.color.a, 1, 0.27f))
      .Join(core::TweenLocalScale(place, core::Vector3::One * 1.04f, 0.27f))
      .Append(core::TweenLocalScale(place, core::Vector3::One, 1.17f))
      .Append(core::TweenTo(words, words.color.a, 0, 0.36f))
      .OnEnd([this] {
        _jackpotUnlocked->GetObject().SetActive(false);
        _banner->SetEnabled(true);
      });
  _unlocking = &sequence;
}

void GachaMainView::SetInteractable(bool interactable) { _group->takesTouches = interactable; }

void GachaMainView::SetStateTo(bool active) {
  _shardProgress->CompleteAnimation();
  if (_unlocking) _unlocking->Complete();
  SetActiveStateTo(active);
}

// The ribbon slides in below its champions.
void GachaMainView::TransitionEnter(std::function<void()> onComplete) {
  constexpr float way = 700;
  _transitionEnter->Play(0, std::move(onComplete));
  auto& ribbon = *_ribbon->GetObject().Get<Group>();
  ribbon.alpha = 0;
  core::TweenTo(ribbon, ribbon.alpha, 1, 1);
  RectTransform& rect = _ribbon->GetRect();
  core::Tween::Run(rect, 0.5f, [&rect, to = rect.Offset()](float progress) {
    rect.SetOffset(to - Vector2{(1 - progress) * way, 0});
  }).Eased(core::Ease::OutQuad);
}
void GachaMainView::TransitionExit(std::function<void()> onComplete) {
  SetInteractable(false);
  _transitionEnter->PlayReverse(0, std::move(onComplete));
}

// The screen

GachaMainViewController::GachaMainViewController(const Services& services)
    : ViewControllerImplementation(GachaMainView::Create()), _services(services) {
  GachaMainView& view = TView();
  view.CloseClicked.Add<&GachaMainViewController::ClosePopup>(this);
  view.InfoClicked.Add<&GachaMainViewController::Help>(this);
  view.TicketsClicked.Add<&GachaMainViewController::TicketsButtonClicked>(this);
  view.SinglePullClicked.Add<&GachaMainViewController::OnPressEnterGachaRoulette>(this);
  view.MultiPullClicked.Add<&GachaMainViewController::OnPressMultiPull>(this);
  view.Champions().SetFeaturedCharacters(services, Gacha().CurrentLevel());
}

const metagame::GachaInstance& GachaMainViewController::Gacha() const {
  return *GachaOf(_services)->GachaInstance();
}
int32_t GachaMainViewController::GetAmountOfGachaTickets() const {
  return _services->Caches->PlayerTokensCache->GetAmountOf(GachaOf(_services)->TokenKind());
}
int32_t GachaMainViewController::GetMaxAffordablePulls() const {
  return GachaPullRules::MaxAffordablePulls(GetAmountOfGachaTickets(), Gacha().EntryFee(),
                                            metagame::GachaTourConfiguration::MaxPulls);
}
int32_t GachaMainViewController::GetPullsLeftForJackpot() const {
  return std::max(Gacha().CurrentLevel().MaxDraws - Gacha().PlayerGachaInformation.Draws, 0);
}
int32_t GachaMainViewController::PullsLeftForNextJackpot(int32_t pullsAfterJackpot) const {
  const metagame::GachaLevel& next =
      Gacha().CurrentTourConfig().GetClampedLevel(Gacha().PlayerGachaInformation.Level + 1);
  return std::max(next.MaxDraws - pullsAfterJackpot, 0);
}
bool GachaMainViewController::CanBuyTickets() const { return AreTicketsOnSale(_services, AcademyTickets); }

void GachaMainViewController::Present() {
  GachaMainView& view = TView();
  const auto& caches = *_services->Caches;
  _observing.clear();
  _observing.push_back(
      GachaOf(_services)->AddCacheObserverCallback([this](const auto&) { OnGachaChange(); }));
  _observing.push_back(
      caches.PlayerTokensCache->AddCacheObserverCallback([this](const auto&) { OnTokensCacheChange(); }));
  _observing.push_back(caches.PlayerShopCache->AddCacheObserverCallback(
      [this](const auto&) { TView().ToggleBuyTicketButton(CanBuyTickets()); }));
  if (std::exchange(_hasEntered, true) || _closeTriggered) return;

  LoadUncountedTickets(_services).Forget();
  caches.NavigationCache->RegisterVisitedView(view.GetObject().name);
  _musicBefore = _services->MetagameAudio->GetMusicState();
  _services->MetagameAudio->StopMusic();
  _services->MetagameAudio->SetMusicState(MusicState::GachaSlow);
  _audio.PlayAcademyMusic();
  std::vector<GachaPrize> prizes;
  const metagame::GachaTourConfiguration& tour = Gacha().CurrentTourConfig();
  const auto add = [&](const GachaPrize& prize) {
    if (prize.Tier >= 1 && GachaPrizeCardView::CanPresent(prize.PrizeType))
      prizes.push_back(metagame::EvaluatePrizeFallback(prize, tour, *caches.PlayerTokensCache));
  };
  for (const metagame::GachaLevel& level : tour.Levels) add(level.Jackpot);
  for (const GachaPrize& prize : tour.Prizes) add(prize);
  view.SetupCardCarousel(_services, std::move(prizes));
  view.TransitionEnter([self = core::Ref<GachaMainViewController>(this)] {
    if (!self || self->_closeTriggered || !GachaOf(self->_services)->GachaInstance()) return;
    self->_services->Analytics->EnterGachaMainScreenEvent(self->Gacha(), self->CanBuyTickets());
    self->TryToPresentTutorial();
  });
  UpdateEventTimerAsync().Forget();
}

core::Task<> GachaMainViewController::UpdateEventTimerAsync() {
  while (!_closeTriggered && View()) {
    TView().SetTimer(std::max<int64_t>(GachaOf(_services)->SecondsToEnd(), 0));
    CloseIfOver();
    co_await core::Delay(0);
  }
}

// Doesn't close the academy during the roulette, so that the player sees their prizes. While the bars are
// still counting, nothing has been drawn yet, so the academy may close.
void GachaMainViewController::CloseIfOver() {
  if (GachaOf(_services)->IsAvailable() || _isRouletteOpen || _closeTriggered) return;
  ShowToast(_services, "event_ended");
  ClosePopup();
}

void GachaMainViewController::OnGachaChange() {
  if (!GachaOf(_services)->GachaInstance()) return CloseIfOver();
  TView().ProgressBar().SetupShardAmounts(Gacha().JackpotAmount());
  TView().ProgressBar().GetFillTween(Gacha().CurrentProgress());
  OnTokensCacheChange();
  if (!TView().ShardProgress().IsPlaying()) ShowShardProgress();
}

void GachaMainViewController::OnTokensCacheChange() {
  if (!GachaOf(_services)->GachaInstance()) return;
  TView().UpdatePlayerTickets(GetAmountOfGachaTickets());
  // New players can only pull once at first: that pull belongs to the coach's tutorial.
  const bool isNew = !GachaOf(_services)->HasSeenGachaTutorial();
  TView().UpdatePullButtons(Gacha().EntryFee(),
                            !isNew && GachaOf(_services)->IsMultiPullEnabled() ? GetMaxAffordablePulls() : 1,
                            isNew || GetMaxAffordablePulls() > 0);
}

void GachaMainViewController::TryToPresentTutorial() {
  if (GachaOf(_services)->HasSeenGachaTutorial() || Presenting()) return;
  const auto tutorial = core::Make<GachaRouletteTutorialViewController>(_services, TView().PlayButton());
  tutorial->Finished.Add<&GachaMainViewController::OnTutorialFinished>(this);
  _tutorial = tutorial.get();
  PresentViewController(tutorial);
}

void GachaMainViewController::OnTutorialFinished() {
  OnTokensCacheChange();
  _services->MetagameAudio->SetMusicState(MusicState::GachaSlow);
}

void GachaMainViewController::OnPressEnterGachaRoulette() {
  if (!_tutorial || !_tutorial->TryConsumeSinglePullPress()) Pull(1);
}

void GachaMainViewController::ShowShardProgress() {
  _shownPullsLeftForJackpot = GetPullsLeftForJackpot();
  TView().UpdateJackpotBanner(_shownPullsLeftForJackpot);
  AcademyShardProgressView& bar = TView().ShardProgress();
  const metagame::GachaPity* const pity = Gacha().CurrentPity();
  const GachaPrize* const prize = pity ? Gacha().PityPrize(*pity) : nullptr;
  bar.GetObject().SetActive(prize != nullptr);
  if (!prize) return;
  bar.SetProgress(Gacha().PityDraws(*pity), Gacha().PityMaxDraws(*pity));
  const bool isShard = prize->PrizeType == metagame::GachaPrizeType::Booster ||
                       prize->PrizeType == metagame::GachaPrizeType::SignatureMoveShard;
  bar.SetReward(prize->Amount, isShard ? Sprites::Find("shard") : nullptr);
}

// The bars count the pulls before the roulette draws them.
void GachaMainViewController::Pull(int32_t pulls) {
  if (_closeTriggered || _isRouletteOpen || TView().ShardProgress().IsPlaying()) return;
  if (GetMaxAffordablePulls() < pulls || pulls < 1) return OpenBuyTicket("not_enough_tickets");
  const metagame::GachaPity* const pity = Gacha().CurrentPity();
  if (!pity || !TView().ShardProgress().GetObject().IsActive()) return OpenRoulette(pulls);
  _playingPulls = pulls;
  _countedPulls = 0;
  TView().SetInteractable(false);
  const auto steps =
      AcademyShardBarSteps::Replay(Gacha().PityDraws(*pity), pulls, Gacha().PityMaxDraws(*pity),
                                   [pity](int32_t maxDraws) { return pity->NextMaxDraws(maxDraws); });
  const core::Ref<GachaMainViewController> self = this;
  TView().ShardProgress().Play(
      steps,
      [self] {
        if (self) self->OnBarPull();
      },
      [self, pulls] {
        if (!self) return;
        self->TView().SetInteractable(true);
        self->OpenRoulette(pulls);
      });
}

void GachaMainViewController::OnBarPull() {
  if (_closeTriggered) return;
  ++_countedPulls;
  if (_shownPullsLeftForJackpot <= 0) return;
  if (--_shownPullsLeftForJackpot == 0) {
    TView().PlayJackpotUnlocked();
    _shownPullsLeftForJackpot = PullsLeftForNextJackpot(_playingPulls - _countedPulls);
  }
  TView().TickJackpotBanner(_shownPullsLeftForJackpot);
}

void GachaMainViewController::OpenRoulette(int32_t pulls) {
  CloseIfOver();  // the event may have ended within the last second
  if (_closeTriggered || std::exchange(_isRouletteOpen, true)) return;
  _audio.PlayPlay();
  const auto roulette = CreateGachaRouletteViewController(_services, pulls);
  roulette->Closed.Add<&GachaMainViewController::OnRouletteClosed>(this);
  PresentViewController(roulette);
  TView().SetStateTo(false);
  _services->Analytics->PlayGachaButtonClickedEvent(Gacha());
}

void GachaMainViewController::OnRouletteClosed() {
  _isRouletteOpen = false;
  if (!View()) return;
  TView().SetStateTo(true);
  if (GachaOf(_services)->GachaInstance()) ShowShardProgress();
  CloseIfOver();
}

void GachaMainViewController::OpenBuyTicket(std::string_view refusalKey) {
  if (CanBuyTickets())
    return PresentViewController(CreateGachaBuyTicketsPopupViewController(_services, AcademyTickets));
  const bool isSoldOut = AcademyTickets.AreOpen(_services);
  ShowToast(_services, isSoldOut ? "currently_unavailable" : refusalKey);
  TView().ToggleBuyTicketButton(false);
}

void GachaMainViewController::TicketsButtonClicked() {
  _services->Analytics->GachaTicketsButtonClickedEvent(Gacha(), AcademyTickets.AreOpen(_services));
  OpenBuyTicket("not_available_label");
}

void GachaMainViewController::Help() {
  const std::string section =
      _services->Configuration->RemoteConfiguration().GachaConfiguration.GachaFaqSectionId;
  PresentViewController(CreateSingleActionPopupViewController(
      "GachaInfoPopupView", [section] { support::DefaultCustomerSupport::ShowHelpCenterSection(section); }));
}

void GachaMainViewController::ClosePopup() {
  if (std::exchange(_closeTriggered, true)) return;
  _services->MetagameAudio->SetMusicState(_musicBefore);
  TView().TransitionExit([self = core::Ref<GachaMainViewController>(this)] {
    if (self) self->SelfDismiss();
  });
}

void GachaMainViewController::Destroy() {
  ViewControllerImplementation::Destroy();
  _observing.clear();
  if (std::exchange(_hasClosed, true)) return;
  _audio.StopAcademyMusic();
  if (_services) _services->MetagameAudio->PlayMusic();
  Closed();
}

std::shared_ptr<GachaMainViewController> CreateGachaMainViewController(const Services& services) {
  if (!GachaOf(services)->IsAvailable()) return nullptr;
  // For the moves whose shards the player may win.
  services->AssetBundleLibrary->LoadAssetBundle(kMovesBundle, assets::BundleLoadIntent::ByDemand).Forget();
  return core::Make<GachaMainViewController>(services);
}

core::Task<> RefreshAcademy(Services services) {
  const auto& caches = *services->Caches;
  constexpr auto kind = metagame::MetagameEventType::Gacha;
  const metagame::MetagameEventsClient client(services->ClientQueue, services->MetagameClient,
                                              caches.RegionCache);
  const core::Task<json::Value> request =
      client.GetEventOfType(kind, caches.PlayerCache->GetPlayer().AccessToken());
  const json::Value answer = co_await request;
  if (services) services->Caches->EventsCache->UpdateEventOfType(kind, answer);
}

// Returns the bundles that the academy needs. Operators may add those of its champions and their signature
// moves.
static std::vector<std::string> BundlesOf(const Services& services) {
  std::vector<std::string> bundles{"gachaassetbundle"};
  if (!services->Configuration->RemoteConfiguration().BackgroundDownloadQueue.EventsFallback ||
      !GachaOf(services)->GachaInstance())
    return bundles;
  bundles.emplace_back(kMovesBundle);
  const metagame::GachaLevel& level = GachaOf(services)->GachaInstance()->CurrentLevel();
  using enum metagame::GachaCharacterPosition;
  for (const auto position : {MiddleCharacter, LeftCharacter, RightCharacter})
    if (const std::string id = level.GetFeaturedCharacterId(position); services->ItemAssets->IsRemote(id))
      bundles.push_back(services->ItemAssets->GetItemBundleName(id));
  return bundles;
}

core::Task<> OpenAcademy(core::Ref<ViewController> over, const Services& services) {
  const Services session = services;
  const auto art = core::Make<assets::Downloader>(BundlesOf(services), services->AssetBundleLibrary);
  const core::Task<bool> loading = DownloadBehindPopup(over, art);
  if (!co_await loading || !over) co_return;
  const core::Task<> refreshing = RefreshAcademy(session);
  co_await refreshing.Ended();  // without a connection, the academy shows as it was last known
  refreshing.Forget();
  if (!over) co_return;
  if (const auto academy = CreateGachaMainViewController(session))
    over->PresentOnTop(academy);
  else
    ShowToast(session, "event_ended");
}

}  // namespace ui
