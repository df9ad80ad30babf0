/*
 * Shows the result of a match and, if a golden clock is on offer, sells more time for gems. The
 * popup is built once from the summary; whether it has a clock offer decides its texts, its
 * buttons and whether a wallet is shown. Both ways out complete the same _decided signal:
 * collecting does so at once, and buying does so after the payment has gone through and the popup
 * has closed. Until then the buttons are switched off as a group while a purchase runs.
 */
#include "ui/screens/popabarrel/match_summary.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/time.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "presentation/input/gesture_recognizer.h"
#include "ui/cards/widget_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/rewards_scroller.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/shop/buy_button.h"

namespace ui {

static constexpr float kSummaryWidth = 873;

PopABarrelMatchSummaryPopup& PopABarrelMatchSummaryPopup::Create(const Services& services,
                                                                 const PopABarrelMatchSummary& match) {
  const bool mayGoOn = match.GoldenClock.has_value();
  auto& view = PopupView::Create<PopABarrelMatchSummaryPopup>(
      "PopABarrelMatchSummaryPopup", mayGoOn ? "pop_a_barrel_times_up" : "pop_a_barrel_nice_work");
  view.SetupCloseButton(false);
  view.AddText(mayGoOn ? "pop_a_barrel_collected_loot" : "pop_a_barrel_final_collected_loot",
               theme::Strong(theme::Ink, 48));
  if (match.PenaltyPercentage > 0) {
    // The penalty is a fraction in spite of its name: 0.25 is shown as "25%".
    const int32_t percent = core::RoundToInt32(match.PenaltyPercentage * 100);
    Localizer::ApplyLocalization(&view.AddText(""), "pop_a_barrel_bomb_penalty_rule",
                                 {std::to_string(percent) + "%"});
  }
  view.AddLoot(services, match.Loot);
  view.AddPoints(match.EarnedXp, match.TotalXp);
  view.AddText(mayGoOn ? "pop_a_barrel_keep_going" : "pop_a_barrel_look_what_won",
               theme::Strong(theme::Ink, 48));
  view.AddText(mayGoOn ? "pop_a_barrel_golden_clock_description" : "pop_a_barrel_come_back_soon");
  RectTransform& buttons = RectTransform::Create("Buttons", &view.Panel());
  buttons.GetObject().Add<Column>(StackStyle{.spacing = theme::Gap});
  buttons.FitContent(true, true);
  // One group over all the buttons lets SetInteractable switch them together. It must exist before
  // AddClocks, which puts its row inside it.
  view._buttons = &buttons.GetObject().Add<Group>();
  if (mayGoOn) view.AddClocks(*match.GoldenClock);
  AnimatedButton& collect = CreateTextButton(
      buttons, "Collect", mayGoOn ? "pop_a_barrel_leave_and_collect" : "pop_a_barrel_collect",
      mayGoOn ? theme::ButtonStyle::Blue : theme::ButtonStyle::Green);
  theme::RectOf(collect).SetHints({.preferred = {560, theme::ButtonHeight}});
  collect.Clicked.Add<&PopABarrelMatchSummaryPopup::CollectClicked>(&view);
  return view;
}

void PopABarrelMatchSummaryPopup::AddLoot(const Services& services, const metagame::RewardList& loot) {
  constexpr float cell = 236, height = 268;
  Image& shelf = theme::CreatePanel(Panel(), {kSummaryWidth, height}, theme::DarkPanel);
  shelf.GetRect().SetHints({.least = {kSummaryWidth, height}});
  // An empty shelf keeps its size and shows a text, and no scroller is made.
  if (loot.empty()) {
    CreateLocalizedText(shelf, "pop_a_barrel_no_loot", theme::Strong(theme::Pale, 42))
        .GetRect()
        .Fill(40, 0, 40, 0);
    return;
  }
  RewardsScroller& scroller = RewardsScroller::Create(shelf.GetTransform(), cell);
  theme::RectOf(scroller).Fill(12, 16, 12, 16);
  // The scroller keeps this function and may call it after AddLoot has returned, so it captures
  // copies and not the references.
  scroller.Setup(int(loot.size()), [services, loot](core::Transform& holder, int index) -> core::Behaviour& {
    const metagame::RewardBase& reward = *loot[size_t(index)];
    return services->WidgetFactory->GetSquareRewardCard(holder, reward.Id, reward.Quantity);
  });
}

void PopABarrelMatchSummaryPopup::AddPoints(int32_t earnedXp, int32_t totalXp) {
  RectTransform& row = RectTransform::Create("Points", &Panel());
  row.GetObject().Add<Row>(StackStyle{.spacing = theme::Gap});
  row.FitContent(true, true);
  for (const auto& [key, xp] :
       {std::pair("pop_a_barrel_earned_xp", earnedXp), {"pop_a_barrel_total_xp", totalXp}}) {
    Image& label = theme::CreateLabel(row, "star", "");
    Localizer::ApplyLocalization(&theme::CaptionOf(label), key, {xp});
    label.GetRect().SetHints({.preferred = {420, 72}});
  }
}

void PopABarrelMatchSummaryPopup::AddClocks(const match::GoldenClockOptions& clocks) {
  constexpr core::Vector2 size{420, 250};
  RectTransform& row = RectTransform::Create("Clocks", &_buttons->GetTransform());
  row.GetObject().Add<Row>(StackStyle{.spacing = theme::Gap});
  row.FitContent(true, true);
  int32_t rounds = 0;
  for (const auto* clock : {&clocks.SingleClockOption, &clocks.ManyClocksOption}) {
    // The number both names the card and tells the handler which offer was clicked: 1 is the
    // single clock, 2 the larger offer. BuyExtraRounds relies on this order.
    ++rounds;
    Image& card = theme::CreatePanel(row, size, theme::CardSurface(theme::Tone::Gold));
    card.GetObject().name = "Clock" + std::to_string(rounds);
    card.GetRect().SetHints({.preferred = size});
    theme::Pin(theme::CreateIcon(card, "clock"), {0, 1}, {86, -76}, {110, 110});
    Text& time = theme::CreateText(card, "", theme::Caption(theme::Tone::Gold, 56).At(Align::Left));
    theme::Pin(time, {0, 1}, {278, -76}, {250, 90});
    Localizer::ApplyLocalization(&time, "pop_a_barrel_minutes", {TimeText(clock->MatchTimeSeconds)});
    BuyButtonView& buy = theme::Pin(BuyButtonView::Create(card), {0.5f, 0}, {0, 72}, {size.x - 40, 108});
    buy.SetupBuyInfo(BuyButtonView::CurrencyType::Hard, clock->EntryCostHardCurrency);
    // `rounds` is captured by value, since the counter moves on with the next card.
    Own(buy.Clicked.Add([this, rounds] { ClockClicked(rounds); }));
  }
}

void PopABarrelMatchSummaryPopup::SetInteractable(bool interactable) {
  _buttons->interactable = interactable;
}

std::string PopABarrelMatchSummaryPopup::TimeText(float seconds) {
  // Rounds down and never goes below 0: 45.9 becomes 45, and -3 becomes 0.
  const int32_t whole = std::max(core::TruncToInt32(std::floor(seconds)), 0);
  const std::string minutes = std::to_string(whole / 60), rest = std::to_string(whole % 60);
  // Whole minutes stand alone and seconds get two digits: 60 gives "1", 65 gives "1:05", 90 gives
  // "1:30" and 45 gives "0:45".
  return whole % 60 < 1 ? minutes : minutes + ":" + std::string(2 - rest.size(), '0') + rest;
}

PopABarrelMatchSummaryViewController::PopABarrelMatchSummaryViewController(
    const Services& services, const PopABarrelMatchSummary& match,
    std::shared_ptr<IWalletViewController> wallet, Prolong prolong)
    : PopupViewController(PopABarrelMatchSummaryPopup::Create(services, match)),
      _services(services),
      _clocks(match.GoldenClock),
      _wallet(std::move(wallet)),
      _prolong(std::move(prolong)) {
  TView().CollectClicked.Add<&PopABarrelMatchSummaryViewController::OnCollectClick>(this);
  TView().ClockClicked.Add<&PopABarrelMatchSummaryViewController::OnClockClick>(this);
}

void PopABarrelMatchSummaryViewController::Present() {
  constexpr double guard = 1;  // seconds: the match's last swipe mustn't buy anything
  // Only BuyExtraRounds checks this time. Collecting works from the start, as it costs nothing.
  _clicksCountFrom = core::Time::Now() + guard;
  presentation::GestureRecognizer::SetCursorSuppressed(false);
  // There is a wallet only when there are clocks to buy.
  if (_wallet) _wallet->AddStaticOnView(TView());
  PopupViewController::Present();
}

void PopABarrelMatchSummaryViewController::OnCollectClick() {
  if (IsLeaving()) return;
  // Switched off before the signal, so no clock can be bought once the player has chosen to
  // collect. The popup isn't closed here.
  TView().SetInteractable(false);
  _decided.Complete();
}

core::Task<> PopABarrelMatchSummaryViewController::BuyExtraRounds(int32_t extraRounds) {
  if (core::Time::Now() < _clicksCountFrom) co_return;
  const auto& clock = extraRounds == 1 ? _clocks->SingleClockOption : _clocks->ManyClocksOption;
  const GemsPromotion promotion{.Location = "PopABarrelGoldenClockOption",
                                .Reason = "PopABarrelGoldenClockOption"};
  // Handed to BuyWithGems and not called here, so the request for more time is part of the
  // purchase.
  const std::function<core::Task<>()> request = [this, extraRounds] { return _prolong(extraRounds); };
  const auto hasGems = [this, &clock] {
    return _services->Caches->PlayerCache->HardCurrency() >= clock.EntryCostHardCurrency;
  };
  // Goes round again when nothing was bought but the gems now suffice. With a price of 50 and 30
  // gems, a player who tops up to 80 is taken through the purchase again; one who still has 30
  // ends the loop.
  for (bool hasBought = false; !hasBought;) {
    TView().SetInteractable(false);
    const core::Task<bool> buying =
        BuyWithGems(this, _services, clock.EntryCostHardCurrency, promotion, _wallet, request);
    co_await buying.Ended();
    // Switched on again before the result is examined, so that each early return below leaves the
    // player free to choose once more.
    TView().SetInteractable(true);
    if (!buying.HasSucceeded()) co_return ShowToast(_services, "unknown_error");
    hasBought = buying.Get();
    if (!hasBought && !hasGems()) co_return;  // the player hasn't bought the missing gems
  }
  // Reached only after a successful purchase. It brings the cached balance into line with the
  // price paid.
  _services->Caches->PlayerCache->RemoveHardCurrency(clock.EntryCostHardCurrency);
  _services->Analytics->GemsVariation(-clock.EntryCostHardCurrency, promotion.Reason);
  // The signal comes after closing, when this controller may no longer exist. The callback
  // therefore holds its own copy of _decided and not `this`.
  Close([decided = _decided] { decided.Complete(); });
}

std::shared_ptr<PopABarrelMatchSummaryViewController> CreatePopABarrelMatchSummaryViewController(
    const Services& services, const PopABarrelMatchSummary& match,
    PopABarrelMatchSummaryViewController::Prolong prolong) {
  // Without an offer the wallet is null, which the controller checks for in Present.
  const auto wallet = match.GoldenClock ? CreateWalletViewController(services) : nullptr;
  const auto summary =
      core::Make<PopABarrelMatchSummaryViewController>(services, match, wallet, std::move(prolong));
  if (wallet) summary->AttachViewController(wallet, RelativeViewPlacement::Above);
  return summary;
}

}  // namespace ui
