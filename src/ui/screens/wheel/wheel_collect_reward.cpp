/*
 * Shows the prize that was won, then hands the claimed rewards to the reward screens. The
 * controller's constructor picks the message and the card by the wedge's type, and Present plays
 * the entrance and reports the finished spin. The button starts CollectReward, which hides the
 * popup's parts, waits for the reward screens and raises RewardCollectionFinished. The popup does
 * not close itself: that is left to the listener.
 */
#include "ui/screens/wheel/wheel_collect_reward.h"

#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "ui/cards/widget_factory.h"
#include "ui/kit/fx/custom_gradient.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/rewards/prize_card.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/screens/wheel/wheel_reports.h"

namespace ui {

using core::Vector3;
using liveops::WedgeType;

WheelCollectRewardPopupView& WheelCollectRewardPopupView::Create() {
  auto& view = Canvas::Create("WheelCollectRewardPopupView").GetObject().Add<WheelCollectRewardPopupView>();
  theme::CreatePanel(view, {}, theme::Backdrop).GetRect().Fill();
  view._rays = &theme::Place(CreateTurningRays(view, 2000, theme::PaleGold.WithAlpha(0.6f), 30), {0, 60},
                             {2000, 2000});
  theme::Place(theme::CreateIcon(view, "glow"), {0, 60}, {1100, 1100});
  view._prizeMessage = &theme::CreateText(view, "", theme::GoldTitle(150));
  theme::Place(*view._prizeMessage, {0, 560}, {1040, 210});
  view._prizeHolder = &RectTransform::Create("PrizeHolder", &view.GetTransform());
  view._prizeHolder->SetSize({540, 540});
  view._prizeHolder->SetOffset({0, 80});
  view._collect = &CreateTextButton(view, "Collect", "button_collect", theme::ButtonStyle::Green);
  theme::Place(*view._collect, {0, -500}, {600, 176});
  view._collect->SoundType = ButtonSoundType::Confirm;
  view._collect->Clicked.Add<&WheelCollectRewardPopupView::CollectRewardClicked>(&view);
  return view;
}

void WheelCollectRewardPopupView::Setup(std::string_view messageKey, bool isJackpot) {
  Localizer::ApplyLocalization(_prizeMessage.Get(), messageKey);
  // An ordinary prize gets faint white rays and a still title. A jackpot keeps the pale gold rays
  // from Create, and its title gets a moving gradient.
  if (!isJackpot) {
    _rays->color = core::Color::White.WithAlpha(0.35f);
    return;
  }
  auto& gold = _prizeMessage->GetObject().Add<CustomGradient>();
  gold.GradientType = CustomGradient::Type::Horizontal;
  gold.StartColor = core::Color::White;
  gold.EndColor = theme::Tone::Gold.light;
  gold.AnimateColor = true;
}

void WheelCollectRewardPopupView::Enter() {
  // The parts start 0.15 s apart, at 0, 0.15 and 0.3 s, so the button is at full size after 0.3 +
  // 0.45 = 0.75 s.
  float delay = 0;
  for (core::Transform* part : {static_cast<core::Transform*>(_prizeHolder.Get()),
                                &_prizeMessage->GetTransform(), &_collect->GetTransform()}) {
    // Set at once and not by the tween, or a delayed part would stand there at full size until its
    // turn came.
    part->SetLocalScale({});
    core::TweenLocalScale(*part, Vector3::One, 0.45f).Eased(core::Ease::OutBack).Delayed(delay);
    delay += 0.15f;
  }
}

// The backdrop and the glow stay, so the popup still covers the wheel while the rewards are shown.
void WheelCollectRewardPopupView::Leave() {
  for (core::SceneObject* part :
       {&_prizeHolder->GetObject(), &_prizeMessage->GetObject(), &_collect->GetObject(), &_rays->GetObject()})
    part->SetActive(false);
}

WheelCollectRewardPopupViewController::WheelCollectRewardPopupViewController(
    const Services& services, std::shared_ptr<const liveops::WheelMetadata> wheel,
    liveops::WheelSpinData spin)
    : ViewControllerImplementation(WheelCollectRewardPopupView::Create()),
      _services(services),
      _wheel(std::move(wheel)),
      _spin(std::move(spin)) {
  // Reads the member, because the parameter has been moved from by now.
  const bool isJackpot = _spin.RewardedWedge.Type == WedgeType::Special;
  TView().Setup(isJackpot ? "wheel_won_jackpot" : "wheel_won_prize", isJackpot);
  TView().CollectRewardClicked.Add<&WheelCollectRewardPopupViewController::HandleCollectRewardClick>(this);
  SetupPrizeCard();
}

// Either kind of card fills the holder, so both have the same size and grow together with it in
// Enter.
void WheelCollectRewardPopupViewController::SetupPrizeCard() {
  const std::string id = _spin.RewardedWedge.Reward.GetRewardID();
  const int32_t quantity = _spin.RewardedWedge.Reward.Quantity;
  RectTransform& holder = TView().PrizeHolder();
  if (_spin.RewardedWedge.Type == WedgeType::Special) {
    auto& card = _services->WidgetFactory->GetJackpotSquareRewardCard(holder, id, quantity);
    card.SetJackpotTagActive(false);
    theme::RectOf(card).Fill();
  } else {
    theme::RectOf(_services->WidgetFactory->GetSquareRewardCard(holder, id, quantity)).Fill();
  }
}

void WheelCollectRewardPopupViewController::Present() {
  // Present can run more than once. The exchange returns false just the first time, so the
  // entrance and the report are not repeated.
  if (std::exchange(_wasShown, true)) return;
  TView().Enter();
  const metagame::WheelPrize& prize = _spin.RewardedWedge.Reward;
  ReportWheel(_services, *_wheel, &analytics::RudaraAnalytics::WheelSpinFinished,
              _spin.RewardedWedge.Type == WedgeType::Special,
              analytics::WheelPrize{prize.Id, prize.Quantity, prize.Category});
}

void WheelCollectRewardPopupViewController::HandleCollectRewardClick() {
  // A second tap finds the flag set and does nothing; otherwise the same rewards would be
  // presented twice.
  if (!std::exchange(_isCollected, true)) CollectReward().Forget();
}

core::Task<> WheelCollectRewardPopupViewController::CollectReward() {
  TView().Leave();
  const auto rewards = core::Make<RewardHandler>(_services);
  rewards->Bind(*this);
  // Presents what was claimed with the spin, which may hold more than the wedge's own reward on
  // the card.
  const core::Task<> shown =
      rewards->ShowRewards(_spin.Claimed, metagame::RewardOrigin::Wheel, {.SkipCardReveal = true});
  // Ended waits without throwing, so a failure in the reward screens still leads to the event
  // below and the player is not stuck on an emptied popup.
  co_await shown.Ended();
  shown.Forget();
  // Comes last, because a listener may dismiss this popup in response, as the gameplay screen
  // does.
  RewardCollectionFinished();
}

}  // namespace ui
