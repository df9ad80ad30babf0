#include "ui/screens/consumables/consumable_packs.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_shop_client.h"
#include "ui/cards/card_widgets.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/shop/purchase_animations.h"

namespace ui {

static bool IsBooster(const Services& services, const std::string& itemId) {
  return services->Configs->BoostersConfig->IsValidBooster(itemId);
}

std::vector<ShopConsumableInfo> GetConsumablesInfo(const Services& services, const std::string& itemId) {
  const metagame::MetagamePlayerShopCache& shop = *services->Caches->PlayerShopCache;
  const auto& discounts = services->Configuration->RemoteConfiguration().StringProgressiveDiscount;
  const bool isBooster = IsBooster(services, itemId);
  const auto image = isBooster ? services->ItemAssets->GetBoosterSprite(itemId, false)
                               : services->ItemAssets->GetStringIconSpritePromise(itemId);
  std::vector<ShopConsumableInfo> infos;
  for (const auto& pack : isBooster ? shop.GetBoosterPacks(itemId) : shop.GetConsumablePacks(itemId)) {
    const bool isDiscounted = !isBooster && discounts.Enabled;
    if (isDiscounted && !discounts.HardCurrencyByPack.contains(pack->Id))  // the back end doesn't sell it
      throw core::OutOfRange("Consumable pack id is not present in the StringProgressDiscount config");
    const auto& goods = isBooster ? pack->Reward.Boosters : pack->Reward.Items;
    ShopConsumableInfo info{
        .PackId = pack->Id,
        .Quantity = goods.at(itemId),
        .Price = pack->BuyInfo.HardCurrency,  // already discounted, as the back end charges it
        .Image = image};
    if (const size_t place = infos.size(); isDiscounted && place < discounts.DiscountValues.size()) {
      info.DiscountValue = discounts.DiscountValues[place];
      info.IsBestValue = place + 1 == discounts.DiscountValues.size();
      info.DiscountGroup = int32_t(configuration::ParseDiscountColorGroup(discounts.DiscountGroup));
    }
    infos.push_back(std::move(info));
  }
  return infos;
}

core::Task<> BuyPack(Services services, std::string itemId, ShopConsumableInfo pack, std::string location,
                     std::string gemsKind) {
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  const auto analytics = services->Analytics;
  const bool isBooster = IsBooster(services, itemId);
  const metagame::BoosterInfo booster = (*caches.PlayerBoosterInventoryCache)[itemId];
  const metagame::PlayerInventoryCache& cards = *caches.PlayerInventoryCache;
  // A string that has run out counts as new, except in the shop.
  const bool isNewCard = location == "EquipConsumable" || location == "PlayerProfile"
                             ? cards.GetCopiesOwned(itemId) < 1
                             : !cards.HasItem(itemId);

  const auto client = CreateShopClient(services);
  const core::Task<> buying =
      isBooster ? client->BuyBoosterWithId(pack.PackId) : client->BuyConsumableWithId(pack.PackId);
  co_await buying;
  if (isBooster)
    analytics->PowerUpVar(booster, location, "", pack.Quantity);
  else
    analytics->BuyConsumable(itemId, pack.Quantity, pack.Price, location, isNewCard);
  analytics->GemsVariation(-pack.Price, gemsKind);
}

core::Task<> BuyConsumable(core::Ref<ViewController> over, Services services,
                           std::shared_ptr<IWalletViewController> wallet, std::string itemId,
                           ShopConsumableInfo pack, std::string location, std::function<void()> bought) {
  const bool isBooster = IsBooster(services, itemId);
  if (services->Caches->PlayerCache->HardCurrency() < pack.Price)
    isBooster ? services->Analytics->CancelBuyBooster(itemId, pack.Price, "NotEnoughGems", location)
              : services->Analytics->CancelBuyConsumable(itemId, pack.Price, "NotEnoughGems", location);
  const std::function<core::Task<>()> request = [&] {
    core::Task<> buying = BuyPack(services, itemId, pack, location,
                                  (isBooster ? "BoosterPackOn" : "ConsumablePackOn") + location);
    bought();
    return buying;
  };
  const bool isFromEquipment = isBooster && location == "EquipConsumable";
  const GemsPromotion promotion{.Location = isFromEquipment ? "EquipBooster" : std::string_view(location)};
  const core::Task<bool> buying = BuyWithGems(over, services, pack.Price, promotion, wallet, request);
  co_await buying;
}

ShopConsumableInnerViewCell& ShopConsumableInnerViewCell::Create(theme::Parent parent) {
  auto& cell =
      CreateCell<ShopConsumableInnerViewCell>(parent, "ShopConsumableInnerViewCell", theme::Tone::Common);
  theme::RectOf(cell).SetSize(Size);
  return cell;
}

void ShopConsumableInnerViewCell::Build(const theme::GoodsFrame& goods) {
  ShopCardsGridViewCell::Build(goods);
  const size_t place = Picture().GetTransform().SiblingIndex();
  for (float side = -1; core::Ref<Image> & layer : _layers) {  // behind the picture
    layer = &theme::Pin(theme::CreateIcon(*this, ""), {0.5f, 0.67f}, {side * 46, 14}, {130, 130});
    layer->GetTransform().SetLocalRotation(core::Quaternion::Euler(0, 0, side * -14));
    layer->GetTransform().SetSiblingIndex(place);
    side = 1;
  }
  theme::Pin(Picture(), {0.5f, 0.65f}, {}, {160, 160});
  _discount = &CardDiscountView::Create(*this);
}

void ShopConsumableInnerViewCell::SetupCell(ShopConsumableInfo pack, int index) {
  for (int shown = 1; const core::Ref<Image>& layer : _layers) layer->GetObject().SetActive(index >= shown++);
  if (pack.Image)
    Own(pack.Image->ApplyToCallback([this](const std::shared_ptr<Sprite>& sprite) {
      Picture().sprite = sprite;
      for (const core::Ref<Image>& layer : _layers) layer->sprite = sprite;
    }));
  Name().SetText("x" + core::FormatNumber(pack.Quantity, "N0"));
  _discount->SetupDiscount(pack.DiscountValue, pack.IsBestValue, pack.DiscountGroup);
  ShopCardsGridViewCell::SetupCell(std::move(pack), false);
  ShowPrice();
}

void ShopConsumableInnerViewCell::ShowPrice() {
  const ShopConsumableInfo& pack = CellInfo();
  metagame::BuyInfo price;
  if (pack.PackId.empty())
    price.TokenCurrency = {"wildcard", pack.Price};
  else
    price.HardCurrency = pack.Price;
  Price().SetupBuyInfo(price, {}, pack.PackId.empty() ? Sprites::Find("wildcard") : nullptr);
}

void ShopConsumableInnerViewCell::Clicked() {
  if (!_taps.Count()) return;
  _confirmState = !_confirmState;
  GetObject().Get<AnimatedButton>()->SoundType = Price().SoundType =
      _confirmState ? ButtonSoundType::ShopSelect : ButtonSoundType::ShopConfirm;
  if (!_confirmState) {
    ShowPrice();
    return ShopCardsGridViewCell::Clicked();
  }
  theme::Dress(Price(), theme::ButtonStyle::Orange);
  Localizer::ApplyLocalization(&theme::CaptionOf(Price()), "consumable_matchmaking_confirm");
}

ConsumablePacksView& ConsumablePacksView::Create(theme::Parent parent, Text& counter) {
  RectTransform& rect = RectTransform::Create("Packs", &parent.transform);
  rect.GetObject().Add<Column>(StackStyle{.spacing = 20, .stretch = true});
  auto& view = rect.GetObject().Add<ConsumablePacksView>();
  CreateLocalizedText(rect, "consumable_buy_more", theme::Strong(theme::Ink, 46));
  view._row = &RectTransform::Create("Row", &rect);
  view._row->GetObject().Add<Row>(StackStyle{.spacing = 28});
  view._animation = &ShopBuyConsumableAnimationManager::Create(counter);
  return view;
}

void ConsumablePacksView::Setup(std::vector<ShopConsumableInfo> packs, int32_t ownedCopies) {
  _animation->Setup(ownedCopies);
  GetObject().SetActive(!packs.empty());
  std::ranges::stable_sort(packs, {}, &ShopConsumableInfo::Quantity);
  for (ShopConsumableInfo& pack : packs) {
    auto& cell = ShopConsumableInnerViewCell::Create(*_row);
    cell.SetupCell(std::move(pack), int(_cells.size()));
    cell.SetupCallback([this](const ShopConsumableInfo& clicked, core::Vector2) { this->Clicked(clicked); });
    _cells.emplace_back(&cell);
  }
}

void ConsumablePacksView::PlayBought(const ShopConsumableInfo& pack, int32_t ownedCopies,
                                     std::function<void(int32_t)> onQuantityUpdated) {
  // Larger packs let more cards fly.
  float multiplier = 1;
  core::Vector3 from = GetTransform().Position();
  for (const core::Ref<ShopConsumableInnerViewCell>& cell : _cells) {
    from = cell->GetTransform().Position();
    if (cell->CardQuantity() == pack.Quantity) break;
    multiplier += 0.5f;
  }
  _animation->CardsBuyStart(ownedCopies, multiplier, {.Quantity = pack.Quantity, .CardIcon = pack.Image},
                            {from.x, from.y}, std::move(onQuantityUpdated));
}

}  // namespace ui
