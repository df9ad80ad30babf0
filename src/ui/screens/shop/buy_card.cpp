/*
 * Runs the popup that sells one card of the shop for gems. Refresh redraws everything from the
 * caches; the constructor, changes to the shop and the steps of a purchase all lead to it. Buy
 * notes the terms of the deal, lets BuyWithGems carry out the request, and sends the purchase
 * analytics only after success. FindDeal is asked anew each time, because the shop can change
 * while the popup is open.
 */
#include "ui/screens/shop/buy_card.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/metagame_shop_client.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/rewards/unlock_ceremony.h"
#include "ui/screens/shop/buy_button.h"
#include "ui/screens/shop/deals_cell.h"
#include "ui/screens/shop/purchase_animations.h"
#include "ui/screens/shop/shop_context.h"

namespace ui {

// The deal must be in the shop at this point. The card id is looked up through _services and
// _dealId, so both must stay declared before _cardId.
ShopBuyCardViewController::ShopBuyCardViewController(const Services& services,
                                                     std::shared_ptr<IWalletViewController> wallet,
                                                     std::shared_ptr<metagame::MetagameShopClient> client,
                                                     std::string dealId)
    : PopupViewController(UpgradeCardView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _client(std::move(client)),
      _dealId(std::move(dealId)),
      _cardId(_services->Caches->PlayerShopCache->GetStoreItem(_dealId).Goods().ItemReward().Id) {
  UpgradeCardView& view = TView();
  view.GetObject().name = "ShopBuyCardView";
  _note = &view.AddText("", theme::Strong(theme::GainInk, 42));
  _buyButton = &BuyButtonView::Create(view.Panel());
  _buyButton->Clicked.Add<&ShopBuyCardViewController::OnBuy>(this);
  _animation = &ShopBuyCardAnimation::Create(view.Card());
  // Has to follow the creation of the note, the button and the animation, all of which it fills.
  Refresh();
}

void ShopBuyCardViewController::Present() {
  _wallet->AddOnView(TView());
  _shopChanged = _services->Caches->PlayerShopCache->AddCacheObserverCallback(
      [this](const metagame::MetagamePlayerShopCache&) { FindDeal() ? Refresh() : Close(); },
      /*addOnly=*/true);
  PopupViewController::Present();
}

// Finding the deal's id isn't enough. If it sold card A when the popup opened and now sells B, the
// result is null, so B can't be bought from a popup that shows A.
const metagame::PlayerStoreDeal* ShopBuyCardViewController::FindDeal() const {
  const metagame::PlayerStoreDeal* deal = _services->Caches->PlayerShopCache->FindStoreItem(_dealId);
  return deal && deal->Goods().ItemReward().Id == _cardId ? deal : nullptr;
}

void ShopBuyCardViewController::Refresh() {
  const metagame::PlayerStoreDeal* deal = FindDeal();
  if (!deal) return;
  const metagame::ItemConfig& item = _services->Configs->ItemsConfig->GetItemConfig(_cardId);
  const auto& inventory = *_services->Caches->PlayerInventoryCache;
  const bool isOwned = inventory.HasItem(item.Id);
  UpgradeCardInfo info{
      .Card = PlayerCard(_services, item.Id),
      .MaxLevel = item.GetDisplayMaxLevel(),
      .Maxed = _services->ItemAttributeFactory->GetItemRelevantAttributes(item, item.GetMaxLevel())};
  // Same values as the card has now, so there is no gain from an upgrade to show.
  info.Upgraded = info.Card.Attributes;
  info.Card.IsNew = !isOwned;
  info.Card.IsGemUpgrade = info.Card.CanUpgrade = false;
  TView().SetupCard(info, _services->Caches->PlayerCache->SlowdownFactor());
  // The view's own buttons are for upgrading; here the buy button takes their place.
  TView().Buttons().GetObject().SetActive(false);
  _animation->Setup({.Quantity = deal->Quantity(),
                     .CardIcon = info.Card.Sprite,
                     .CardBackground = RarityTone(info.Card.Rarity).Fill()});

  const int32_t left = deal->RemainingPurchases();
  const bool isForUpgrade = IsPackForUpgrade(_services, *deal, info.Card);
  if (isForUpgrade)
    Localizer::ApplyLocalization(_note.Get(), "daily_packs_upgrade_description");
  else
    Localizer::ApplyLocalization(_note.Get(), "segmented_offers_purchases_left", {left});
  // The upgrade hint is shown whatever the stock. The number of purchases left is shown only above
  // 0.
  _note->GetObject().SetActive(isForUpgrade || left > 0);
  const bool showsQuantity =
      _services->Configuration->RemoteConfiguration().DailyDealsConfiguration.NewDailyDealsEnabled;
  // The price depends on whether the card is owned. A quantity of 0 makes SetupDeal show the bare
  // price.
  _buyButton->SetupDeal(deal->ItemCost(isOwned), showsQuantity ? deal->Quantity() : 0);
  const bool isOver = _services->Caches->PlayerShopCache->Expired();  // the next deals haven't arrived yet
  _buyButton->ToggleBuyButton(deal->IsAvailable() && !_isBuying && !isOver);
}

core::Task<> ShopBuyCardViewController::Buy() {
  const Services services = _services;
  const auto caches = services->Caches;
  const metagame::PlayerStoreDeal* found = FindDeal();
  if (_isBuying || IsLeaving() || !found) co_return;
  if (caches->PlayerShopCache->Expired()) co_return Refresh();
  // Copied, because the purchase can change the cache that `found` points into. The price and
  // isNew are also fixed beforehand: afterwards the card would count as owned, and the analytics
  // would get the wrong values.
  const metagame::PlayerStoreDeal deal = *found;
  const std::string card = _cardId;
  const int32_t quantity = deal.Quantity();
  const bool isNew = !caches->PlayerInventoryCache->HasItem(card);
  const int32_t price = deal.ItemCost(!isNew);
  const auto analytics = services->Analytics;
  const char* const location = ShopContext::Location;
  // Only reports the lack of gems. The flow goes on to BuyWithGems, which gets the price and the
  // promotion.
  if (caches->PlayerCache->HardCurrency() < price)
    analytics->CancelBuyCard(card, price, "NotEnoughGems", location);

  // A new card is only owned once the back end has answered. Until then it can't be bought again.
  const std::function<core::Task<>()> request = [&] {
    // Stays false for an owned card, so its button remains usable for quick repeated purchases.
    _isBuying = isNew;
    if (!isNew) _animation->Play();  // before the purchase, which may lower the deal's quantity
    core::Task<> buying = _client->BuyCardWithId(_dealId);
    if (isNew) {
      // The ceremony for a new card starts without waiting for the answer, so the popup is tied to
      // the running purchase first.
      HoldOpen(buying);
      ShowNewCard(card, quantity);
    }
    // Greys out the button for a new card, now that _isBuying is set.
    Refresh();
    return buying;
  };
  const GemsPromotion promotion{.Location = location};
  const core::Task<bool> buying =
      BuyWithGems(core::Ref<ViewController>(this), services, price, promotion, _wallet, request);
  // Waits for the end without taking the result, so that the flag is reset after a failure too.
  // The result is read further down, and anything but true skips the analytics.
  co_await buying.Ended();
  _isBuying = false;
  // The popup may have been closed during the wait.
  if (View()) Refresh();
  if (!co_await buying) co_return;
  analytics->BuyCard(card, price, location, isNew, quantity);
  // Spending counts as negative: a price of 50 is reported as -50.
  analytics->GemsVariation(-price, "BuyCardOnShop");
  analytics->StoreContents();
}

// Items for which IsString() is true get no ceremony, and characters have one of their own that
// takes no quantity. For other cards, `updatedCache` is false because this runs before the
// purchase has been answered.
void ShopBuyCardViewController::ShowNewCard(const std::string& itemId, int32_t quantity) {
  const metagame::ItemConfig& item = _services->Configs->ItemsConfig->GetItemConfig(itemId);
  if (item.IsString()) return;
  if (item.IsCharacter())
    PresentViewController(CreateNewCharacterViewController(_services, itemId));
  else
    PresentViewController(CreateNewCardViewController(
        _services,
        PrizeDataFactory(_services).CreateItemPrizeData(itemId, quantity, /*updatedCache=*/false)));
}

}  // namespace ui
