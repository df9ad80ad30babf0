#pragma once

#include "configuration/runtime_configuration.h"
#include "foundation/device/store.h"
#include "metagame/caches/inventory_cache.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/model/shop/shop_stock.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/offer_checks.h"

namespace metagame {

// The player's shop: its stock, which offers he gets to see, which he has seen, and how he pays.
class MetagamePlayerShopCache final : public MetagameCache<MetagamePlayerShopCache>, public core::Object {
 public:
  using Pack = std::shared_ptr<const PurchasePackData>;  // null: there is none
  using Packs = std::vector<Pack>;
  using ShownOffers = std::vector<std::shared_ptr<const Offer>>;

  struct Services {
    std::shared_ptr<const MetagameTourConfigs> tours;
    std::shared_ptr<const MetagameShopConfig> products;
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration;
    std::shared_ptr<MetagamePlayerCache> player;
    std::shared_ptr<const IPlayerInventoryCacheReadonly> inventory;
    std::shared_ptr<IPlayerTokensCache> tokens;
    std::shared_ptr<IMetagameLifetimeEvents> seen;
    OfferChecks checks;
  };

  explicit MetagamePlayerShopCache(Services services);

  const ShopStock& Stock() const { return _stock; }
  void UpdateCache(const json::Value& store);                  // the observers don't hear of it
  const std::string& Documents() const { return _documents; }  // by whose version all of this is sold
  void RefreshCache(const json::Value& store);

  // What is on sale for the player's highest tour.
  const ShopPacks& ShopCoins() const { return OfHighestTour(_stock.Coins); }
  const ShopPacks& ShopBags() const { return OfHighestTour(_stock.Bags); }
  std::vector<PlayerStoreDeal> UnlockedShopItems() const;

  // Deals. Without one the first two are empty.
  PlayerStoreDeal FreeGift() const;
  PlayerStoreDeal DailyAdPack() const;
  bool HasPendingGift() const;
  const PlayerStoreDeal* FindStoreItem(std::string_view packId) const;  // null: it isn't on sale any more
  const PlayerStoreDeal& GetStoreItem(std::string_view packId) const;   // an unknown one is an error
  void UpdateBoughtStoreItem(std::string_view packId);                  // so is it here

  // Packs by what they hold first, the cheapest first.
  Packs GetBagPacks(std::string_view bagType) const;
  Packs GetConsumablePacks(std::string_view itemId) const;
  Packs GetBoosterPacks(std::string_view boosterId) const;
  Packs GetTicketPacks(std::string_view ticketId) const;
  Packs GetSkinPacks(std::string_view skinId) const;
  Packs TicketsPacksByKind(std::string_view kind) const;    // as the shop lists them
  Packs SelectGemsPlusPromotionOffers(int32_t gems) const;  // the smallest that will do, in all their tiers
  Pack GetCoinsPackIdClosestTo(int32_t coins) const;
  Pack GetGemsPackIdClosestTo(int32_t gems) const;
  Pack GetPackWithId(std::string_view id) const;  // of those that the device's store sells
  std::string GetSku(std::string_view id) const;  // its product there; empty: none

  // Offers that the player can be shown now.
  ShownOffers RemoteOffers() const;  // none before his first matches
  ShownOffers SpecialOffers() const { return Displayable(_stock.SpecialOffers); }
  ShownOffers ArenaOffers() const { return Displayable(_stock.ArenaOffers); }
  ShownOffers DynamicRewardOffers() const { return Displayable(_stock.DynamicRewardOffers); }
  ShownOffers AvailableOffersWithHook(HookType hook, ShopTabType tab) const;
  std::set<std::string> UnknownRewardItems() const;  // of all offers: this client knows too few items
  // Also one that can't be shown. Null: none.
  std::shared_ptr<const Offer> FindOffer(std::string_view id) const;
  void UpdateBoughtOffer(std::string_view id);
  void UpdateBoughtPack(std::string_view packId);  // whatever is offered with it, if anything is
  std::shared_ptr<const Offer> AddRemotePack(const json::Value& data);  // null: it can't be shown
  void AddCharacterUnlockedPacks(const json::Value& answer) { _stock.AddCharacterUnlockedPacks(answer); }
  void AddArenaOffer(const match::MatchEndArenaOfferMessage& message) { _stock.AddArenaOffer(message); }

  // What was paid with money, and never reached the player: the home screen delivers it.
  core::Event<> PendingOrdersChanged;
  void AddPendingOrders(std::vector<foundation::StoreOrder> orders);
  bool HasPendingOrder() const;
  std::optional<foundation::StoreOrder> PopPendingOrder();  // that nobody claims already

  // The piggy bank, when it is to be offered.
  std::optional<metagame::PiggyBankContextualOffer> PiggyBankContextualOffer;
  bool ShouldDisplayPiggyBankContextualOffer(int32_t level) const;
  void MarkPiggyBankOfferSeen(int32_t level);

  // What the player has seen.
  void SeenShop() { _services.seen->SetLongData("LastSeenShop", _stock.ExpirationTime); }
  bool HasSeenShop() const { return _services.seen->GetLongData("LastSeenShop") >= _stock.ExpirationTime; }
  void SeenOffer(const std::string& id) { _services.seen->MarkSeen("SeenOffer" + id); }
  bool HasSeenOffer(const std::string& id) const { return _services.seen->HasSeen("SeenOffer" + id); }
  void SeenOfferPopup(const std::string& id) { _services.seen->MarkSeen("SeenOfferPopup" + id); }
  bool HasSeenOfferPopup(const std::string& id) const {
    return _services.seen->HasSeen("SeenOfferPopup" + id);
  }
  void SeenShopOffers(ShopTabType tab);
  bool HasSeenAllShopOffers(ShopTabType tab) const;
  void SeenAllAutomaticOfferPopups() { SeenAllPopups(HookType::Automatic); }
  bool HasSeenAllAutomaticOfferPopups() const { return HasSeenAllPopups(HookType::Automatic); }
  void SeenAllIntrusiveOfferPopups() { SeenAllPopups(HookType::Intrusive); }
  bool HasSeenAllIntrusiveOfferPopups() const {
    return !PiggyBankContextualOffer && HasSeenAllPopups(HookType::Intrusive);
  }

  // The stock changes with the day. Until it has been refreshed, the old one is on sale.
  int64_t TimeLeft() const;  // seconds, not below 0
  bool Expired() const;
  bool GemUpsellExpired() const;

  int32_t GetSoftCurrencyCost(int32_t coins) const;  // in gems

  // Whoever buys sees to it first that there is enough.
  Payment Pay(const BuyInfo& price, bool useGems);

 private:
  template <class Matches>
  std::shared_ptr<Offer> FindOfferThat(Matches matches) const;
  const ShopPacks& OfHighestTour(const core::OrderedMap<std::string, ShopPacks>& packs) const;
  ShownOffers Displayable(const Offers& offers) const;
  void SeenAllPopups(HookType hook);
  bool HasSeenAllPopups(HookType hook) const;
  void UpdateOfferSkins(const IPlayerInventoryCacheReadonly& inventory);

  const Services _services;
  ShopStock _stock;
  std::string _documents;
  std::deque<foundation::StoreOrder> _pendingOrders;
};

}  // namespace metagame
