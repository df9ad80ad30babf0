#pragma once

#include "metagame/model/shop/offer.h"
#include "metagame/model/shop/player_store_deal.h"
#include "metagame/model/shop/shop_prices.h"

namespace metagame {

class MetagameShopConfig;

// Packs by id. They are shared, as a screen may go on showing a pack after a refresh.
using ShopPacks = core::OrderedMap<std::string, std::shared_ptr<const PurchasePackData>>;
using Offers = std::vector<std::shared_ptr<Offer>>;

// What is on sale, according to the back end.
class ShopStock {
 public:
  struct Sources {
    std::shared_ptr<const MetagameTourConfigs> tours;
    std::shared_ptr<const MetagameShopConfig> products;
    std::shared_ptr<const foundation::IClock> clock;
    std::function<bool(const std::string& skinId)> isOwnedSkin;
  };

  explicit ShopStock(Sources sources) : _sources(std::move(sources)) {}

  static bool HasSection(std::string_view key);
  // Entries that can't be read are logged and left out. Sections that can't be read stay as they were.
  void Update(const json::Value& store);
  // The offer for a character that the player has just got, if there is one.
  void AddCharacterUnlockedPacks(const json::Value& answer);
  bool AddRemoteOffer(std::shared_ptr<Offer> offer);                      // false if already known
  void AddArenaOffer(const match::MatchEndArenaOfferMessage& message);    // replaces the former one
  std::shared_ptr<Offer> ReadRemoteOffer(const json::Value& data) const;  // null if unreadable, and logged
  bool StripPlayerSkins();  // removes skins that the player owns from offers; false if there were none

  std::vector<PlayerStoreDeal> Items;                    // the day's deals
  core::OrderedMap<std::string, ShopPacks> Coins, Bags;  // by tour
  ShopPacks Gems, GemsPromotions, GemsPlusPromotions, BullseyeTickets, Subscriptions, PiggyBanks,
      ChampionBadges, CoinsPiggyBanks, Skins, SelectedSkins, Consumables, Boosters, Tickets;
  // Offers stay as they were first received until the game restarts. There is at most one arena offer.
  Offers RemoteOffers, DynamicRewardOffers, SpecialOffers, ArenaOffers;
  std::shared_ptr<const GemUpsellData> GemUpsell;
  int64_t ExpirationTime = 0;  // Unix seconds
  double CoinsPerGem = 0;
  float GemsPerPrice = 0;  // what a unit of money buys in the cheapest pack
  MissingCardPrices MissingCards;

  // The price in gems for an amount of coins, at the rate of the tour's cheapest pack with at least that
  // many.
  int32_t GetSoftCurrencyCost(std::string_view tourId, int32_t coins) const;
  int32_t GetCoinsDiscountPercent(int32_t coins, int32_t gemsPrice) const;
  int32_t GetGemsDiscountPercent(int32_t gems, std::string_view sku) const;  // throws if unknown
  int32_t GetGemsDiscountPercent(int32_t gems, float price) const;
  int32_t GetGemsFreeDiscountPercent(int32_t gems, std::string_view sku) const;

 private:
  struct Section;
  static const Section kSections[];

  void MergeRemoteOffers(Offers& offers, const json::Value& entries) const;
  void Sort(Offers& offers) const;
  bool StripPlayerSkins(Offer& offer) const;
  void UpdateGemsConversion(const json::Value& store);
  void UpdateGemsPrice();
  void UpdateSelectedSkins(const json::Value& ids);

  const Sources _sources;
};

}  // namespace metagame
