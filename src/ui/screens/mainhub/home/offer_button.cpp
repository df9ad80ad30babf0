/*
 * Picks one offer for the home screen's drawer, shows it as a button and takes it away when it
 * ends. A change in the rolling offers leads to SetupOfferButtons, which removes the present
 * button and tries the kinds of offer by priority; the setup method that succeeds builds a view
 * and passes it to Add with an update function and a click handler. Update then polls the update
 * function, and on expiry either removes the button or starts the choice again. Rolling offers may
 * first need an asset bundle, so LoadRollingOffers can start the choice again later.
 */
#include "ui/screens/mainhub/home/offer_button.h"

#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "assets/bundles/asset_bundle_library.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/one_time_offer_cache.h"
#include "metagame/shop/piggy_bank.h"
#include "metagame/shop/rolling_offer.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/main_menu_view.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/mainhub/popups/offer_popups.h"
#include "ui/screens/mainhub/popups/piggy_bank_popups.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/offers/double_loss_offer.h"
#include "ui/screens/offers/offer_button.h"
#include "ui/screens/offers/offer_info.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/offers/rolling_offer_assets.h"
#include "ui/screens/offers/rolling_offer_popup.h"
#include "ui/screens/shop/pack_pictures.h"

namespace ui {

using metagame::HookType;

constexpr const char* kLocation = "MainScreen";

OfferButton::OfferButton(const HubRef& hub, MainMenuView& home)
    : HomePart(hub, &Updates::OfferButtonView),
      _home(&home),
      _rollingOffers(core::Make<RollingOfferAssetsFactory>(hub->Services->AssetBundleLibrary)) {}

void OfferButton::Present() {
  Observe(_hub->Services->Caches->RollingOfferCache->AddCacheObserverCallback(
      [this](const auto&) { SetupOfferButtons(); }));
}

// The || chain stops at the first method that returns true, so its order is the priority: rolling,
// special, full piggy bank, remote offers with the home hook, arena. The double loss offer comes
// last, unless it was requested and is valid, in which case the others aren't tried. Remove comes
// first because there is one place for a button, and because a locked shop must leave it empty.
void OfferButton::SetupOfferButtons() {
  Remove();
  const auto caches = _hub->Services->Caches;
  if (!caches->PlayerCache->IsShopUnlocked()) return;
  const metagame::MetagamePlayerShopCache& shop = *caches->PlayerShopCache;
  const bool isDoubleLossFirst =
      _hub->Popups->Requested.DoubleLossOffer && caches->OneTimeOfferCache->HasValidOffer();
  if (isDoubleLossFirst || !(SetupRollingOfferButton() || SetupOfferButton(shop.SpecialOffers(), false) ||
                             SetupPiggyBankButton() || SetupOfferButton(shop.RemoteOffers(), true) ||
                             SetupOfferButton(shop.ArenaOffers(), false)))
    SetupDoubleLossOfferButton();
}

OfferButtonView& OfferButton::CreateButton(std::string name) const {
  return OfferButtonView::Create(_home->Place(HomePlace::Offer), std::move(name));
}

// _showsNextWhenOver is reset here, so a setup method that wants it true must set it after calling
// Add. The first _update() call fills in the remaining time at once; its result is ignored, and an
// offer that has already ended goes at the next Update.
void OfferButton::Add(OfferButtonView& button, std::function<bool()> update, std::function<void()> clicked) {
  _button = &button;
  _update = std::move(update);
  _showsNextWhenOver = false;
  _update();
  // The button owns the connection, so the handler goes with it. The check of self lets `clicked`
  // capture a plain `this`.
  button.Own(button.Clicked.Add([self = core::Ref<OfferButton>(this), clicked = std::move(clicked)] {
    if (self) clicked();
  }));
  _home->AddOfferButton(theme::RectOf(button),
                        MainMenuViewController::State() == LifecycleState::TabTransition,
                        /*cyclicBehavior=*/true);
}

void OfferButton::ShowLater(std::function<void(const HubContext& hub)> show) const {
  _hub->Home->Popups().ShowAfterRemoteCharacters([hub = _hub, show = std::move(show)] {
    if (hub) show(*hub);
  });
}

void OfferButton::Remove() {
  if (!_button) return;
  _home->UnregisterOfferButtonAnimationCycle();
  _button->GetObject().Destroy();
  _button = nullptr;
}

// _button is tested first: before the first Add, _update is empty and calling it would throw.
// After Remove the old _update is still stored but isn't run.
void OfferButton::Update() {
  if (!_button || _update()) return;
  _showsNextWhenOver ? SetupOfferButtons() : Remove();
}

// Offers of the shop

bool OfferButton::SetupOfferButton(const Offers& offers, bool onlyForHome) {
  // Takes the first offer in list order that can be bought now; with onlyForHome it must also
  // carry the Home hook.
  const auto found = std::ranges::find_if(offers, [&](const auto& offer) {
    return offer->CanPurchase(*_hub->Services->Clock) &&
           (!onlyForHome || offer->Metadata.HasHook(HookType::Home));
  });
  if (found == offers.end()) return false;
  // A copy of the shared pointer keeps this offer alive for the lambdas below, even if the cache
  // drops it from its list.
  const std::shared_ptr<const metagame::Offer> offer = *found;
  const Services services = _hub->Services;
  auto& button = CreateButton("OfferButtonView");
  SetupOffer(button, services, *offer);
  const auto update = [services, offer, view = core::Ref<OfferButtonView>(&button)] {
    view->SetRemainingTime(offer->RemainingTime(*services->Clock));
    return offer->CanPurchase(*services->Clock);
  };
  Add(button, update, [this, offer] {
    _hub->Services->Analytics->ClickedOfferButton(*offer, kLocation, catalog::ImpressionKind::HUB_BUTTON);
    ShowLater([offer](const HubContext& hub) {
      hub.Hub->PresentViewController(
          CreateOfferInfoViewController(hub.Services, offer, hub.Wallet, kLocation));
    });
  });
  services->Analytics->ShownOfferButton(*offer, kLocation);
  return true;
}

// Rolling offers

bool OfferButton::SetupRollingOfferButton() {
  const Services& services = _hub->Services;
  const auto offers = services->Caches->RollingOfferCache->GetPrioritizedOffersByHook(HookType::Home);
  if (!services->Configuration->RemoteConfiguration().RollingOfferConfiguration.Enabled || offers.empty() ||
      (_areRollingOffersUnavailable && !_rollingOffers->IsBundleDownloaded()))
    return false;
  if (_rollingOffers->IsBundleDownloaded()) {
    AddRollingOfferButton(offers.front());
    return true;
  }
  // If the bundle needs no download, returning true keeps the place empty until LoadRollingOffers
  // fills it. If it needs one, false lets a lower offer in, and that offer keeps the place when
  // the load ends, because a button then exists.
  const bool isHere = !services->AssetBundleLibrary->WillNeedDownload(_rollingOffers->AssetBundleName());
  LoadRollingOffers().Forget();
  return isHere;  // another offer may take the place during the download
}

core::Task<> OfferButton::LoadRollingOffers() {
  const core::Task<bool> loading = _rollingOffers->LoadBundleAsync(_hub->Home->Token());
  co_await loading.Ended();
  if (loading.IsCancelled()) co_return;
  if (!loading.Get() && _rollingOffers->Failure() == assets::RemoteBundleLoadFailure::DownloadCancelled)
    co_return;  // the home screen asks again when it next shows
  // The flag must be set before SetupOfferButtons runs: after a failure with the flag still false,
  // that call would start another load, which could fail and come back here without end.
  _areRollingOffersUnavailable = !_rollingOffers->IsBundleDownloaded();
  if (!_button) SetupOfferButtons();
}

void OfferButton::AddRollingOfferButton(const std::shared_ptr<metagame::RollingOffer>& offer) {
  const Services services = _hub->Services;
  const RollingOfferTheme theme = _rollingOffers->GetTheme(offer->Metadata.Customization.Asset);
  auto& button = CreateButton("RollingOfferButtonView");
  button.SetTitle(theme.HomeTitleKey.empty() ? Localized(offer->Metadata.HomeTitle)
                                             : Localizer::Localize(theme.HomeTitleKey));
  button.SetPicture(Sprites::Find(theme.MainHubIcon));
  const metagame::Asset look =
      _rollingOffers->GetCustomizationFor(offer->Metadata.Customization.Asset, offer->PurchaseCount());
  // The assets may arrive after the button is gone, so the view is checked; if they come back
  // null, a default OfferAssets is applied.
  button.Own(LoadOfferAssets(services, look)
                 ->ApplyToCallback([view = core::Ref<OfferButtonView>(&button)](const auto& assets) {
                   if (view) view->Customize(assets ? *assets : OfferAssets());
                 }));
  const auto update = [services, offer, view = core::Ref<OfferButtonView>(&button)] {
    const int64_t seconds = offer->RemainingTime(*services->Clock);
    view->SetRemainingTime(seconds);
    return seconds > 0 && !offer->SoldOut();
  };
  Add(button, update, [this, offer] {
    _hub->Services->Analytics->ClickedOfferButton(SummaryOf(_hub->Services, *offer), kLocation,
                                                  catalog::ImpressionKind::HUB_BUTTON);
    ShowLater([offer](const HubContext& hub) { ShowRollingOfferPopup(hub, offer, kLocation, {}); });
    // Unlike the other offers, a rolling offer leaves its place when clicked; a later
    // SetupOfferButtons can bring it back. This comes last, as it destroys the button that owns
    // this handler.
    Remove();
  });
  services->Analytics->ShownOfferButton(SummaryOf(services, *offer), kLocation);
}

// The piggy bank, and coins after two defeats. When one of these ends, the next offer is shown.

bool OfferButton::SetupPiggyBankButton() {
  const auto bank = _hub->Services->Caches->PiggyBankCache;
  if (_hub->Services->Configuration->RemoteConfiguration().MainMenuWidgets.Enabled)
    return false;  // the piggy bank has a tile
  if (!bank->ShouldDisplayPiggyBank() || !bank->IsFull()) return false;
  auto& button = CreateButton("PiggyBankButtonView");
  button.SetTitle(Localizer::Localize("bag_piggy_bank_name"));
  button.SetPicture(Sprites::Find("gold_piggy_bank"));
  const auto update = [bank, view = core::Ref<OfferButtonView>(&button)] {
    view->SetRemainingTime(bank->GetRemainingTimeToExpire());
    return bank->ShouldDisplayPiggyBank() && bank->IsFull();
  };
  Add(button, update,
      [this] { ShowLater([](const HubContext& hub) { ShowPiggyBankOffer(hub, kLocation, {}); }); });
  // Has to follow Add, which clears it.
  _showsNextWhenOver = true;
  return true;
}

void OfferButton::SetupDoubleLossOfferButton() {
  const Services services = _hub->Services;
  const auto offers = services->Caches->OneTimeOfferCache;
  if (!offers->HasValidOffer()) return;
  auto& button = CreateButton("DoubleLossOfferButtonView");
  const match::MatchEndOfferMessage& offer = offers->GetOffer();
  button.SetTitle(LocalizedString(core::FormatNumber(offer.SoftCurrencyReward, "N0")));
  button.SetPicture(PictureOfCoins(services, offer.SoftCurrencyReward));
  button.SetPrice(offer.HardCurrencyCost);
  const auto update = [offers] { return offers->HasValidOffer(); };
  Add(button, update, [this] {
    // The offer may have ended since the last Update, which runs about once a second, so it is
    // checked again before the click is reported and the offer shown.
    if (!_hub->Services->Caches->OneTimeOfferCache->HasValidOffer()) return;
    _hub->Services->Analytics->DoubleDefeatOfferBannerClick(DoubleDefeatOfferOf(_hub->Services));
    ShowDoubleLossOffer(*_hub, {});
  });
  services->Analytics->DoubleDefeatOfferBannerShow(DoubleDefeatOfferOf(services));
  _showsNextWhenOver = true;
}

}  // namespace ui
