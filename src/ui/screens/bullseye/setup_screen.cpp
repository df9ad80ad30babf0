/*
 * Lets the player start a bonus run with a free try or a ticket, or buy tickets first for gems or
 * real money. The controller reads the event cache and puts the view into one of three states:
 * free play, paid play or purchase. A finished purchase leads through OnBought to OnAddedTickets,
 * which refreshes the state and raises Play, so a buyer goes straight into the run. The flag
 * _isBuying holds back the cache and ticket listeners while a payment is under way, so that the
 * run starts once and only after the payment has ended.
 */
#include "ui/screens/bullseye/setup_screen.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "configuration/volatile_preferences.h"
#include "engine/core/text.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/shop/metagame_shop_client.h"
#include "presentation/input/gesture_recognizer.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/bullseye/bullseye_rules.h"
#include "ui/screens/bullseye/prizes.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/offers/purchase_handler.h"
#include "ui/screens/shop/buy_button.h"
#include "ui/screens/shop/shop_purchases.h"

namespace ui {

using Pack = metagame::MetagamePlayerShopCache::Pack;
using theme::ButtonStyle;

static metagame::MetagameBullseyeCache& BullseyeOf(const Services& services) {
  return *services->Caches->EventsCache->BullseyeCache();
}

// If a pack has a price in money and one in gems, the operators choose which one counts.
static metagame::BuyInfo PriceOfTickets(const Services& services, const Pack& pack) {
  metagame::BuyInfo price = pack->BuyInfo;
  // A pack with a single price keeps it, whatever the configuration says.
  if (price.HardCurrency < 1 || price.Sku.empty()) return price;
  const std::string& type = services->Configuration->RemoteConfiguration().BullseyeCurrencyType;
  // Clears the price that doesn't count. A pack with a product id and 80 gems keeps just the 80
  // gems if the setting is "HardCurrency" in any letter case; with any other value, even an empty
  // one, it is sold for money. Callers can therefore tell the two apart by whether Sku is empty.
  if (core::EqualsIgnoringCase(type, "hardcurrency"))
    price.Sku.clear();
  else
    price.HardCurrency = 0;
  return price;
}

// Returns the pack as reports name it: with the price that counts.
static metagame::PurchasePackData ToReport(const Services& services, const Pack& pack) {
  // Works on a copy, so the pack in the shop cache keeps both prices.
  metagame::PurchasePackData sold = *pack;
  sold.BuyInfo = PriceOfTickets(services, pack);
  return sold;
}

// The view

BullseyeSetupView& BullseyeSetupView::Create(const Services& services) {
  constexpr float buttonWidth = 620;
  auto& view = PopupView::Create<BullseyeSetupView>("SuperBullseyeSetupView", "Super Bullseye");
  view.AddText("bullseye_setup_description");
  view.AddPrizes(services);
  RectTransform& facts = RectTransform::Create("Facts", &view.Panel());
  facts.GetObject().Add<Row>(StackStyle{.spacing = theme::Gap});
  facts.FitContent(true, true);
  Image& highscore = theme::CreateLabel(facts, "trophy", "");
  highscore.GetRect().SetHints({.preferred = {430, 72}});
  view._labelHighscore = &theme::CaptionOf(highscore);
  Image& tries = theme::CreateLabel(facts, "ticket", "");
  tries.GetRect().SetHints({.preferred = {430, 72}});
  view._labelTries = &theme::CaptionOf(tries);

  RectTransform& entries = RectTransform::Create("Entries", &view.Panel());
  entries.GetObject().Add<Column>(StackStyle{.spacing = theme::Gap});
  entries.FitContent(true, true);
  // Covers the play button and the packs, but not the prizes and help buttons below, which stay
  // usable during a purchase.
  view._entries = &entries.GetObject().Add<Group>();
  view._btPlay = &CreateTextButton(entries, "Play", "bullseye_gameplay_start", ButtonStyle::Green);
  theme::RectOf(*view._btPlay).SetHints({.preferred = {buttonWidth, 176}});
  view._btPlay->Clicked.Add<&BullseyeSetupView::PlayClicked>(&view);
  RectTransform& packs = RectTransform::Create("Packs", &entries);
  packs.GetObject().Add<Row>(StackStyle{.spacing = theme::Gap});
  packs.FitContent(true, true);
  view._btPurchaseGroup = &packs;

  RectTransform& more = RectTransform::Create("More", &view.Panel());
  more.GetObject().Add<Row>(StackStyle{.spacing = theme::Gap});
  more.FitContent(true, true);
  const auto add = [&](const char* name, std::string_view key) -> AnimatedButton& {
    AnimatedButton& button = CreateTextButton(more, name, key, ButtonStyle::Blue);
    theme::RectOf(button).SetHints({.preferred = {420, 120}});
    return button;
  };
  add("Prizes", "bullseye_prizes").Clicked.Add<&BullseyeSetupView::CheckPrizesClicked>(&view);
  add("Help", "bullseye_help").Clicked.Add<&BullseyeSetupView::HelpClicked>(&view);
  return view;
}

void BullseyeSetupView::AddPrizes(const Services& services) {
  BullseyePrizeStrip& prizes = BullseyePrizeStrip::Create(Panel(), services);
  prizes.ShowClaimed();
  prizes.PlayEntrance();
}

void BullseyeSetupView::ShowHighscore(int32_t best) {
  // A best score of 0 means there is nothing to show yet, so dashes take its place.
  Localizer::ApplyLocalization(_labelHighscore.Get(), "practice_end_highscore",
                               {best > 0 ? std::to_string(best) : "––"});
}

// Undoes SetupPurchase as well: the play button comes back and the packs are hidden, whichever
// state was shown before.
void BullseyeSetupView::ShowPlay(std::string_view triesKey, int32_t tries) {
  _btPlay->GetObject().SetActive(true);
  _btPurchaseGroup->GetObject().SetActive(false);
  Localizer::ApplyLocalization(_labelTries.Get(), triesKey, {tries});
}
void BullseyeSetupView::SetupFreePlay(int32_t availableFreeTrials) {
  ShowPlay("bullseye_gameplay_free_trials", availableFreeTrials);
}
void BullseyeSetupView::SetupPlay(int32_t availableTickets) {
  ShowPlay("bullseye_gameplay_tickets", availableTickets);
}

void BullseyeSetupView::SetupPurchase(const Services& services) {
  // Called for its label, which then reads 0 tickets. It also shows the play button and hides the
  // packs, so the next two lines must come after it.
  ShowPlay("bullseye_gameplay_tickets", 0);
  _btPlay->GetObject().SetActive(false);
  _btPurchaseGroup->GetObject().SetActive(true);
  // The controller may call this many times while the screen is open. The cards are built once,
  // which avoids duplicates and reports each pack's impression a single time.
  if (_btPurchaseGroup->Children().Count() > 0) return;
  // Ids that the shop cache doesn't know are skipped, without a card or a report.
  for (const std::string& id : BullseyeOf(services).TicketPacks())
    if (const Pack pack = services->Caches->PlayerShopCache->GetPackWithId(id)) {
      AddPack(services, pack);
      services->Analytics->BullseyeTicketImpressionEvent(ToReport(services, pack));
    }
}

void BullseyeSetupView::AddPack(const Services& services, const Pack& pack) {
  constexpr core::Vector2 size{420, 270};
  const int32_t tickets = pack->Reward.BullseyeTickets;
  Image& card = theme::CreatePanel(*_btPurchaseGroup, size, theme::CardSurface(theme::Tone::Red));
  card.GetObject().name = pack->Id;
  card.GetRect().SetHints({.preferred = size});
  theme::Pin(theme::CreateIcon(card, tickets > 1 ? "tickets" : "ticket"), {0, 1}, {92, -86}, {130, 130});
  Text& words = theme::CreateText(card, "", theme::Caption(theme::Tone::Red, 46).At(Align::Left));
  theme::Pin(words, {0, 1}, {284, -86}, {230, 90});
  Localizer::ApplyLocalization(
      &words, tickets == 1 ? "bullseye_gameplay_single_try" : "bullseye_gameplay_many_tries", {tickets});
  BuyButtonView& buy = theme::Pin(BuyButtonView::Create(card), {0.5f, 0}, {0, 72}, {size.x - 40, 108});
  const metagame::BuyInfo price = PriceOfTickets(services, pack);
  buy.SetupBuyInfo(price, PriceOf(services, price));
  // Holds its own copy of the pack, because the one in the caller's loop ends with that pass.
  Own(buy.Clicked.Add([this, pack] { BuyClicked(pack); }));
}

void BullseyeSetupView::SetInteractable(bool interactable) { _entries->interactable = interactable; }

// The screen

BullseyeSetupViewController::BullseyeSetupViewController(const Services& services,
                                                         std::shared_ptr<IWalletViewController> wallet)
    : PopupViewController(BullseyeSetupView::Create(services)),
      _services(services),
      _wallet(std::move(wallet)) {
  BullseyeSetupView& view = TView();
  view.PlayClicked.Add<&BullseyeSetupViewController::OnPlay>(this);
  view.HelpClicked.Add<&BullseyeSetupViewController::Help>(this);
  view.CheckPrizesClicked.Add<&BullseyeSetupViewController::CheckPrizes>(this);
  view.BuyClicked.Add<&BullseyeSetupViewController::OnBuy>(this);
  // These listeners capture the controller, and their connections are handed to the view to keep.
  view.Own(BullseyeOf(services).AddedTickets.Add([this](int32_t) { OnAddedTickets(); }));
  view.Own(
      configuration::VolatilePreferences::Current().IapStatusUpdated.Add([this](bool) { SetupButtons(); }));
  // The last run's result may come late.
  view.Own(BullseyeOf(services).AddCacheObserverCallback([this](const auto& bullseye) {
    TView().ShowHighscore(bullseye.CurrentBullseye()->Highscore);
    // Tickets can reach the cache before their purchase has ended. Without this check the play
    // button would replace the packs in the middle of the payment. The highscore is updated in
    // either case.
    if (!_isBuying) SetupButtons();
  }));
}

void BullseyeSetupViewController::Present() {
  presentation::GestureRecognizer::SetCursorSuppressed(false);
  _wallet->AddStaticOnView(TView());
  PopupViewController::Present();
}

void BullseyeSetupViewController::SetupButtons() {
  const metagame::Bullseye& bullseye = *BullseyeOf(_services).CurrentBullseye();
  // Free tries are used up before tickets: with 1 free try and 3 tickets, the view shows 1 free
  // trial and the entry type is "Free". With neither, the type is already "PaidTicket", which
  // suits a run that follows a purchase.
  _entryType = bullseye.TicketsFree > 0 ? "Free" : "PaidTicket";
  if (bullseye.TicketsFree > 0) return TView().SetupFreePlay(bullseye.TicketsFree);
  if (bullseye.Tickets > 0) return TView().SetupPlay(bullseye.Tickets);
  TView().SetupPurchase(_services);
}

void BullseyeSetupViewController::OnBuy(const Pack& pack) {
  // PriceOfTickets leaves a product id only if money counts, so an empty one sends the pack to the
  // gem purchase.
  PriceOfTickets(_services, pack).Sku.empty() ? Buy(pack).Forget() : BuyForMoney(pack);
}

static analytics::PurchaseAnalyticsDTO ReportOf(const Services& services, const Pack& pack) {
  // The price data and the localized price text both come from this copy, so a report can't name
  // one currency and show the other.
  const metagame::PurchasePackData sold = ToReport(services, pack);
  return analytics::PurchaseAnalyticsDTO::FromPurchasePack(sold, PriceOf(services, sold.BuyInfo), "Bullseye",
                                                           metagame::ProductKind::BullseyeTicket,
                                                           catalog::ImpressionKind::OTHER);
}

void BullseyeSetupViewController::BuyForMoney(const Pack& pack) {
  // A second tap while a shop payment is open does nothing.
  if (ShopPurchases::IsPaying()) return;
  _ticketSku = pack->BuyInfo.Sku;
  // Must be set before the request, as the tickets may arrive before Succeeded is raised, and
  // OnAddedTickets would then start the run too early.
  _isBuying = true;
  _purchase = CreateBasicPurchaseHandler(_services, *pack, ReportOf(_services, pack));
  // Both outcomes are connected before RequestPurchase, so neither can be missed. A failure only
  // clears the flag, which lets the cache and ticket listeners act again.
  _bought = _purchase->Succeeded.Add([this](const BasicPurchaseHandler::Purchase&) { OnBought(); });
  _notBought = _purchase->Failed.Add([this] { _isBuying = false; });
  _purchase->RequestPurchase();
}

// Starts a run as soon as the player receives tickets. Tickets bought on this screen arrive before their
// purchase has ended, so OnBought starts that run.
void BullseyeSetupViewController::OnAddedTickets() {
  if (_isBuying) return;
  // Comes before Play, so that EntryType describes the new tickets when the listener reads it.
  SetupButtons();
  Play();
}
void BullseyeSetupViewController::OnBought() {
  // Has to be cleared first, or OnAddedTickets would return without starting the run.
  _isBuying = false;
  OnAddedTickets();
}

// Takes the pack by value, because the coroutine goes on after the click's reference has ended.
// There are three outcomes: a failure shows a toast, a result of false ends quietly, and true
// reports the sale and starts the run.
core::Task<> BullseyeSetupViewController::Buy(Pack pack) {
  // Captures the services and the id by value, so the request needs neither the controller nor the
  // pack.
  const std::function<core::Task<>()> request = [services = _services, id = pack->Id] {
    return CreateShopClient(services)->BuyHardCurrencyBullseyeTicketPackWithId(id);
  };
  analytics::PurchaseAnalyticsDTO report = ReportOf(_services, pack);
  _services->Analytics->ContentPurchaseClicked(report);
  TView().SetInteractable(false);
  _isBuying = true;
  const GemsPromotion promotion{.IsForWholePrice = true, .Location = "bullseye"};
  const core::Task<bool> buying =
      BuyWithGems(this, _services, pack->BuyInfo.HardCurrency, promotion, _wallet, request);
  // Waits for the end without taking the result, so the buttons and the flag are restored after a
  // failure too.
  co_await buying.Ended();
  TView().SetInteractable(true);
  _isBuying = false;
  if (!buying.HasSucceeded()) {
    buying.Forget();
    co_return ShowToast(_services, "popup_iap_error_description");
  }
  if (!buying.Get()) co_return;  // gems were missing; if the player bought some, they have to tap again
  _services->Analytics->ContentPurchased(report);
  _ticketSku = pack->BuyInfo.Sku;
  OnBought();
}

void BullseyeSetupViewController::Help() {
  PresentViewController(CreateBullseyeRulesViewController(_services));
}
void BullseyeSetupViewController::CheckPrizes() {
  PresentViewController(core::Make<BullseyePrizeViewController>(_services));
}

std::shared_ptr<BullseyeSetupViewController> CreateBullseyeSetupViewController(const Services& services) {
  const auto wallet = CreateWalletViewController(services);
  const auto screen = core::Make<BullseyeSetupViewController>(services, wallet);
  // The screen gets the wallet twice: as a constructor argument, for use in Present and in gem
  // purchases, and attached here as a child above it.
  screen->AttachViewController(wallet, RelativeViewPlacement::Above);
  return screen;
}

}  // namespace ui
