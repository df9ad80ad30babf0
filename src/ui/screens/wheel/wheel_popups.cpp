/*
 * Announces a wheel with its look, prizes and the time to the next free spin, and settles whether
 * the player goes on to play. The views build the widgets and raise events; the controllers fill
 * the views when constructed and act on those events. The entry button ends in Play, for a premium
 * wheel without a ticket only after a purchase. Going back opens a second popup instead, whose
 * confirmation closes the first with Plays() still false.
 */
#include "ui/screens/wheel/wheel_popups.h"

#include "engine/core/log.h"
#include "engine/core/tween.h"
#include "engine/ui/layout.h"
#include "foundation/security/unique_id.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/cards/widget_factory.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/glow_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/kit/rewards_scroller.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/rewards/prize_card.h"
#include "ui/screens/wheel/wheel_face.h"
#include "ui/screens/wheel/wheel_reports.h"

namespace ui {

using analytics::RudaraAnalytics;
using liveops::WedgeMetadata;
using liveops::WedgeType;
using liveops::WheelMetadata;
using liveops::WheelPurchaseError;
using liveops::WheelPurchaseErrorType;
using theme::Tone;

namespace {

// Sets both the cards' size and the strip's height, which is 236 + 84 = 320, so the two change
// together.
constexpr float kPrizeSize = 236;

RewardsScroller& AddPrizes(PopupView& view) {
  Image& strip = theme::CreatePanel(view.Panel(), {920, kPrizeSize + 84}, theme::DarkPanel);
  RectTransform& prizes = RectTransform::Create("Prizes", &strip.GetTransform());
  prizes.Fill(12, 10, 12, 10);  // room for the jackpot's label, which sticks out
  return RewardsScroller::Create(prizes, kPrizeSize);
}

DateCountdown& AddFreeSpinTimer(PopupView& view) {
  DateCountdown& timer = DateCountdown::Create(view.Panel(), 40);
  timer.SetLabel(Localizer::Localize("free_spin_timer_label"));
  timer.SetForegroundColor(theme::SoftInk);
  return timer;
}

// Both popups call this on each Updated, so the timer follows the cache and disappears by itself
// once no time remains.
void ShowTimeToFreeSpin(const Services& services, DateCountdown& timer) {
  const int64_t seconds = services->Caches->WheelCache->GetRemainingTimeForNextSpinInSeconds();
  timer.GetObject().SetActive(seconds > 0);
  if (seconds > 0) timer.SetRemainingTime(seconds);
}

// Returns the wheel's description, which operators may replace by their own.
LocalizedString DescriptionOf(const WheelMetadata& wheel) {
  const bool isAllJackpot = std::ranges::all_of(
      wheel.Wedges, [](const WedgeMetadata& wedge) { return wedge.Type == WedgeType::Special; });
  // Comes before the operators' text, which therefore can't replace the description of a premium
  // wheel made up of jackpots alone.
  if (wheel.IsPremium() && isAllJackpot) return Localizer::Localize("wheel_guaranteed_jackpot");
  std::string key;
  if (!wheel.Group->Metadata.empty()) try {
      // The metadata is expected to be JSON such as {"free": "some_key"}. The value found is a key
      // for the Localizer, not the text to show.
      const json::Value text =
          json::Parse(wheel.Group->Metadata, "a wheel's metadata")[wheel.IsFree() ? "free" : "premium"];
      // A value of another type leaves the key empty, as does metadata that can't be parsed, and
      // the usual description is used.
      if (text.IsText()) key = text.Text();
    } catch (const core::Error& error) {
      logging::Error(error, "A wheel has the usual description");
    }
  if (key.empty()) key = wheel.IsFree() ? "free_wheel_description" : "wheel_premium_description";
  return Localizer::Localize(key);
}

}  // namespace

void ShowWheelPrizes(const Services& services, const WheelMetadata& wheel, RewardsScroller& scroller) {
  std::vector<WedgeMetadata> prizes;
  int32_t jackpots = 0;
  for (const WedgeMetadata& wedge : wheel.Wedges) {
    const bool isJackpot = wedge.Type == WedgeType::Special;
    jackpots += isJackpot;
    // A jackpot is listed only if it is the first wedge, while all of them are counted: jackpot,
    // A, jackpot, B gives three cards and a count of 2. The first wedge is recognized by its
    // address, so the loop has to go over references; a copy would never match.
    if (!isJackpot || &wedge == &wheel.Wedges.front()) prizes.push_back(wedge);
  }
  // Taken before the call, because the lambda's capture moves the prizes away and the order in
  // which arguments are evaluated isn't fixed.
  const int count = int(prizes.size());
  scroller.Setup(count,
                 [services, jackpots, prizes = std::move(prizes)](core::Transform& holder,
                                                                  int index) -> core::Behaviour& {
                   const WedgeMetadata& prize = prizes[size_t(index)];
                   const std::string id = prize.Reward.GetRewardID();
                   if (prize.Type != WedgeType::Special)
                     return services->WidgetFactory->GetSquareRewardCard(holder, id, prize.Reward.Quantity);
                   auto& card =
                       services->WidgetFactory->GetJackpotSquareRewardCard(holder, id, prize.Reward.Quantity);
                   card.SetJackpotCountLabel(jackpots);
                   card.ApplyJackpotLabel(/*useAsterisk=*/true);
                   return card;
                 });
}

// A wheel's announcement

WheelPopupView& WheelPopupView::Create(std::string name, std::string_view titleKey) {
  auto& view = PopupView::Create<WheelPopupView>(std::move(name), titleKey);
  view._stage = &theme::CreateStage(view.Panel(), {920, 620}, theme::CardSurface(Tone::Violet));
  view._description = &view.AddText("", theme::Strong(theme::Ink, 46).Wrapped());
  view._scroller = &AddPrizes(view);
  // The description, the timer and the entry's caption have no final content yet; the controller's
  // constructor supplies it.
  view._freeSpinTimer = &AddFreeSpinTimer(view);
  view._entry = &view.AddButton("Play", "", view.EntryClicked, theme::ButtonStyle::Green);
  view._entry->GetObject().Add<GlowStreaks>();
  view._purchaseLoadingModal = &PurchaseLoadingModal::Create(view.Panel());
  return view;
}

// Shows the wheel's upper half, which turns slowly.
void WheelPopupView::ShowWheel(const Services& services, const WheelLook& look, const WheelMetadata& wheel) {
  constexpr float scale = 0.92f, middle = -250;
  constexpr float size = WheelFace::Diameter * scale;
  theme::Place(CreateTurningRays(*_stage, 1500, core::Color::White.WithAlpha(0.2f), 60), {0, middle},
               {1500, 1500});
  // The rim is 70 wider than the scaled face and has the same centre, so 35 of it shows all
  // around.
  Image& rim = theme::CreatePanel(
      *_stage, {}, Surface({look.Rim, Lerp(look.Rim, theme::Shade, 0.35f)}, 600).Border(8, theme::GoldInk));
  theme::Place(rim, {0, middle}, {size + 70, size + 70});
  WheelFace& face = WheelFace::Create(*_stage);
  theme::RectOf(face).SetOffset({0, middle});
  theme::RectOf(face).SetLocalScale(core::Vector3::One * scale);
  face.Setup(services, look, wheel);
  core::Transform& turning = face.GetTransform();
  // Linear progress and a full turn of 360 degrees make the loop seamless, as the end of one round
  // is the same angle as the start of the next.
  core::Tween::Run(
      face, 50,
      [&turning](float progress) { turning.SetLocalRotation(core::Quaternion::Euler(0, 0, 360 * progress)); })
      .Eased(core::Ease::Linear)
      .Looped(-1);
}

void WheelPopupView::SetDescription(const LocalizedString& description) {
  Localizer::ApplyLocalization(_description.Get(), description);
}
void WheelPopupView::SetEntry(const LocalizedString& text, const theme::ButtonStyle& style) {
  theme::Dress(*_entry, style);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_entry), text);
}
void WheelPopupView::SetPurchaseLoadingModalActive(bool active) { _purchaseLoadingModal->SetActive(active); }

WheelPopupViewController::WheelPopupViewController(const Services& services,
                                                   std::shared_ptr<const WheelMetadata> wheel,
                                                   WheelPopupView& view)
    : PopupViewController(view), _services(services), _wheel(std::move(wheel)) {
  view.SetDescription(DescriptionOf(*_wheel));
  view.Updated.Add<&WheelPopupViewController::ShowTime>(this);
  // Called once here so that the timer is right before the first Updated.
  ShowTime();
  ShowWheelPrizes(_services, *_wheel, view.Prizes());
  view.SetEntry(Localizer::Localize("play_now_normal_caps"), theme::ButtonStyle::Green);
  // The call through the member pointer is virtual, so a click reaches the premium popup's
  // override, which may have to sell a ticket first.
  view.EntryClicked.Add<&WheelPopupViewController::OnEntryClicked>(this);
  // Nobody waits for the look. The text, prizes and button are already set, and the wheel joins
  // them when its look has loaded.
  ShowWheel().Forget();
}

// Shows the time to the next free spin, unless today's is still available.
void WheelPopupViewController::ShowTime() {
  DateCountdown& timer = TView().FreeSpinTimer();
  if (_services->Caches->WheelCache->IsFreeSpinAvailable())
    timer.GetObject().SetActive(false);
  else
    ShowTimeToFreeSpin(_services, timer);
}

core::Task<> WheelPopupViewController::ShowWheel() {
  const auto loading = LoadWheelLook(_services, _wheel->IsFree());
  const auto look = co_await loading;
  TView().ShowWheel(_services, *look, *_wheel);
}

void WheelPopupViewController::Present() {
  PopupViewController::Present();
  // Present may run again, but the popup is reported just the first time.
  if (std::exchange(_wasShown, true)) return;
  ReportWheel(
      _services, *_wheel,
      _wheel->IsFree() ? &RudaraAnalytics::WheelStartScreenEntered : &RudaraAnalytics::PremiumWheelPopUpShow);
}

void WheelPopupViewController::Back() {
  // While something is already presented on top, going back does nothing here, so confirmations
  // don't pile up.
  if (Presenting()) return;
  const auto popup = core::Make<WheelLeavePopupViewController>(_services, _wheel);
  // The leave popup's event closes this one through a Ref that is tested first, since this popup
  // may be gone by then.
  TView().Own(popup->OnConfirmLeave.Add([self = core::Ref<WheelPopupViewController>(this)] {
    if (self) self->Close();
  }));
  PresentViewController(popup);
}

void WheelPopupViewController::Play() {
  // Set before closing, so that whoever reacts to the close already reads the right answer from
  // Plays().
  _plays = true;
  Close();
}

WheelFreePopupViewController::WheelFreePopupViewController(const Services& services,
                                                           std::shared_ptr<const WheelMetadata> wheel)
    : WheelPopupViewController(services, std::move(wheel),
                               WheelPopupView::Create("WheelFreePopupView", "wheel_title")) {}

WheelPremiumPopupViewController::WheelPremiumPopupViewController(const Services& services,
                                                                 std::shared_ptr<const WheelMetadata> wheel)
    : WheelPopupViewController(services, std::move(wheel),
                               WheelPopupView::Create("WheelPremiumPopupView", "wheel_premium_title")) {
  // The base constructor has already set the green "play now" button. It stays if the player holds
  // a ticket or the wheel isn't for sale; otherwise the price replaces it below.
  if (_wheel->HasTicketAvailable() || !_wheel->Monetization) return;
  const std::string price = PriceOf(_services, {.Sku = _wheel->Monetization->Sku});
  TView().SetEntry(LocalizedString(price), theme::ButtonStyle::Orange);
}

void WheelPremiumPopupViewController::Destroy() {
  // Cancels the token that was given to the purchase. A purchase that ends cancelled neither
  // starts the wheel nor shows a message.
  _leaving.Cancel();
  WheelPopupViewController::Destroy();
}

void WheelPremiumPopupViewController::OnEntryClicked() {
  if (_wheel->HasTicketAvailable()) return Play();
  // A second click during a purchase is ignored, so the same popup doesn't buy two tickets at
  // once.
  if (!_isBuying) PurchaseTicket().Forget();
}

core::Task<> WheelPremiumPopupViewController::PurchaseTicket() {
  _isBuying = true;
  TView().SetPurchaseLoadingModalActive(true);
  const core::Task<> buying =
      _services->Caches->WheelCache->WheelModule()->PurchasePremiumTicket(_wheel->Id, _leaving.Token());
  // Waits for the end alone and leaves the outcome for later, so the flag and the loading modal
  // are reset after success, failure and cancellation alike.
  co_await buying.Ended();
  _isBuying = false;
  TView().SetPurchaseLoadingModalActive(false);
  if (buying.IsCancelled()) co_return;
  try {
    // Throws if the purchase failed, so Play is reached only with a ticket bought.
    buying.Get();
    Play();
  } catch (const WheelPurchaseError& error) {
    // Calls Close rather than Back, so the player isn't asked for confirmation. Plays() stays
    // false.
    const auto leave = [self = core::Ref<WheelPremiumPopupViewController>(this)] {
      if (self) self->Close();
    };
    switch (error.Type) {
      // After a cancelled or failed payment the popup stays open and the player can try again;
      // only the failure shows a message. A pending payment and the remaining errors pass `leave`
      // along with their message.
      case WheelPurchaseErrorType::IAPCancel: break;
      case WheelPurchaseErrorType::IAPFail: ShowToast(_services, "generic_request_error"); break;
      case WheelPurchaseErrorType::IAPPending:
        ShowToast(_services, "wheel_pending_message", {}, leave);
        break;
      default: ShowToast(_services, "popup_iap_error_description", {}, leave);
    }
  }
}

// Leaving

WheelLeavePopupView& WheelLeavePopupView::Create(bool isFree) {
  auto& view = PopupView::Create<WheelLeavePopupView>("WheelLeavePopupView", "wheel_leave_title");
  view.AddText(isFree ? "wheel_leave_free_description" : "wheel_leave_premium_description");
  view._scroller = &AddPrizes(view);
  view._freeSpinTimer = &AddFreeSpinTimer(view);
  view.AddButton("KeepPlaying", "keep_playing", view.OnKeepPlaying, theme::ButtonStyle::Green);
  view.AddButton("Quit", "club_leave", view.OnQuit, theme::ButtonStyle::Red);
  return view;
}

// The base is initialized before the members, so IsFree() is read while `wheel` still holds the
// pointer that _wheel then takes over.
WheelLeavePopupViewController::WheelLeavePopupViewController(const Services& services,
                                                             std::shared_ptr<const WheelMetadata> wheel)
    : PopupViewController(WheelLeavePopupView::Create(wheel->IsFree())),
      _services(services),
      _wheel(std::move(wheel)) {
  ShowWheelPrizes(_services, *_wheel, TView().Prizes());
  TView().Updated.Add<&WheelLeavePopupViewController::ShowTime>(this);
  ShowTime();
  TView().OnQuit.Add<&WheelLeavePopupViewController::OnConfirmLeaveClicked>(this);
  // Keeping on playing is the same as going back: OnConfirmLeave isn't raised, and the
  // announcement underneath stays.
  TView().OnKeepPlaying.Add<&WheelLeavePopupViewController::Back>(this);
}

// Doesn't ask whether a free spin is still available, as the announcement does, so the time may
// show here while it is hidden there.
void WheelLeavePopupViewController::ShowTime() { ShowTimeToFreeSpin(_services, TView().FreeSpinTimer()); }

void WheelLeavePopupViewController::OnConfirmLeaveClicked() {
  // Only a free wheel's ticket is given up. Leaving a premium wheel is just reported.
  if (_wheel->IsFree())
    DiscardFreeTicket(_services, _wheel).Forget();
  else
    ReportWheel(_services, *_wheel, &RudaraAnalytics::WheelPremiumWheelPopUpClosed);
  // The event waits for this popup to close, so the announcement, which closes in response, goes
  // second.
  Close([self = core::Ref<WheelLeavePopupViewController>(this)] {
    if (self) self->OnConfirmLeave();
  });
}

// Static, since it goes on after the popup has closed.
core::Task<> WheelLeavePopupViewController::DiscardFreeTicket(Services services,
                                                              std::shared_ptr<const WheelMetadata> wheel) {
  // Without a ticket there is nothing to discard, and no skipped wheel is reported.
  if (!wheel->HasTicketAvailable()) co_return;
  // Marked before the request is sent, so the mark is there even if the request fails or is
  // cancelled.
  services->Caches->WheelCache->SetWheelDesync();
  metagame::MetagameWheelClient client(services->ClientQueue, services->RewardClaimer);
  const core::Task<> discarding = client.DiscardFreeTicket(wheel->Id, wheel->Tickets.front(),
                                                           foundation::UniqueId::Generate().ToString());
  co_await discarding.Ended();
  // The services are tested again after the wait, before anything is reached through them.
  if (!services || discarding.IsCancelled()) co_return;
  // The last argument tells whether the discard succeeded. A failure is reported too, and the
  // wheels are updated in both cases.
  ReportWheel(services, *wheel, &RudaraAnalytics::WheelSkipped, !discarding.HasFailed());
  services->Caches->WheelCache->UpdateWheelsAsync({}).Forget();
}

}  // namespace ui
