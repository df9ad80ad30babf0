/*
 * Plans the shop's section of daily deals, which mixes cards for sale with a free gift or a pack
 * for watching an ad. CardsForSale turns the stock into cell infos, by DescribeGift or
 * DescribeCard, then adds what both kinds share and sorts them. A tap goes to Open, which picks
 * the action by the tour lock first and the kind of deal second. The infos carry the pack's id,
 * and that id is what the later steps receive.
 */
#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/feature_assets.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/tour_lock.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/shop/buy_card.h"
#include "ui/screens/shop/cards_grid.h"
#include "ui/screens/shop/deals_cell.h"
#include "ui/screens/shop/sections/sections.h"
#include "ui/screens/shop/shop_rewards.h"

namespace ui {

namespace {

using metagame::PlayerStoreDeal;
using DealKind = ShopCardsInfo::DealKind;

// Wraps a sprite that is already at hand in a promise, so that it fits the same field as sprites
// that ItemAssets and BagAssets deliver as promises.
assets::SpritePromise Ready(std::shared_ptr<Sprite> sprite) {
  return core::Make<assets::AssetPromise<Sprite>>(std::move(sprite));
}

ShopCardsInfo DescribeCard(const Services& services, const PlayerStoreDeal& deal) {
  const std::string id = deal.Goods().ItemReward().Id;
  const ItemCardInfo card = PlayerCard(services, id);
  // Ownership is looked up once and used twice: it affects the price, and a card the player
  // doesn't own is marked as new.
  const bool isOwned = services->Caches->PlayerInventoryCache->HasItem(id);
  // A level of 0 is set for strings, and 0 copies for an upgrade at the highest level, where no
  // further upgrade exists.
  return {.ItemId = id,
          .Title = card.Name,
          .Sprite = card.Sprite,
          .Price = deal.ItemCost(isOwned),
          .Quantity = deal.Quantity(),
          .Rarity = card.Rarity,
          .Forms = card.Forms,
          .Level = card.IsString ? 0 : card.Level,
          // The attributes of champions are shown in their lineup.
          .Attributes = card.ChampionLevel ? ItemAttributes() : card.Attributes,
          .CopiesOwned = card.CopiesOwned,
          .CopiesForUpgrade = card.IsMaxLevel ? 0 : card.CopiesForUpgrade,
          .IsNew = !isOwned,
          .IsPackForUpgrade = IsPackForUpgrade(services, deal, card),
          .ShowsQuantity =
              services->Configuration->RemoteConfiguration().DailyDealsConfiguration.NewDailyDealsEnabled};
}

// For cards in a gift, shows only their rarity. For strings, shows which ones they are.
void DescribeCards(const Services& services, const std::string& id, ShopCardsInfo& info) {
  // The quantity in info must be set before this call, because the rarity asset is chosen by
  // rarity and quantity together. For strings the rarity stays null, and both title and picture
  // then come from the item itself.
  const metagame::ItemConfig& item = services->Configs->ItemsConfig->GetItemConfig(id);
  const assets::CardRarityAsset* rarity =
      item.IsString() ? nullptr
                      : services->FeatureAssets->GetCardRarityAsset(item.MetagameInfo.Rarity, info.Quantity);
  info.Title = rarity ? Localizer::Localize(rarity->NameKey) : services->ItemAssets->GetItemName(id);
  info.Sprite =
      rarity ? Ready(Sprites::Find(rarity->SpriteAddress)) : services->ItemAssets->GetItemSprite(id);
}

// If a gift has several parts, only the first of these is shown: coins, gems, cards, a bag.
ShopCardsInfo DescribeGift(const Services& services, const PlayerStoreDeal& deal) {
  const metagame::PackReward gift = deal.Goods();
  ShopCardsInfo info{.Kind = deal.IsAdPack ? DealKind::AdPack : DealKind::Gift,
                     .Title = Localizer::Localize(deal.IsAdPack ? "shop_ad_pack_title" : "shop_gift_title"),
                     .IsCurrency = gift.HasSoftCurrency() || gift.HasHardCurrency()};
  // The order of these branches decides what a mixed gift shows: one with 100 coins and 5 gems
  // shows the 100 coins. Items and bags count as present only if their quantity is above 0. A gift
  // with none of the four keeps just the general title.
  if (gift.HasSoftCurrency()) {
    info.Quantity = gift.SoftCurrency;
    info.Sprite = Ready(assets::FeatureAssets::GetCoinsSprite(gift.SoftCurrency));
  } else if (gift.HasHardCurrency()) {
    info.Quantity = gift.HardCurrency;
    info.Sprite = Ready(assets::FeatureAssets::GetGemsSprite(gift.HardCurrency));
  } else if (const auto item = gift.ItemReward(); item.Quantity > 0) {
    // The quantity is stored before DescribeCards runs, since that method reads it.
    info.ItemId = item.Id;
    info.Quantity = item.Quantity;
    DescribeCards(services, item.Id, info);
  } else if (const auto bag = gift.ChestReward(); bag.Quantity > 0) {
    info.Quantity = bag.Quantity;
    info.Sprite = services->BagAssets->GetBagSpritePromise(services->BagAssets->GetBagAssetsByType(bag.Id));
    const assets::OfferTexts texts = OfferTextsOf(services);
    // A bag replaces the general gift title with its own description and is the one case that sets
    // a subtitle, which names the tour.
    info.Title = texts.FormatBagPrizeDescription(bag.Id);
    info.Subtitle = texts.FormatBagsTourDescription(gift.ChestsTourId());
  }
  return info;
}

// The pack for watching an ad is offered once the gift is gone, but not shortly before the next deals.
bool OffersAdPack(const Services& services) {
  // The time left must exceed the minimum: with a minimum of 3600, the pack is offered at 3601 but
  // no longer at 3600.
  const metagame::MetagamePlayerShopCache& shop = *services->Caches->PlayerShopCache;
  const auto& pack = services->Configuration->RemoteConfiguration().AdsPackConfiguration;
  return services->Ads->CanClaimDailyAdPack() && !shop.FreeGift().IsAvailable() &&
         shop.TimeLeft() > pack.MinTimeBeforeDailyDealsExpireInSeconds;
}

std::vector<ShopCardsInfo> CardsForSale(const ShopContext& shop) {
  const Services& services = shop.Hub->Services;
  const metagame::MetagameConfigCollection& configs = *services->Configs;
  const bool offersAdPack = OffersAdPack(services);
  std::vector<ShopCardsInfo> infos;
  for (const PlayerStoreDeal& deal : services->Caches->PlayerShopCache->Stock().Items) {
    // Ad packs count as gifts too, so this lets through just one of the two sorts. While the ad
    // pack isn't offered, the ordinary gift stays in the list, even when it has been claimed, and
    // then shows as sold out.
    if (deal.IsGift() && deal.IsAdPack != offersAdPack) continue;
    // An id that the configuration doesn't know is logged and skipped before DescribeCard would
    // look it up. The other deals are still shown.
    if (!deal.IsGift() && !configs.ItemsConfig->HasItem(deal.Goods().ItemReward().Id)) {
      logging::Error("Item id not found: {item}", {deal.Goods().ItemReward().Id});
      continue;
    }
    ShopCardsInfo info = deal.IsGift() ? DescribeGift(services, deal) : DescribeCard(services, deal);
    info.PackId = deal.PackId;
    info.IsSoldOut = !deal.IsAvailable();
    // Deals that are still locked stay in the list. They carry the tour that unlocks them, which
    // sorts them to the end and changes what a tap does.
    info.UnlockTour = TourToUnlock(services, deal.MinTour);
    infos.push_back(std::move(info));
  }
  // Tuples compare from left to right, and false comes before true. An open free deal (0, false)
  // thus precedes an open paid one (0, true), and both precede a deal that waits for tour 3.
  // Rarity and then the item id settle ties, which keeps the order steady when the list is built
  // again.
  std::ranges::stable_sort(infos, {}, [](const ShopCardsInfo& info) {
    return std::tuple(info.UnlockTour ? info.UnlockTour->TourNumber : 0, info.Price > 0, info.Rarity,
                      info.ItemId);
  });
  return infos;
}

void Open(const ShopRef& shop, const ShopCardsInfo& deal, core::Vector2 position) {
  const HubRef& hub = shop->Hub;
  // The lock is checked before the kind, so a tap on a locked gift shows the tour and claims
  // nothing.
  if (deal.UnlockTour) return ShowTourToUnlock(hub->Services, *deal.UnlockTour);
  switch (deal.Kind) {
    case DealKind::Gift: return shop->Rewards->ClaimGift(deal.PackId, position);
    case DealKind::AdPack: return shop->Rewards->ClaimAdPack(deal.PackId, position);
    case DealKind::Card:
      // Cards aren't bought by this tap. It presents a view controller that gets the pack's id and
      // the wallet.
      return hub->Hub->PresentViewController(
          core::Make<ShopBuyCardViewController>(hub->Services, hub->Wallet, shop->Client, deal.PackId));
  }
}

}  // namespace

ShopSectionPlans PlanDeals(const ShopRef& shop) {
  // The heading's function keeps this handle and asks the cache on each call, so the countdown
  // follows the current stock.
  const auto cache = shop->Hub->Services->Caches->PlayerShopCache;
  // Expired stock disables the cells through IsDisabled. CardsForSale doesn't leave out cards for
  // that reason.
  return {PlanGrid<ShopDealCardsViewCell>(
      shop,
      {.Title = Localizer::Localize("shop_section_cards_title"),
       .Subtitle = Localizer::Localize("shop_section_deals_description"),
       .TimeLeft = [cache] { return cache->TimeLeft(); }},
      {.Name = "ShopCardsView",
       .GetCellsInfo = CardsForSale,
       .Clicked = [shop](const ShopCardsInfo& deal, ShopDealCardsViewCell&,
                         core::Vector2 position) { Open(shop, deal, position); },
       .IsDisabled = [](const ShopContext& shop) { return shop.IsStockExpired(); },
       .Shown =
           [](const ShopContext& shop) {
             shop.Hub->Services->Ads->ReportRewardedButtonAnalytics("dailyPackVideoAds");
           }})};
}

}  // namespace ui
