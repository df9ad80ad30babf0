/*
 * Shows the champion badge's gems in a popup and carries out the taking of them, by purchase or by
 * free claim. The view owns the widgets and raises events; the controller reads the badge cache,
 * passes its state to the view in SetupView, and answers a buy click with TakeFree or a
 * ChampionBadgePurchaseHandler. Success on either path goes through EndTaking, which leads back to
 * ShowTaken and the upgrade animation, or straight to the wallet if the popup is gone. SetupBadge
 * has to run before SetLayout, which uses the price and tip stored there. _isTaking blocks a
 * second take while one is under way.
 */
#include "ui/screens/offers/champion_badge_popup.h"

#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "engine/core/format.h"
#include "engine/core/tween.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/champion_badge.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/offers/champion_badge_view.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/offers/purchase_handler.h"
#include "ui/screens/shop/buy_button.h"

namespace ui {

using core::Vector2;
using core::Vector3;
using metagame::ChampionBadge;
using metagame::MetagameChampionBadgeCache;
using metagame::MetagameChampionBadgeClient;
using theme::Tone;

// The view

ChampionBadgePopupView& ChampionBadgePopupView::Create() {
  constexpr Vector2 size{873, 690};
  auto& view =
      PopupView::Create<ChampionBadgePopupView>("ChampionBadgePopupView", "champion_badge_popup_title");
  Image& stage = theme::CreatePanel(view.Panel(), size, theme::CardSurface(Tone::Violet));
  stage.GetRect().SetHints({.least = size});
  // The offset given here is provisional: SetupBadge moves the badge to the centre or to the left,
  // depending on whether there is an upgrade.
  view._currentBadge = &theme::Pin(ChampionBadgeView::Create(stage, 400), {0.5f, 1}, {}, {400, 400});

  view._upgradeSection = &RectTransform::Create("Upgrade", &stage.GetTransform());
  view._upgradeSection->SetAnchors({1, 1}, {1, 1});
  view._upgradeSection->SetSize({340, 460});
  view._upgradeSection->SetOffset({-200, -250});
  theme::Pin(theme::CreateIcon(*view._upgradeSection, "next"), {0, 0.62f}, {-6, 0}, {76, 76});
  view._upgradeBadge =
      &theme::Pin(ChampionBadgeView::Create(*view._upgradeSection, 270), {0.5f, 1}, {28, -140}, {250, 250});
  // Returns only the caption of the new label, since SetupBadge rewrites the text and the gem icon
  // stays as it is. Both captions stay empty until then.
  const auto gain = [&](float y) {
    Image& label = theme::CreateLabel(*view._upgradeSection, "gem", "");
    theme::Pin(label, {0.5f, 0}, {24, y}, {300, 60});
    return &theme::CaptionOf(label);
  };
  view._maxGemsIncrease = gain(116);
  view._gemsPerPointIncrease = gain(42);
  view._progressBar = &theme::Pin(ChampionBadgeProgressBarView::Create(stage, 780), {0.5f, 0}, {0, 110},
                                  {780, ChampionBadgeProgressBarView::Height});
  auto& info =
      theme::Pin(theme::CreateIconButton<AnimatedButton>(stage, "info"), {0, 1}, {58, -58}, {76, 76});
  info.GetObject().name = "Info";
  info.Clicked.Add<&ChampionBadgePopupView::InfoClicked>(&view);

  view._buyingWillGiveYou = &view.AddText("", theme::Strong(theme::Ink, 46).Wrapped());
  view._tip = &view.AddText("");
  view._timer = &DateCountdown::Create(view.Panel(), 42);
  view._timer->SetLabel(Localizer::Localize("shop_arena_offer_timer"));
  view._timer->SetForegroundColor(theme::SoftInk);
  view._buy = &BuyButtonView::Create(view.Panel());
  view._buy->Clicked.Add<&ChampionBadgePopupView::OnBuy>(&view);
  // Giving up is wired to the popup's ordinary close event, so it needs no event of its own.
  // SetLayout shows the button for the last chance only.
  view._giveUp =
      &view.AddButton("GiveUp", "champion_badge_popup_give_up", view.CloseClicked, theme::ButtonStyle::Red);
  view._loadingModal = &PurchaseLoadingModal::Create(stage);
  view.CloseOnBackgroundTouch();
  return view;
}

// Equal levels in `current` and `next` mean that there is nothing to upgrade to: the badge then
// stands in the centre and the upgrade section is hidden. Otherwise the badge moves 176 to the
// left to make room for the section.
void ChampionBadgePopupView::SetupBadge(const Services& services, int32_t gems, const ChampionBadge& current,
                                        const ChampionBadge& next, std::string_view price) {
  const bool isUpgrade = current.Level != next.Level;
  _currentBadge->Setup(services, ChampionBadgeAssets::Of(services, current.Level));
  _upgradeBadge->Setup(services, ChampionBadgeAssets::Of(services, next.Level));
  theme::RectOf(*_currentBadge).SetOffset({isUpgrade ? -176.f : 0.f, -262});
  _upgradeSection->GetObject().SetActive(isUpgrade);
  Localizer::ApplyLocalization(_maxGemsIncrease.Get(), "champion_badge_popup_max_gems_increase",
                               {core::FormatNumber(next.MaxHardCurrency, "N0")});
  Localizer::ApplyLocalization(_gemsPerPointIncrease.Get(), "champion_badge_popup_gems_per_point_increase",
                               {next.HardCurrencyPerPoint});
  _progressBar->Setup(gems, current.MinHardCurrency, current.MaxHardCurrency);
  SetupWords(services, gems, current, next, price);
  // Kept for SetLayout, which puts it on the button. An empty price makes the button of a disabled
  // badge say that it is free.
  _price = price;
}

// Says what the player gets now, and what they would get by waiting.
void ChampionBadgePopupView::SetupWords(const Services& services, int32_t gems, const ChampionBadge& current,
                                        const ChampionBadge& next, std::string_view price) {
  const auto nameOf = [&](const ChampionBadge& badge) {
    return Localizer::Localize(ChampionBadgeAssets::Of(services, badge.Level).NameKey).Text;
  };
  // Below MinHardCurrency the gems can't be taken yet, so the sentence quotes the badge's maximum
  // instead of the present amount. With a minimum of 300 and a maximum of 1000, 120 gems give the
  // "_before_milestone" key and 1000, while 450 gems give the plain key and 450.
  const bool isUpgrade = current.Level != next.Level, isTooEarly = gems < current.MinHardCurrency;
  std::string key = !isUpgrade         ? "champion_badge_popup_buying_give_you"
                    : current.IsFree() ? "champion_badge_popup_getting_give_you_upgrade"
                                       : "champion_badge_popup_buying_give_you_upgrade";
  if (isTooEarly) key += "_before_milestone";
  Localizer::ApplyLocalization(
      _buyingWillGiveYou.Get(), key,
      {nameOf(current), core::FormatNumber(isTooEarly ? current.MaxHardCurrency : gems, "N0"), nameOf(next)});
  const std::string most = core::FormatNumber(current.MaxHardCurrency, "N0");
  // Only stored here, because SetLayout decides whether this tip or the last chance's is shown. A
  // free badge is tested first, as it has no price to quote. The last two texts take their
  // arguments in opposite order.
  _fillTip = current.IsFree() ? Localizer::Localize("champion_badge_popup_tip_waitforget", {most})
             : isTooEarly     ? Localizer::Localize("champion_badge_popup_tip_waitforbuy", {most, price})
                              : Localizer::Localize("champion_badge_popup_tip_stillpay", {price, most});
}

// Call it after SetupBadge, since it reads _price and _fillTip. It also sets _canBuy, which
// decides what a click on the buy button does.
void ChampionBadgePopupView::SetLayout(Layout layout) {
  const bool isLastChance = layout == Layout::LastChance;
  _canBuy = layout != Layout::CannotBuy;
  SetTitle(Localizer::Localize(isLastChance ? "champion_badge_popup_title_lastchance"
                                            : "champion_badge_popup_title"));
  Localizer::ApplyLocalization(
      _tip.Get(), isLastChance ? Localizer::Localize("champion_badge_popup_lastchance_tip") : _fillTip);
  // The tip tells what waiting would bring, and a full badge gains nothing by waiting.
  _tip->GetObject().SetActive(layout != Layout::CanBuyAndFull);
  _giveUp->GetObject().SetActive(isLastChance);
  // A stray touch on the background mustn't throw away the last chance, so the player has to
  // choose a button.
  CloseOnBackgroundTouch(!isLastChance);
  // The Sku here is the price text, not a product. The product to buy is looked up by PackOf when
  // the purchase starts.
  _buy->SetupBuyInfo({.Sku = _price}, _price);
  // A badge that can't be bought still shows its price, or the free label, but in grey.
  if (!_canBuy)
    _buy->ShowWords(_price.empty() ? Localizer::Localize("buy_free_label") : LocalizedString(_price),
                    theme::ButtonStyle::Grey);
}

// Zero still shows the timer, for a badge whose time has just run out; only negative values hide
// it.
void ChampionBadgePopupView::SetRemainingTime(int64_t seconds) {
  _timer->GetObject().SetActive(seconds >= 0);
  _timer->SetRemainingTime(seconds);
}

void ChampionBadgePopupView::SetPurchaseLoading(bool isLoading) { _loadingModal->SetActive(isLoading); }

// Clicks are dropped during the upgrade animation, because `refresh` changes the price and layout
// in the middle of it. A disabled button still raises an event, so that the controller can explain
// itself with a toast.
void ChampionBadgePopupView::OnBuy() {
  if (_isUpgrading) return;
  _canBuy ? BuyClicked() : BuyDisabledClicked();
}

// The badge swells to 1.15, rests, and shrinks to 0.01 before `refresh` runs, so the change to the
// next badge happens while it is too small to see. It then grows back to full size. `completed`
// comes last, after buying has been unlocked in the view.
void ChampionBadgePopupView::PlayUpgrade(std::function<void()> refresh, std::function<void()> completed) {
  core::Transform& badge = _currentBadge->GetTransform();
  const auto scale = [&](float size, float seconds, core::Ease ease) -> core::Tween& {
    return core::TweenLocalScale(badge, Vector3::One * size, seconds).Eased(ease);
  };
  _isUpgrading = true;
  core::Sequence::Create(*this)
      .Append(scale(1.15f, 0.3f, core::Ease::OutBack))
      .Wait(0.4)
      .Append(scale(0.01f, 0.25f, core::Ease::InBack))
      .Call(std::move(refresh))
      .Append(scale(1, 0.5f, core::Ease::OutBack))
      .Call([this, completed = std::move(completed)] {
        _isUpgrading = false;
        completed();
      });
}

Vector2 ChampionBadgePopupView::Origin() const {
  const Vector3 at = _buy->GetTransform().Position();
  return {at.x, at.y};
}

// Taking the gems

namespace {

analytics::ChampionBadge ReportOf(const MetagameChampionBadgeCache& badge) {
  return {badge.Current().Level, badge.Group(), badge.Current().TourId};
}

MetagameChampionBadgeClient CreateClient(const Services& services) {
  return MetagameChampionBadgeClient(services->ClientQueue, services->Caches->ChampionBadgeCache,
                                     services->Caches->PlayerCache);
}

// Events may sell the badge as another product.
std::string SkuOf(const Services& services) {
  // Uses the player's highest unlocked tour to find the event's specs, not the tour stored in the
  // badge, which PackOf reports as MinTour.
  const MetagameChampionBadgeCache& badge = *services->Caches->ChampionBadgeCache;
  // Held by value, because the iterator `tour` points into it.
  const auto event = badge.Instances().GetActiveEventCustomization(services->Clock->Now());
  const auto tour = event.TourSpecs.find(services->Caches->PlayerCache->HighestUnlockedTour().TourId);
  // The first spec with the badge's level and a product of its own wins. A spec with an empty
  // ProductSKU doesn't count, and without a match the badge's regular product is used.
  if (tour != event.TourSpecs.end())
    for (const metagame::ChampionBadgeEventSpec& spec : tour->second)
      if (spec.Level == badge.Current().Level && !spec.ProductSKU.empty()) return spec.ProductSKU;
  return badge.CurrentBadge()->ProductSKU;
}

// The shop's pack, with the gems that it would give now.
metagame::PurchasePackData PackOf(const Services& services) {
  const MetagameChampionBadgeCache& badge = *services->Caches->ChampionBadgeCache;
  const std::string sku = SkuOf(services);
  metagame::PurchasePackData pack;
  // The shop's entry is found by its product. If none sells it, the id keeps its initial value; if
  // several do, the last one visited counts.
  for (const auto& [id, sold] : services->Caches->PlayerShopCache->Stock().ChampionBadges)
    if (sold->BuyInfo.Sku == sku) pack.Id = id;
  pack.NameKey = ChampionBadgeAssets::Of(services, badge.Current().Level).NameKey;
  pack.MinTour = badge.Current().TourId;
  pack.BuyInfo.Sku = sku;
  // The amount comes from the badge and not from the shop's entry, because it grows with the
  // matches played.
  pack.Reward.HardCurrency = badge.Current().HardCurrency;
  return pack;
}

analytics::PurchaseAnalyticsDTO ReportOf(const Services& services, const metagame::PurchasePackData& pack,
                                         std::string_view location) {
  return analytics::PurchaseAnalyticsDTO::FromChampionsBadge(
      pack, PriceOf(services, pack.BuyInfo), location, services->Caches->ChampionBadgeCache->IsLastChance());
}

// Common end of the free and the paid path. An empty `popup` means that it has gone, and the gains
// are then shown without a starting point on the screen.
void EndTaking(const Services& services, IWalletViewController& wallet, int32_t gems,
               const core::Ref<ChampionBadgePopupViewController>& popup) {
  services->Analytics->GemsVariation(gems, "ChampionBadge");
  if (popup)
    popup->ShowTaken(gems);
  else
    wallet.ShowGains(0, gems, {});
}

// Continues even if the popup has closed.
core::Task<> TakeFree(Services services, std::shared_ptr<IWalletViewController> wallet, std::string location,
                      core::Ref<ChampionBadgePopupViewController> popup) {
  // The arguments are taken by value, as this coroutine goes on after OnBuy has returned. Pack and
  // report are made before the claim, so both analytics events and the gems shown describe the
  // badge as it was at the click.
  const metagame::PurchasePackData pack = PackOf(services);
  analytics::PurchaseAnalyticsDTO report = ReportOf(services, pack, location);
  services->Analytics->ContentPurchaseClicked(report);
  auto client = CreateClient(services);
  const core::Task<> claiming = client.ClaimFreeChampionBadge();
  // While the claim runs, Back does nothing, so the player can't leave the popup with a request in
  // flight.
  if (popup) popup->HoldOpen(claiming);
  // Waits for the end whatever the outcome is, and asks about success afterwards. A failed claim
  // thus reaches the branch that unlocks the popup for another try. `popup` is tested again there,
  // since it may have gone during the wait.
  co_await claiming.Ended();
  if (!claiming.HasSucceeded()) {
    if (popup) popup->OnNotTaken();
    co_return;
  }
  services->Analytics->ContentPurchased(report);
  EndTaking(services, *wallet, pack.Reward.HardCurrency, popup);
}

}  // namespace

// Buys the badge for money, after asking whether an earlier one is still pending. The report is
// built in the constructor and so describes the badge at the moment of the click.
class ChampionBadgePurchaseHandler final : public BasicPurchaseHandler {
 public:
  ChampionBadgePurchaseHandler(const Services& services, const metagame::PurchasePackData& pack,
                               std::string_view location, core::Ref<ChampionBadgePopupViewController> popup)
      : BasicPurchaseHandler(services, {pack.BuyInfo.Sku, pack.Id, "champion_badge"},
                             ReportOf(services, pack, location)),
        _popup(std::move(popup)) {}

 protected:
  core::Task<> Request() override {
    auto client = CreateClient(_services);
    const core::Task<bool> asking = client.HasPendingChampionBadge();
    co_await asking.Ended();
    if (asking.IsCancelled()) co_return;
    // Payment starts only after a clear "no". A pending badge and a failed question are both
    // refused, and Get is read only once the question has succeeded.
    if (!asking.HasSucceeded() || asking.Get()) {
      ShowPurchaseError();
      co_return Failed();
    }
    const std::optional<Purchase> purchase = co_await BuyForMoney();
    if (!purchase) co_return;
    // Shows the gems that the purchase returned, not the amount that PackOf worked out at the
    // click.
    EndTaking(_services, *_wallet, purchase->Reward.PackReward.HardCurrency, _popup);
    Succeeded(*purchase);
  }

 private:
  const core::Ref<ChampionBadgePopupViewController> _popup;
};

// The controller

ChampionBadgePopupViewController::ChampionBadgePopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string location)
    : PopupViewController(ChampionBadgePopupView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _location(std::move(location)) {
  TView().BuyClicked.Add<&ChampionBadgePopupViewController::OnBuy>(this);
  TView().BuyDisabledClicked.Add<&ChampionBadgePopupViewController::OnCannotBuy>(this);
  TView().InfoClicked.Add<&ChampionBadgePopupViewController::OnInfo>(this);
  TView().Updated.Add<&ChampionBadgePopupViewController::OnUpdate>(this);
  // Runs in the constructor so that _isLastChance is already set when Present chooses how to add
  // the wallet.
  SetupView();
}

// The last chance is offered only once, whatever the player does.
void ChampionBadgePopupViewController::CheckLastChance() {
  const MetagameChampionBadgeCache& badge = *_services->Caches->ChampionBadgeCache;
  // SetupView below calls OnUpdate, which calls this method again. UseLastChance therefore has to
  // set UsedLastChance before it returns, or the methods would call each other without end.
  if (!badge.IsLastChance() || badge.Current().UsedLastChance) return;
  CreateClient(_services).UseLastChance().Forget();
  _services->Analytics->ChampionBadgeLastChanceSeen(ReportOf(badge));
  SetupView();
}

// Redraws the whole popup from the cache. It serves the first display, the arrival of the last
// chance, and the change of badge in the middle of PlayUpgrade.
void ChampionBadgePopupViewController::SetupView() {
  using enum ChampionBadgePopupView::Layout;
  const MetagameChampionBadgeCache& badge = *_services->Caches->ChampionBadgeCache;
  const ChampionBadge& current = *badge.CurrentBadge();
  // Remembered so that Present and Back act on the layout that the player was shown.
  _isLastChance = badge.IsLastChance();
  TView().SetupBadge(_services, badge.Current().HardCurrency, current, badge.NextBadge(),
                     current.IsFree() ? "" : PriceOf(_services, {.Sku = SkuOf(_services)}));
  // Only full badges expire. During an event, an expired badge still shows as full.
  const bool isFull = badge.CanBuyAndIsFull() || badge.IsExpired();
  // The order matters: the last chance beats everything, and a badge that can't be bought is never
  // laid out as full. An expired badge for which neither holds gets CanBuyAndFull.
  TView().SetLayout(_isLastChance       ? LastChance
                    : badge.CannotBuy() ? CannotBuy
                    : isFull            ? CanBuyAndFull
                                        : CanBuyAndNotFull);
  // Sets the timer at once instead of leaving it stale until the next frame.
  OnUpdate();
}

void ChampionBadgePopupViewController::OnUpdate() {
  const MetagameChampionBadgeCache& badge = *_services->Caches->ChampionBadgeCache;
  // An active badge instance has no end to show, and -1 hides the timer.
  TView().SetRemainingTime(badge.ChampionBadgeInstanceActive() ? -1 : badge.SecondsToExpire());
  CheckLastChance();
}

void ChampionBadgePopupViewController::Present() {
  MetagameChampionBadgeCache& badge = *_services->Caches->ChampionBadgeCache;
  const metagame::PurchasePackData pack = PackOf(_services);
  _services->Analytics->ChampionBadgePopupOpened(&pack, ReportOf(badge), _location);
  _isLastChance ? _wallet->AddStaticOnView(TView()) : _wallet->AddOnView(TView());
  PopupViewController::Present();
  // Asks for CanBuyAndIsFull alone, so being expired isn't enough to mark the badge as seen,
  // although SetupView lays it out as full.
  if (badge.CanBuyAndIsFull()) badge.SetCurrentBadgeFullAsSeen();
}

void ChampionBadgePopupViewController::Back() {
  if (IsHeldOpen()) return;
  // Leaving the last chance gives it up, unless the gems are being taken. IsLeaving keeps a
  // repeated Back from reporting the loss twice. The report reads the badge, so it has to come
  // before the reset.
  if (_isLastChance && !_isTaking && !IsLeaving()) {
    MetagameChampionBadgeCache& badge = *_services->Caches->ChampionBadgeCache;
    _services->Analytics->ChampionBadgeLastChanceLost(ReportOf(badge));
    badge.ResetCacheAfterLastChance();
  }
  Close();
}

void ChampionBadgePopupViewController::OnBuy() {
  // The first click sets the flag and later ones return here. OnNotTaken clears it after a
  // failure, and ShowTaken once the animation has ended.
  if (std::exchange(_isTaking, true)) return;
  if (_services->Caches->ChampionBadgeCache->CurrentBadge()->IsFree())
    return TakeFree(_services, _wallet, _location, this).Forget();
  TView().SetPurchaseLoading(true);
  _purchase = std::make_shared<ChampionBadgePurchaseHandler>(_services, PackOf(_services), _location, this);
  _purchase->Bind(*this, _wallet, TView().Origin());
  // Connected before the request starts, so that an immediate failure also unlocks the popup.
  _purchase->Failed.Add<&ChampionBadgePopupViewController::OnNotTaken>(this);
  _purchase->RequestPurchase();
}

void ChampionBadgePopupViewController::SetWalletVisibility(bool visible) { _wallet->SetVisible(visible); }

void ChampionBadgePopupViewController::ShowTaken(int32_t gems) {
  TView().SetPurchaseLoading(false);
  _wallet->ShowGains(0, gems, TView().Origin());
  // _isTaking stays set until the animation is over, so the next badge can't be taken while it is
  // still appearing.
  TView().PlayUpgrade([this] { SetupView(); }, [this] { _isTaking = false; });
}

// Serves both paths, although the free one never shows the loading modal.
void ChampionBadgePopupViewController::OnNotTaken() {
  TView().SetPurchaseLoading(false);
  _isTaking = false;
}

void ChampionBadgePopupViewController::OnCannotBuy() {
  ShowToast(_services, "champion_badge_disabled_button");
}

void ChampionBadgePopupViewController::OnInfo() {
  PresentViewController(CreateChampionBadgeInfoPopupViewController(
      _services, _services->Caches->ChampionBadgeCache->Current().Level));
}

std::shared_ptr<ChampionBadgePopupViewController> CreateChampionBadgePopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string location) {
  return core::Make<ChampionBadgePopupViewController>(services, std::move(wallet), std::move(location));
}

std::shared_ptr<PopupViewController<PopupView>> CreateChampionBadgeInfoPopupViewController(
    const Services& services, int32_t level) {
  auto& view = PopupView::Create("ChampionBadgeInfoPopupView", "champion_badge_popup_title");
  constexpr Vector2 size{873, 720};
  Image& stage = theme::CreatePanel(view.Panel(), size, theme::CardSurface(Tone::Violet));
  stage.GetRect().SetHints({.least = size});
  // Set up once for the level passed in; the popup doesn't follow later changes of the badge.
  ChampionBadgeView::Create(stage, 640).Setup(services, ChampionBadgeAssets::Of(services, level));
  view.AddText("champion_badge_info");
  view.CloseOnBackgroundTouch();
  return core::Make<PopupViewController<PopupView>>(view);
}

}  // namespace ui
