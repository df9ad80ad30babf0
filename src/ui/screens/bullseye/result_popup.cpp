/*
 * Ends a bonus run with a popup that counts the score up, marks the prizes reached and, while a
 * better prize remains, sells extra rounds for gems. The view builds the widgets and only raises
 * events; the controller decides what a click does. Leaving and buying both pass through Begin,
 * which lets one choice in at a time and disables the buttons. Leaving ends in the Left event,
 * while buying hands the caller's continue function to the gem purchase. Present must run before
 * any choice counts, because it sets the time from which clicks are accepted.
 */
#include "ui/screens/bullseye/result_popup.h"

#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "presentation/input/gesture_recognizer.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/bullseye/prizes.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/shop/buy_button.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

SuperBullseyeInGamePopupView& SuperBullseyeInGamePopupView::Create(
    const Services& services, const match::BullseyeEndMatchMessage& end) {
  const auto prizes = std::ssize(services->Caches->EventsCache->BullseyeCache()->Rewards());
  // Reward is the index of the best prize reached, and below zero if there is none. With five
  // prizes, index 3 gives 4 < 5, so the run can go on; index 4 gives 5 < 5, so nothing is left to
  // win and the options are left out.
  const bool canContinue = end.Reward + 1 < prizes;
  auto& view = PopupView::Create<SuperBullseyeInGamePopupView>("SuperBullseyeInGamePopupView",
                                                               "super_bullseye_result_title");
  view.SetupCloseButton(false);
  view._finalScore = end.Score;
  view._scoreLabel = &theme::CreateText(view.Panel(), "0", theme::GoldTitle(170));
  view._scoreLabel->GetObject().name = "score";
  view._scoreLabel->GetRect().SetHints({.preferred = {800, 190}});
  view._goals = &BullseyePrizeStrip::Create(view.Panel(), services);
  view._goals->ShowReached(0);
  view.AddText(canContinue ? "super_bullseye_result_keep_playing" : "super_bullseye_result_won",
               theme::Strong(theme::Ink, 48).Wrapped());

  RectTransform& buttons = RectTransform::Create("Buttons", &view.Panel());
  buttons.GetObject().Add<Column>(StackStyle{.spacing = theme::Gap});
  buttons.FitContent(true, true);
  // The group holds the options, the leave button and the prizes button, so SetInteractable
  // switches all of them together.
  view._buttons = &buttons.GetObject().Add<Group>();
  if (canContinue) {
    RectTransform& options = RectTransform::Create("Options", &buttons);
    options.GetObject().Add<Row>(StackStyle{.spacing = theme::Gap});
    options.FitContent(true, true);
    view.AddOption(options, {1, end.Extra1RoundCost});
    view.AddOption(options, {2, end.Extra2RoundsCost});
  }
  AnimatedButton& leave = CreateTextButton(
      buttons, "Leave", end.Reward >= 0 ? "super_bullseye_result_claim" : "super_bullseye_result_leave",
      canContinue ? theme::ButtonStyle::Blue : theme::ButtonStyle::Green);
  theme::RectOf(leave).SetHints({.preferred = {620, theme::ButtonHeight}});
  leave.Clicked.Add<&SuperBullseyeInGamePopupView::LeaveClicked>(&view);
  AnimatedButton& info = CreateTextButton(buttons, "Prizes", "bullseye_prizes", theme::ButtonStyle::Blue);
  theme::RectOf(info).SetHints({.preferred = {420, 110}});
  info.Clicked.Add<&SuperBullseyeInGamePopupView::ViewPrizesClicked>(&view);
  return view;
}

void SuperBullseyeInGamePopupView::AddOption(RectTransform& row, const BullseyeContinueOption& option) {
  constexpr core::Vector2 size{420, 270};
  Image& card = theme::CreatePanel(row, size, theme::CardSurface(theme::Tone::Gold));
  card.GetObject().name = "Continue" + std::to_string(option.ExtraRounds);
  card.GetRect().SetHints({.preferred = size});
  theme::Pin(theme::CreateIcon(card, "golden_ball"), {0, 1}, {88, -84}, {116, 116});
  Text& balls = theme::CreateText(card, "", theme::Caption(theme::Tone::Gold, 48).At(Align::Left));
  theme::Pin(balls, {0, 1}, {282, -84}, {250, 90});
  // Shows balls, not rounds: an option with 2 extra rounds reads as 6 balls.
  Localizer::ApplyLocalization(&balls, "balls_count", {option.Balls()});
  BuyButtonView& buy = theme::Pin(BuyButtonView::Create(card), {0.5f, 0}, {0, 72}, {size.x - 40, 108});
  buy.SetupBuyInfo(BuyButtonView::CurrencyType::Hard, option.HardCurrencyCost);
  // The option is copied into the handler, because Create passes a temporary that is gone by the
  // time the player clicks.
  Own(buy.Clicked.Add([this, option] { ContinueClicked(option); }));
}

void SuperBullseyeInGamePopupView::CountScore(std::shared_ptr<const MetagameAudioCollection> sounds) {
  constexpr float seconds = 1.2f, delay = 0.35f;
  core::Tween::Run(*this, seconds,
                   [this, sounds, shown = 0](float progress) mutable {
                     // Halfway through, a final score of 190 shows as 95. The prize strip gets the
                     // same number, so prizes light up as the count passes them.
                     const int32_t score = core::RoundToInt32(float(_finalScore) * progress);
                     // Several frames can round to the same score. Skipping those keeps the label,
                     // the strip and the tick sound to one update per new number. Since the last
                     // shown value starts at 0, a final score of 0 changes nothing and plays no
                     // tick, but the completion sound still follows.
                     if (std::exchange(shown, score) == score) return;
                     _scoreLabel->SetText(std::to_string(score));
                     _goals->ShowReached(score);
                     if (sounds) sounds->PlayBullseyeScoreCountIncrement();
                   })
      .Delayed(delay)
      .OnEnd([sounds] {
        if (sounds) sounds->PlayBullseyeScoreCountCompletion();
      });
}

void SuperBullseyeInGamePopupView::SetInteractable(bool interactable) {
  _buttons->interactable = interactable;
}

// The base class is initialised first, so the view reads the message before it is moved into _end.
SuperBullseyeInGamePopupViewController::SuperBullseyeInGamePopupViewController(
    const Services& services, match::BullseyeEndMatchMessage end,
    std::shared_ptr<IWalletViewController> wallet, Continue goOn)
    : PopupViewController(SuperBullseyeInGamePopupView::Create(services, end)),
      _services(services),
      _end(std::move(end)),
      _wallet(std::move(wallet)),
      _continue(std::move(goOn)) {
  using Self = SuperBullseyeInGamePopupViewController;
  TView().LeaveClicked.Add<&Self::OnLeave>(this);
  TView().ContinueClicked.Add<&Self::OnContinue>(this);
  TView().ViewPrizesClicked.Add<&Self::ViewPrizes>(this);
}

void SuperBullseyeInGamePopupViewController::Present() {
  constexpr double guard = 1;  // seconds: the run's last swipe mustn't buy anything
  // A popup presented at second 50 ignores choices until second 51.
  _clicksCountFrom = core::Time::Now() + guard;
  presentation::GestureRecognizer::SetCursorSuppressed(false);
  _wallet->AddStaticOnView(TView());
  PopupViewController::Present();
  TView().CountScore(_services->MetagameAudio);
}

// Closes the popup only if no prize was won, so that nobody leaves a prize by mistake.
void SuperBullseyeInGamePopupViewController::Back() {
  if (_end.Reward < 0) OnLeave();
}
void SuperBullseyeInGamePopupViewController::OnLeave() {
  // The busy flag stays set after this, so Left is raised at most once; its listener has to close
  // the popup.
  if (Begin()) Left();
}

// Returns false if the popup has just opened, is closing, or is handling another choice. The back key needs
// this check, because it works even if buttons are disabled.
bool SuperBullseyeInGamePopupViewController::Begin() {
  // The order matters: the busy flag is set only after the other two checks pass. If it were set
  // first, a click that came too early would lock the popup for good.
  if (IsLeaving() || core::Time::Now() < _clicksCountFrom || std::exchange(_isBusy, true)) return false;
  TView().SetInteractable(false);
  return true;
}

// Takes the option by value, as the coroutine may still be running when the event's reference is
// no longer valid.
core::Task<> SuperBullseyeInGamePopupViewController::TrySpendGemsAndContinue(BullseyeContinueOption option) {
  if (!Begin()) co_return;
  const std::function<core::Task<>()> request = [this, option] { return _continue(option); };
  const core::Task<bool> buying =
      BuyWithGems(this, _services, option.HardCurrencyCost, {.Location = "super_bullseye"}, _wallet, request);
  // Waiting for the end rather than for the result means the lines below also run after a failed
  // or declined purchase, so the player can choose again.
  co_await buying.Ended();
  _isBusy = false;
  TView().SetInteractable(true);
  buying.Forget();
}

void SuperBullseyeInGamePopupViewController::ViewPrizes() {
  PresentViewController(core::Make<BullseyePrizeViewController>(_services));
}

std::shared_ptr<SuperBullseyeInGamePopupViewController> CreateSuperBullseyeInGamePopupViewController(
    const Services& services, const match::BullseyeEndMatchMessage& end,
    SuperBullseyeInGamePopupViewController::Continue goOn) {
  const auto wallet = CreateWalletViewController(services);
  const auto popup =
      core::Make<SuperBullseyeInGamePopupViewController>(services, end, wallet, std::move(goOn));
  // The wallet is both attached here and passed to the popup, which adds it to its view in
  // Present.
  popup->AttachViewController(wallet, RelativeViewPlacement::Above);
  return popup;
}

}  // namespace ui
