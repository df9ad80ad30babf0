#include "ui/screens/shop/buy_card.h"

#include "analytics/rudara_analytics.h"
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
#include "ui/screens/shop/purchase_animations.h"
#include "ui/screens/shop/shop_context.h"

namespace ui {

ShopBuyCardViewController::ShopBuyCardViewController(const Services& services,
                                                     std::shared_ptr<IWalletViewController> wallet,
                                                     std::shared_ptr<metagame::MetagameShopClient> client,
                                                     std::string dealId)
    : PopupViewController(UpgradeCardView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _client(std::move(client)),
      _dealId(std::move(dealId)) {
  UpgradeCardView& view = TView();
  view.GetObject().name = "ShopBuyCardView";
  _note = &view.AddText("", theme::Strong(theme::GainInk, 42));
  _buyButton = &BuyButtonView::Create(view.Panel());
  _buyButton->Clicked.Add<&ShopBuyCardViewController::OnBuy>(this);
  _animation = &ShopBuyCardAnimation::Create(view.Card());
  Refresh();
}

void ShopBuyCardViewController::Present() {
  _wallet->AddOnView(TView());
  _shopChanged = _services->Caches->PlayerShopCache->AddCacheObserverCallback(
      [this](const metagame::MetagamePlayerShopCache& cache) {
        if (!cache.FindStoreItem(_dealId)) return Close();
        Refresh();
      },
      /*addOnly=*/true);
  PopupViewController::Present();
}

void ShopBuyCardViewController::Refresh() {
  const metagame::PlayerStoreDeal* deal = _services->Caches->PlayerShopCache->FindStoreItem(_dealId);
  if (!deal) return;
  const metagame::ItemConfig& item =
      _services->Configs->ItemsConfig->GetItemConfig(deal->Goods().ItemReward().Id);
  const auto& inventory = *_services->Caches->PlayerInventoryCache;
  const bool isOwned = inventory.HasItem(item.Id);
  UpgradeCardInfo info{
      .Card = PlayerCard(_services, item.Id),
      .MaxLevel = item.GetDisplayMaxLevel(),
      .Maxed = _services->ItemAttributeFactory->GetItemRelevantAttributes(item, item.GetMaxLevel())};
  info.Upgraded = info.Card.Attributes;
  info.Card.IsNew = !isOwned;
  info.Card.IsGemUpgrade = info.Card.CanUpgrade = false;
  TView().SetupCard(info, _services->Caches->PlayerCache->SlowdownFactor());
  TView().Buttons().GetObject().SetActive(false);

  const int32_t quantity = deal->Quantity(), left = deal->RemainingPurchases();
  const int32_t lacking = info.Card.CopiesForUpgrade - info.Card.CopiesOwned;
  if (quantity > 1 && lacking > 0 && quantity >= lacking)
    Localizer::ApplyLocalization(_note.Get(), "daily_packs_upgrade_description");
  else
    Localizer::ApplyLocalization(_note.Get(), "segmented_offers_purchases_left", {left});
  _note->GetObject().SetActive(left != 0);
  _buyButton->SetupBuyInfo(BuyButtonView::CurrencyType::Hard, deal->ItemCost(isOwned));
  if (quantity > 1)
    Localizer::ApplyLocalization(&theme::CaptionOf(*_buyButton), "daily_packs_quantity_price",
                                 {quantity, deal->ItemCost(isOwned)});
  _buyButton->ToggleBuyButton(deal->IsAvailable() && !_isBuying);
}

core::Task<> ShopBuyCardViewController::Buy() {
  const Services services = _services;
  const auto caches = services->Caches;
  const metagame::PlayerStoreDeal* found = caches->PlayerShopCache->FindStoreItem(_dealId);
  if (_isBuying || IsLeaving() || !found) co_return;
  const metagame::PlayerStoreDeal deal = *found;
  const std::string card = deal.Goods().ItemReward().Id;
  const int32_t quantity = deal.Quantity();
  const bool isNew = !caches->PlayerInventoryCache->HasItem(card);
  const int32_t price = deal.ItemCost(!isNew);
  const auto analytics = services->Analytics;
  const char* const location = ShopContext::Location;
  if (caches->PlayerCache->HardCurrency() < price)
    analytics->CancelBuyCard(card, price, "NotEnoughGems", location);

  // What is new is there once it has been answered: nobody buys it twice meanwhile.
  const std::function<core::Task<>()> request = [&] {
    _isBuying = isNew;
    core::Task<> buying = _client->BuyCardWithId(_dealId);
    if (isNew)
      ShowNewCard(card, quantity);
    else
      _animation->Play();
    Refresh();
    return buying;
  };
  const GemsPromotion promotion{.Location = location};
  const core::Task<bool> buying =
      BuyWithGems(core::Ref<ViewController>(this), services, price, promotion, _wallet, request);
  co_await buying.Ended();
  _isBuying = false;
  if (!co_await buying) co_return;
  analytics->BuyCard(card, price, location, isNew, quantity);
  analytics->GemsVariation(-price, "BuyCardOnShop");
  analytics->StoreContents();
  if (View()) Refresh();
}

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
