/*
 * Plays a draw of the academy on a screen of its own, from the request to the rewards. The
 * screen's controller shows the intro video if it is still unseen, fills the progress bar, and
 * sends the request while the roulette prepares. The answer becomes a plan, which the animation
 * controller plays row by row before the view reveals the best prize. All waits of the animations
 * share one token that Destroy cancels, so leaving the screen ends them. The screen closes itself
 * after the rewards, or with a message when the draw can't go on.
 */
#include "ui/screens/gacha/roulette.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "foundation/client/haptic_service.h"
#include "foundation/client/safe_area.h"
#include "foundation/network/tarrow_codes.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/rewards/player_rewarder.h"
#include "net/metagame/metagame_async_client.h"
#include "presentation/hud/skills/signature_move_shard.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/video_player_view.h"
#include "ui/screens/gacha/gacha_cache.h"
#include "ui/screens/rewards/fitted_body.h"
#include "ui/screens/rewards/prize_card.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using core::Sequence;
using core::Vector2;
using core::Vector3;
using metagame::GachaPrize;
using theme::Tone;

// The rays and the glow turn around and shine from the same point, which lies `centre` below the
// upper edge of the screen.
void CreateAcademyGround(theme::Parent screen, float centre) {
  theme::CreatePanel(screen, {}, theme::SeasonScreen).GetRect().Fill();
  theme::Pin(CreateTurningRays(screen, 3600, core::Color::White.WithAlpha(0.13f), 120), {0.5f, 1},
             {0, -centre}, {3600, 3600});
  Image& glow = theme::Pin(theme::CreateIcon(screen, "glow"), {0.5f, 1}, {0, -centre}, {1500, 1500});
  glow.color.a = 0.45f;
}

Text& CreateAcademyTitle(theme::Parent parent) {
  Text& title = theme::CreateTitle(parent, "");
  Localizer::ApplyLocalization(&title, "ace_academy_title");
  return title;
}

// The view

GachaRouletteView& GachaRouletteView::Create() {
  auto& view = Canvas::Create("GachaRouletteView").GetObject().Add<GachaRouletteView>();
  CreateAcademyGround(view, 620);
  // The ground covers the whole canvas, while the content stays within the safe area, clear of
  // notches and system bars.
  RectTransform& free = RectTransform::Create("Free", &view.GetTransform());
  free.Fill();
  auto& safe = free.GetObject().Add<foundation::SafeArea>();
  safe.top.enabled = safe.bottom.enabled = true;
  safe.Fit();
  RectTransform& body = FittedBody::Create(free);
  view._content = &body.GetObject().Add<Group>();
  const auto place = [&](auto& widget, float x, float y, Vector2 size) -> auto& {  // from the upper left
    // Place counts from the middle of the body with y upwards, hence the shift by half the size
    // and the reversed sign of y.
    return theme::Place(widget, {x - FittedBody::Size.x / 2, FittedBody::Size.y / 2 - y}, size);
  };
  place(CreateAcademyTitle(body), 562, 122, {700, 110});
  view._progressBar =
      &place(GachaProgressBarPresenter::Create(body), 562, 228, GachaProgressBarPresenter::Size);
  constexpr Vector2 row = GachaRouletteRowNoveltyPresenter::Size;
  // Tiers count from 1 and the array from 0. The rows climb the screen as tiers rise: row 1 lies
  // at 1795 from the top, row 2 at 1210.
  for (int32_t tier = 1; tier <= kRouletteRows; ++tier)
    view._rows[tier - 1] =
        &place(GachaRouletteRowNoveltyPresenter::Create(body, tier), 562, 2380 - 585 * float(tier), row);
  auto& draw = CreateTextButton(body, "Draw", "gacha_draw_button", theme::ButtonStyle::Green);
  place(draw, 562, 2200, {453, 216});
  draw.Clicked.Add<&GachaRouletteView::DrawClicked>(&view);
  view._drawButton = &draw;
  // The button starts hidden, because the first draw begins without a tap. It appears only when a
  // failed request may be repeated.
  view.ShowDrawButton(false);

  // The reveal is a layer beside the body, not inside it, so its backdrop also covers the edges
  // outside the safe area and it can fade apart from the content.
  RectTransform& reveal = RectTransform::Create("Reveal", &view.GetTransform());
  reveal.Fill();
  view._reveal = &reveal.GetObject().Add<Group>();
  view._reveal->takesTouches = false;
  theme::CreatePanel(reveal, {}, theme::Backdrop).GetRect().Fill();
  view._light = &theme::Place(theme::CreateIcon(reveal, "rays"), {}, {1900, 1900});
  // The prize card and the jackpot share the middle of this layer, so whoever starts a reveal
  // shows one of them and hides the other.
  view._prizeCard = &theme::Place(GachaPrizeCardView::Create(reveal, {315, 315}), {}, {315, 315});
  view._jackpot =
      &theme::CreatePanel(reveal, {420, 420}, Surface(theme::Ink, 210).Border(16, theme::PaleGold));
  theme::Place(presentation::GleamAsShard(theme::CreateIcon(*view._jackpot, "shard")), {0, 24}, {300, 300});
  view._jackpotAmount = &theme::CreateText(*view._jackpot, "", theme::Number(130));
  theme::Place(*view._jackpotAmount, {0, -150}, {420, 150});
  view._jackpotTitle = &CreateLocalizedText(reveal, "gacha_academy_jackpot", theme::GoldTitle(150));
  theme::Place(*view._jackpotTitle, {0, 540}, {1040, 200});
  reveal.GetObject().SetActive(false);
  return view;
}

void GachaRouletteView::SetupShardAmounts(int32_t jackpotAmount) {
  _progressBar->SetupShardAmounts(jackpotAmount);
  _jackpotAmount->SetText("x" + std::to_string(jackpotAmount));
}

void GachaRouletteView::SetContentVisibility(bool visible) {
  _content->alpha = visible ? 1 : 0;
  // Alpha only makes the content invisible; it stays active, so its touches have to be switched
  // off as well.
  _content->takesTouches = visible;
  // Hiding the content also ends a reveal. Showing it again doesn't bring the reveal back, since
  // only Reveal does that.
  if (!visible) _reveal->GetObject().SetActive(false);
}

void GachaRouletteView::ShowDrawButton(bool shown) { _drawButton->GetObject().SetActive(shown); }

// Lets the subject fly from an offset to the middle of the screen while it grows to 1.9 times its
// size. The caller has to choose which subject is active and to wait for `seconds` itself, because
// this only starts the animations.
void GachaRouletteView::Reveal(RectTransform& subject, Vector2 from, const Tone& light, float seconds) {
  _reveal->GetObject().SetActive(true);
  // The fade below starts from the current alpha, so a second reveal would begin fully visible
  // without this.
  _reveal->alpha = 0;
  _light->color = light.light.WithAlpha(0.8f);
  subject.SetOffset(from);
  subject.SetLocalScale(Vector3::One);
  // The light's tween lasts a second longer than the reveal, so the light is still turning when
  // the wait ends. For a reveal of 2 seconds it turns by 60 degrees in 3.
  core::Tween::Run(*_light, seconds + 1, [this, seconds](float progress) {
    _light->GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, -30 * seconds * progress}));
  }).Eased(core::Ease::Linear);
  constexpr float coming = 0.5f;
  Sequence::Create(*this)
      .Append(core::TweenTo(*_reveal, _reveal->alpha, 1, 0.25f))
      .Join(core::Tween::Run(subject, coming, [&subject, from](float progress) {
              subject.SetOffset(from * (1 - progress));
              subject.SetLocalScale(Vector3::One * (1 + 0.9f * progress));
            }).Eased(core::Ease::OutBack));
}

void GachaRouletteView::PlayTierPrize(const Services& services, const GachaPrize& prize) {
  _prizeCard->WithPrize(services, prize);
  _prizeCard->GetObject().SetActive(true);
  _jackpot->GetObject().SetActive(false);
  _jackpotTitle->GetObject().SetActive(false);
  // The row's position serves as the offset from the middle, so the card seems to come out of its
  // row. The clamp gives a prize with a tier outside the rows the nearest row.
  const Vector3 row = Row(std::clamp(prize.Tier, 1, kRouletteRows)).GetTransform().Position();
  Reveal(theme::RectOf(*_prizeCard), {row.x, row.y}, GachaTierTone(prize.Tier), RevealSeconds);
}

bool GachaRouletteView::IsRevealing() const { return _reveal->GetObject().IsActive(); }

void GachaRouletteView::PlayJackpotAnimation() {
  _prizeCard->GetObject().SetActive(false);
  _jackpot->GetObject().SetActive(true);
  _jackpotTitle->GetObject().SetActive(true);
  const Vector3 from = _progressBar->Jackpot().GetTransform().Position();
  core::Transform& title = _jackpotTitle->GetTransform();
  // The title starts at no size and pops up after 0.4 seconds, shortly before the jackpot has
  // finished its flight of half a second.
  title.SetLocalScale({});
  Sequence::Create(*_jackpotTitle)
      .Wait(0.4)
      .Append(core::TweenLocalScale(title, Vector3::One, 0.5f).Eased(core::Ease::OutBack));
  Reveal(_jackpot->GetRect(), {from.x, from.y}, Tone::Gold, JackpotSeconds);
}

// How a draw is played

GachaRouletteAnimationController::GachaRouletteAnimationController(const Services& services,
                                                                   GachaRouletteView& view,
                                                                   core::CancelToken token)
    : _services(services),
      _view(&view),
      _token(std::move(token)),
      _times(services->Configuration->RemoteConfiguration().GachaConfiguration.NoveltyConfiguration) {
  // An instance of the event has to exist when this is built, because the rows are filled from it.
  const metagame::GachaInstance& gacha = *services->Caches->EventsCache->GachaCache()->GachaInstance();
  GachaRouletteNovelty novelty =
      GachaRoulettePrizeNoveltyFactory::BuildNovelty(gacha, _times, *services->Caches->PlayerTokensCache);
  for (int32_t tier = 1; tier <= kRouletteRows; ++tier) {
    auto& prizes = _prizes[tier - 1];
    // The row and this class share the customizer, so a prize or promotion set on it later reaches
    // a row that has long been set up.
    prizes = std::make_shared<GachaRouletteRowPrizeCustomizer>(std::move(novelty[tier - 1]));
    view.Row(tier).SetupCards(services, prizes);
  }
}

// The tween runs by itself. Callers wait for the returned delay instead, which the token can end
// early.
core::Task<> GachaRouletteAnimationController::FillProgressBar(float levelProgress) {
  _view->ProgressBar().GetFillTween(levelProgress);
  return core::Delay(GachaProgressBarPresenter::FillSeconds, _token);
}

core::Task<> GachaRouletteAnimationController::PlayPrepareAsync(float levelProgress) {
  _audio.PlayStartTraining();
  _audio.PlayProgressRise();
  return FillProgressBar(levelProgress);
}

core::Task<> GachaRouletteAnimationController::PlayRowSpinAnimationAsync(int32_t row, bool promotes,
                                                                         float duration,
                                                                         float spinSpeedMultiplier) {
  // Spin returns at once, so the delay of the same duration stands for the moment when the row
  // comes to rest.
  _view->Row(row).Spin(duration, spinSpeedMultiplier);
  co_await core::Delay(duration, _token);
  if (!promotes) co_return;
  _view->Row(row).Promote(_times.PromotionAnimationDuration);
  // A promotion in the last row has no further row to open; its arrow rises all the same.
  if (row < kRouletteRows) _view->Row(row + 1).OpenDoors(_times.DoorOpenAnimationDuration);
}

// Each row starts a little before the previous one comes to rest.
core::Task<> GachaRouletteAnimationController::PlayRouletteSpinAnimationsAsync(RouletteDraw draw,
                                                                               float spinSpeedMultiplier) {
  // All rows of the draw learn where to stop before the first one spins, because the spins
  // overlap.
  for (int32_t row = 1; row <= draw.LastRow(); ++row) {
    if (draw.StopsOnPromotion(row))
      _prizes[row - 1]->SetPromotion();
    else
      _prizes[row - 1]->SetPrize(draw.Best);
  }
  _view->Row(1).OpenDoors(_times.DoorOpenAnimationDuration);
  for (int32_t row = 1; row <= draw.LastRow(); ++row) {
    const float duration = row == 1 ? _times.BaseSpinDuration : _times.AlternativeSubsequentSpinDuration;
    // The spin isn't awaited, since the next row has to start before this one has ended.
    PlayRowSpinAnimationAsync(row, draw.StopsOnPromotion(row), duration, spinSpeedMultiplier).Forget();
    // A spin of 3 seconds with a speed-up of 0.5 lets the next row start after 2.5. The limit of 0
    // guards against a speed-up longer than the spin. The wait also follows the last row, so this
    // task ends while that row still has the speed-up's time to turn, and the callers' delays
    // begin there.
    co_await core::Delay(std::max(duration - _times.AlternativeSubsequentSpinSpeedUp, 0.f), _token);
  }
}

core::Task<> GachaRouletteAnimationController::PlayAsync(RouletteDraw draw, float spinSpeedMultiplier) {
  const bool isJackpot = draw.Best.IsJackpot;
  const core::Task<> spinning = PlayRouletteSpinAnimationsAsync(draw, spinSpeedMultiplier);
  co_await spinning;
  co_await core::Delay(isJackpot ? _times.AlternativeJackpotSpinEndPrizePresentationDelay
                                 : _times.AlternativeSpinEndPrizePresentationDelay,
                       _token);
  if (isJackpot) {
    _services->MetagameAudio->SetMusicState(MusicState::Gacha);
    _audio.PlayProgressRise();
    // The jackpot flies out of the progress bar, so the bar is filled to its end first and stays
    // full for a second.
    co_await FillProgressBar(1);
    co_await core::Delay(1, _token);
  } else {
    _audio.PlayCommonReward();
  }
  foundation::HapticService::PlayGachaReveal();
  if (isJackpot)
    _view->PlayJackpotAnimation();
  else
    _view->PlayTierPrize(_services, draw.Best);
  // The reveal only starts above. Waiting for its full time keeps the caller from hiding it with
  // the rewards too soon.
  co_await core::Delay(isJackpot ? GachaRouletteView::JackpotSeconds : GachaRouletteView::RevealSeconds,
                       _token);
}

core::Task<> GachaRouletteAnimationController::PlayJackpotSpinAsync() {
  // No prize has been drawn here: the draw is made up and only marked as a jackpot, so the rows
  // spin as for a real one, but without the bar, the sounds and the reveal of PlayAsync.
  const core::Task<> spinning =
      PlayRouletteSpinAnimationsAsync({{.IsJackpot = true}}, _times.JackpotSpinSpeedMultiplier);
  co_await spinning;
  co_await core::Delay(_times.AlternativeJackpotSpinEndPrizePresentationDelay, _token);
}

core::Task<> GachaRouletteAnimationController::ResetRouletteAsync() {
  for (int32_t row = 1; row <= kRouletteRows; ++row)
    _view->Row(row).CloseDoors(_times.DoorOpenAnimationDuration);
  // The doors all close at the same time, so a single delay covers every row.
  return core::Delay(_times.DoorOpenAnimationDuration, _token);
}

core::Task<> GachaRouletteAnimationController::OpenRows(int32_t first, int32_t last, float levelProgress) {
  for (int32_t row = first; row <= last; ++row) {
    _view->Row(row).OpenDoors(_times.DoorOpenAnimationDuration);
    _view->Row(row).FixOnPromotion(_times.FixedPromotionRotationAnimationDuration,
                                   _times.PromotionAnimationDuration);
  }
  _view->ProgressBar().GetFillTween(levelProgress);
  // Fixing a row counts as two rotations and a promotion, one after another: 0.2 and 0.4 seconds
  // make 0.8. Doors, fixing and bar all start together, so the longest of the three decides how
  // long to wait.
  const float fixing = 2 * _times.FixedPromotionRotationAnimationDuration + _times.PromotionAnimationDuration;
  return core::Delay(
      std::max({_times.DoorOpenAnimationDuration, fixing, GachaProgressBarPresenter::FillSeconds}), _token);
}

// The screen

GachaRouletteViewController::GachaRouletteViewController(const Services& services, int32_t requestedPulls)
    : ViewControllerImplementation(GachaRouletteView::Create()),
      _services(services),
      _requestedPulls(std::max(requestedPulls, 1)),
      _animations(core::Make<GachaRouletteAnimationController>(services, TView(), _leaving.Token())) {
  TView().SetupShardAmounts(GachaOf(services)->GachaInstance()->JackpotAmount());
  TView().DrawClicked.Add<&GachaRouletteViewController::OnDrawClicked>(this);
}

void GachaRouletteViewController::Destroy() {
  // Cancelling comes first, so that waiting animations are told to stop before the base class
  // destroys the screen they draw on.
  _leaving.Cancel();
  ViewControllerImplementation::Destroy();
  // Closed is raised only once, even if Destroy runs again.
  if (!std::exchange(_hasClosed, true)) Closed();
}

void GachaRouletteViewController::Present() {
  // The screen may be presented more than once, but the intro and the first draw must start only
  // the first time.
  if (!std::exchange(_hasStarted, true)) PresentAsync().Forget();
}

core::Task<> GachaRouletteViewController::PresentAsync() {
  metagame::MetagameGachaCache& gacha = *GachaOf(_services);
  if (!gacha.HasSeenIntroVideo()) {
    const auto intro = CreateVideoPlayerViewController(_services, {.FilePath = "academy",
                                                                   .FileName = "intro.mp4",
                                                                   .Sound = VideoSound::AcademyIntro,
                                                                   .SkipSound = VideoSound::Skip});
    const core::Task<> shown = PresentUntilClosed(this, intro, _leaving.Token());
    co_await shown;
    // The video counts as seen only after it has closed, not when it starts.
    GachaOf(_services)->SetSeenIntroVideo();
    _services->MetagameAudio->SetMusicState(MusicState::GachaSlow);
  }
  // The instance is read after the video, because the event may have ended while it played.
  const auto& instance = GachaOf(_services)->GachaInstance();
  if (!instance) co_return CloseView("event_ended");
  const core::Task<> filling = _animations->FillProgressBar(instance->CurrentProgress());
  co_await filling;
  OnDrawClicked();
}

core::Task<> GachaRouletteViewController::DrawGachaPrize() {
  // Keeps a second tap from paying for another draw. The flag is cleared only after an error
  // response from the server; the other ways out leave it set, because they end with the screen
  // closing.
  if (std::exchange(_isDrawing, true)) co_return;
  TView().ShowDrawButton(false);
  // The instance is copied and the tickets are counted before the request, because the client
  // works on these caches. The progress bar and the analytics need the values from before the
  // draw.
  const metagame::GachaInstance asked = *GachaOf(_services)->GachaInstance();
  const int32_t tickets = _services->Caches->PlayerTokensCache->GetAmountOf(GachaOf(_services)->TokenKind());
  metagame::MetagameGachaClient client({_services->ClientQueue, GachaOf(_services),
                                        _services->Caches->PlayerTokensCache, _services->RewardClaimer,
                                        _services->Caches->PlayerInventoryCache});
  try {
    // The request starts before the animation, so the preparation hides the time that the server
    // takes.
    const auto request = client.RequestDrawGachaPrizesAsync(_requestedPulls);
    const core::Task<> preparing = _animations->PlayPrepareAsync(asked.ProgressAfterDraws(_requestedPulls));
    co_await preparing;
    const metagame::DrawGachaPrizesResult drawn = co_await request;
    // The screen may have been left while the server answered; nothing below may touch it then.
    _leaving.Token().ThrowIfCancelled();
    const RouletteDraw draw = PlanDraw(drawn.GachaPrizes);
    const auto& times =
        _services->Configuration->RemoteConfiguration().GachaConfiguration.NoveltyConfiguration;
    // A jackpot decides the speed even when several pulls were made; only without one does the
    // number of pulls matter.
    const core::Task<> playing =
        _animations->PlayAsync(draw, draw.Best.IsJackpot   ? times.JackpotSpinSpeedMultiplier
                                     : _requestedPulls > 1 ? times.MultiPullSpinSpeedMultiplier
                                                           : times.SinglePullSpinSpeedMultiplier);
    co_await playing;
    const core::Task<> rewards = ShowRewards(drawn, tickets);
    co_await rewards;
    CloseView();
  } catch (const core::Cancelled&) {
    // Cancelling means that the screen is already being left, so this must not end in a toast like
    // the failures below.
    throw;
  } catch (const net::MetagameClientResponseException& error) {
    _isDrawing = false;  // unless the game restarts, the player may try again
    // An invalid operation is taken as the end of the event. After any other error code the button
    // returns, so that the player can ask again.
    if (error.Code() == foundation::TarrowCodes::InvalidOperation) co_return CloseView("event_ended");
    TView().ShowDrawButton(true);
  } catch (const core::Error& error) {
    // An unexpected error is logged and closes the screen, as there is no known state from which
    // to try again.
    logging::Error(error, "The academy's draw failed");
    CloseView("generic_request_error");
  }
}

core::Task<> GachaRouletteViewController::ShowRewards(metagame::DrawGachaPrizesResult drawn,
                                                      int32_t ticketsBefore) {
  const std::vector<GachaPrize>& prizes = drawn.GachaPrizes;
  const metagame::ClaimedReward claimed{metagame::GachaPrizeExtensions::AsPackReward(prizes), drawn.NewSkins};
  const metagame::GachaInstance academy = *GachaOf(_services)->GachaInstance();
  for (auto prize = prizes.begin(); prize != prizes.end(); ++prize) {
    // The cache is taken to hold the levels from after the whole draw, so this prize and the equal
    // ones behind it are subtracted. If a move is now at level 5 and was drawn twice, the first
    // event reports 3 and the second 4.
    const auto levels =
        static_cast<int32_t>(std::ranges::count(prize, prizes.end(), prize->PrizeID, &GachaPrize::PrizeID));
    const int32_t levelBefore =
        _services->Caches->SignatureMoveCache->GetSignatureMoveLevel(prize->PrizeID) - levels;
    _services->Analytics->GachaFinishedEvent(academy, {*prize, drawn.InteractionID}, kRouletteRows,
                                             ticketsBefore, levelBefore);
    // Each event reports the tickets left before its own pull: with 100 tickets and a fee of 10
    // these are 100, 90, 80 and so on.
    ticketsBefore -= academy.EntryFee();
  }
  PackPresentation presentation{.Cancel = _leaving.Token()};
  // Only a draw of several pulls overrides how the prizes are listed; a single prize keeps the
  // handler's default.
  if (_requestedPulls > 1)
    presentation.UngroupedPrizeOverride =
        metagame::GachaPrizeExtensions::AsUngroupedBagPrize(prizes, claimed.PackReward);
  // The roulette and the reveal have to vanish before the rewards appear on the same screen.
  TView().SetContentVisibility(false);
  if (!claimed.PackReward.SignatureMoves.empty())
    _services->Analytics->SignatureMoveLevelVar(
        GachaOf(_services)->GachaInstance()->GachaInstanceInformation.Id, claimed.PackReward);
  // The coroutine holds the handler until the rewards have been shown, which the wait below
  // ensures.
  const auto rewards = core::Make<RewardHandler>(_services);
  rewards->Bind(*this);
  const core::Task<> shown =
      rewards->ShowRewards(claimed, metagame::RewardOrigin::Gacha, std::move(presentation));
  co_await shown;
}

// An empty key closes without a message, as after a successful draw. The toast and the slower
// music come before SelfDismiss, so that nothing here depends on the screen after it has been
// dismissed.
void GachaRouletteViewController::CloseView(std::string_view messageKey) {
  const Services services = _services;
  if (!messageKey.empty()) ShowToast(services, messageKey);
  services->MetagameAudio->SetMusicState(MusicState::GachaSlow);
  SelfDismiss();
}

std::shared_ptr<GachaRouletteViewController> CreateGachaRouletteViewController(const Services& services,
                                                                               int32_t requestedPulls) {
  return core::Make<GachaRouletteViewController>(services, requestedPulls);
}

}  // namespace ui
