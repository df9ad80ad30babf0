/*
 * Shows offers as a section of the shop: the first in a row of its own, the rest two to a row.
 * UpdateCells asks _find for the current offers and rebuilds the section if their packs differ;
 * each offer gets its own screen and purchase handler, kept together in one Shown record. Expiry
 * and sell-out don't remove a card here but ask the shop tab for a refresh. A click leads to the
 * chain's popup, to an explanation or straight to the purchase.
 */
#include "ui/screens/shop/offers_view.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/scene_object.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/shop/rolling_offer.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/offer_popups.h"
#include "ui/screens/offers/offer_details.h"
#include "ui/screens/offers/offer_info.h"
#include "ui/screens/offers/offer_screen.h"
#include "ui/screens/offers/purchase_handler.h"
#include "ui/screens/shop/shop.h"
#include "ui/screens/shop/shop_impressions.h"

namespace ui {

constexpr auto kImpression = catalog::ImpressionKind::STORE;

ShopOffersView& ShopOffersView::Create() {
  RectTransform& rect = RectTransform::Create("ShopOffersView", nullptr);
  rect.SetSize({ShopSection::Width, 0});
  auto& view = rect.GetObject().Add<ShopOffersView>();
  view._ground = &theme::CreatePanel(rect, {}, Surface(theme::Night.WithAlpha(0.55f), 70));
  view._ground->GetRect().Fill(-24, -24, -24, -24);
  view._ground->takesTouches = false;
  view.SetDark(false);
  return view;
}

void ShopOffersView::SetDark(bool isDark) { _ground->GetObject().SetActive(isDark); }

void ShopOffersView::AddRow(std::span<View* const> offers, float height) {
  float left = 0;
  for (View* offer : offers) {
    auto& rect = theme::RectOf(*offer);
    const core::Vector2 size = rect.Size();
    rect.SetParent(&GetTransform(), false);
    // The offset runs from the section's top left corner to the offer's centre. With _height at 0
    // and a row of 400, the centre lies at -200, the section becomes 400 high, and the next row
    // starts at 400 + Gap.
    theme::Pin(*offer, {0, 1}, {left + size.x / 2, -_height - height / 2}, size);
    left += size.x + Gap;
  }
  _height += height + Gap;
  theme::RectOf(*this).SetSize({ShopSection::Width, _height - Gap});
}

ShopOffersViewController::ShopOffersViewController(const ShopRef& shop, std::function<Offers()> find,
                                                   std::string chainId)
    : ShopSectionViewController(ShopOffersView::Create()),
      _shop(shop),
      _find(std::move(find)),
      _chainId(std::move(chainId)) {
  // Calls _find during construction; if that finds nothing, the section starts without cells.
  UpdateCells();
}

void ShopOffersViewController::UpdateCells() {
  const Offers offers = _find();
  // Packs are compared in order, so a mere change of order also rebuilds. An empty result keeps
  // the cells that are there.
  if (offers.empty() || std::ranges::equal(offers, _offers, {}, &metagame::Offer::Pack, &Shown::Pack)) return;
  // The list is emptied before the screens are destroyed, and the new records are numbered from 0
  // again.
  for (const Shown& shown : std::exchange(_offers, {})) shown.Screen->Destroy();
  TView().Clear();
  const std::span<const std::shared_ptr<const metagame::Offer>> all(offers);
  Add(all.first(1));
  size_t next = 1;
  // Six offers give rows of 1, 2, 2 and 1; five give 1, 2 and 2, which leaves nothing for the line
  // after the loop.
  for (; next + 1 < all.size(); next += 2) Add(all.subspan(next, 2));
  if (next < all.size()) Add(all.subspan(next));
  // The new screens haven't been presented yet, so a section already on display has to do it now.
  if (_isPresented) Present();
}

void ShopOffersViewController::Add(std::span<const std::shared_ptr<const metagame::Offer>> row) {
  std::vector<ui::View*> views;
  for (const auto& offer : row) {
    // Make takes the current length of _offers as the index for clicks, so the record must go to
    // the end at once: the first gets 0, the second 1.
    _offers.push_back(Make(offer, row.size() == 1));
    views.push_back(_offers.back().Screen->View());
  }
  TView().AddRow(views, row.size() == 1 ? OfferView::Size.y : OfferView::HalfSize.y);
  TView().SetDark(_shop->Hub->Services->Configuration->RemoteConfiguration().EnableOffersRevamp &&
                  std::ranges::all_of(row, [](const auto& offer) { return offer->IsRegularSpecialOffer(); }));
}

ShopOffersViewController::Shown ShopOffersViewController::Make(std::shared_ptr<const metagame::Offer> offer,
                                                               bool isAlone) {
  const HubRef& hub = _shop->Hub;
  const auto layout = isAlone ? OfferView::Layout::Whole : OfferView::Layout::Half;
  const auto screen = core::Make<OfferViewController>(hub->Services, offer, layout, hub->Wallet);
  screen->View()->AddAsSubview(&TView(), RelativeViewPlacement::SameLevel, 0);
  AdoptChild(*screen);
  const auto purchase =
      std::make_shared<OfferPurchaseHandler>(hub->Services, offer, ShopContext::Location, kImpression);
  purchase->Requested.Add<&OfferViewController::ShowLoadingPurchase>(screen.get());
  purchase->Failed.Add<&OfferViewController::HideLoadingPurchase>(screen.get());
  // The shop finds out by itself which offers are left.
  screen->Expired.Add<&ShopViewController::RefreshSoon>(_shop->Tab.Get());
  screen->SoldOut.Add<&ShopViewController::RefreshSoon>(_shop->Tab.Get());
  return {
      .Offer = offer,
      .Pack = offer->Pack,
      .Screen = screen,
      .Details = core::Make<OfferDetails>(hub->Services, *screen, *hub->Hub),
      .Purchase = purchase,
      .Bought = purchase->Succeeded.Add([card = core::Ref<OfferViewController>(screen.get())](const auto&) {
        // The purchase may succeed after a rebuild has destroyed the screen, so the controller and
        // its view are both checked.
        if (card && card->View()) card->HideLoadingPurchase();
      }),
      .Clicked = screen->Clicked.Add([this, index = _offers.size()] { OnClicked(index); })};
}

void ShopOffersViewController::OnClicked(size_t index) {
  const HubRef& hub = _shop->Hub;
  const Shown& clicked = _offers[index];
  _shop->Impressions->SendAll();
  if (!_chainId.empty()) {
    clicked.Purchase->ReportClicked();
    // Looked up anew at each click; if the chain isn't found, the click is still reported but no
    // popup opens.
    const auto chain = hub->Services->Caches->RollingOfferCache->Find(_chainId);
    if (chain) ShowRollingOfferPopup(*hub, chain, ShopContext::Location, {});
    return;
  }
  clicked.Purchase->ReportClicked();
  // Offers that don't cost money are explained first.
  if (clicked.Offer->Pack->BuyInfo.Currency() != metagame::BuyInfo::CurrencyType::Iap)
    return hub->Hub->PresentViewController(
        CreateOfferInfoViewController(hub->Services, hub->Wallet, clicked.Purchase));
  const core::Vector3 place = clicked.Screen->TView().GetTransform().Position();
  clicked.Purchase->Bind(*hub->Hub, hub->Wallet, {place.x, place.y});
  clicked.Purchase->RequestPurchase();
}

void ShopOffersViewController::Present() {
  _isPresented = true;
  for (const Shown& shown : _offers) {
    shown.Screen->PresentImplementation();
    // Offers of a chain are told apart by kind, chain and offer id, others by kind and unique id.
    // The key depends on the offer and not on its cell, so it stays the same after a rebuild.
    const std::string key = std::string(core::Name(shown.Offer->Kind)) + "/" +
                            (_chainId.empty() ? shown.Offer->UniqueId : _chainId + "/" + shown.Offer->Id);
    // Captures the analytics and the offer but not this, so the report doesn't need the section or
    // its list of offers.
    const auto report = [analytics = _shop->Hub->Services->Analytics,
                         offer = shown.Offer](const std::string& impressionId) {
      analytics->ShownOffer(*offer, ShopContext::Location, kImpression, impressionId);
    };
    shown.Purchase->SetImpressionId(_shop->Impressions->ImpressOnce(key, report));
  }
}

void ShopOffersViewController::Dismiss() {
  _isPresented = false;
  for (const Shown& shown : _offers) shown.Screen->DismissImplementation(true);
}

void ShopOffersViewController::Destroy() {
  for (const Shown& shown : _offers) shown.Screen->Destroy();
  ViewControllerImplementation::Destroy();
}

}  // namespace ui
