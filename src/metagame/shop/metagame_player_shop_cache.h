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

// The player's shop: its stock, which offers the player can see and has seen, and payments.
class MetagamePlayerShopCache final : public MetagameCache<MetagamePlayerShopCache>, public core::Object {
 public:
  using Pack = std::shared_ptr<const PurchasePackData>;  // null if there is none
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
  void UpdateCache(const json::Value& store);                  // doesn't notify observers; RefreshCache does
  const std::string& Documents() const { return _documents; }  // version of the documents behind the stock
  void RefreshCache(const json::Value& store);

  // What is on sale for the player's highest tour.
  const ShopPacks& ShopCoins() const { return OfHighestTour(_stock.Coins); }
  const ShopPacks& ShopBags() const { return OfHighestTour(_stock.Bags); }
  std::vector<PlayerStoreDeal> UnlockedShopItems() const;

  // Deals. The first two functions return an empty one if there is none.
  PlayerStoreDeal FreeGift() const;
  PlayerStoreDeal DailyAdPack() const;
  bool HasPendingGift() const;
  const PlayerStoreDeal* FindStoreItem(std::string_view packId) const;  // null if it is no longer on sale
  const PlayerStoreDeal& GetStoreItem(std::string_view packId) const;   // throws if unknown
  void UpdateBoughtStoreItem(std::string_view packId);                  // throws if unknown

  // Packs by the first reward that they contain, the cheapest first.
  Packs GetBagPacks(std::string_view bagType) const;
  Packs GetConsumablePacks(std::string_view itemId) const;
  Packs GetBoosterPacks(std::string_view boosterId) const;
  Packs GetTicketPacks(std::string_view ticketId) const;
  Packs GetSkinPacks(std::string_view skinId) const;
  Packs TicketsPacksByKind(std::string_view kind) const;  // in the order of the shop
  // Returns all tiers of the smallest promotion with enough gems, or else of the largest one.
  Packs SelectGemsPlusPromotionOffers(int32_t gems) const;
  Pack GetCoinsPackIdClosestTo(int32_t coins) const;
  Pack GetGemsPackIdClosestTo(int32_t gems) const;
  Pack GetPackWithId(std::string_view id) const;  // only packs that the device's store sells
  std::string GetSku(std::string_view id) const;  // the pack's product in the store; empty if there is none

  // Offers that the player can be shown now.
  ShownOffers RemoteOffers() const;  // none before the player's first matches
  ShownOffers SpecialOffers() const { return Displayable(_stock.SpecialOffers); }
  ShownOffers ArenaOffers() const { return Displayable(_stock.ArenaOffers); }
  ShownOffers DynamicRewardOffers() const { return Displayable(_stock.DynamicRewardOffers); }
  ShownOffers AvailableOffersWithHook(HookType hook, ShopTabType tab) const;
  std::set<std::string> UnknownRewardItems() const;  // cards in offers that this client doesn't know yet
  // Finds offers that can't be shown, too. Null if unknown.
  std::shared_ptr<const Offer> FindOffer(std::string_view id) const;
  void UpdateBoughtOffer(std::string_view id);
  void UpdateBoughtPack(std::string_view packId);  // updates the offer with this pack, if there is one
  std::shared_ptr<const Offer> AddRemotePack(const json::Value& data);  // null if it can't be shown
  void AddCharacterUnlockedPacks(const json::Value& answer) { _stock.AddCharacterUnlockedPacks(answer); }
  void AddArenaOffer(const match::MatchEndArenaOfferMessage& message) { _stock.AddArenaOffer(message); }

  // Orders that were paid with money, but never delivered. The home screen delivers them.
  core::Event<> PendingOrdersChanged;
  void AddPendingOrders(std::vector<foundation::StoreOrder> orders);
  bool HasPendingOrder() const;
  std::optional<foundation::StoreOrder> PopPendingOrder();  // skips those that are already being claimed

  // Set when the piggy bank is to be offered.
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
  void SeenAllAutomaticOfferPopups() { MarkAllPopupsSeen(HookType::Automatic); }
  bool HasSeenAllAutomaticOfferPopups() const { return HasSeenAllPopups(HookType::Automatic); }
  void SeenAllIntrusiveOfferPopups() { MarkAllPopupsSeen(HookType::Intrusive); }
  bool HasSeenAllIntrusiveOfferPopups() const {
    return !PiggyBankContextualOffer && HasSeenAllPopups(HookType::Intrusive);
  }

  // The stock changes each day. The old one stays on sale until the shop has been refreshed.
  int64_t TimeLeft() const;  // seconds, not below 0
  bool Expired() const;
  bool GemUpsellExpired() const;

  int32_t GetSoftCurrencyCost(int32_t coins) const;  // in gems

  // Callers must make sure first that the player has enough.
  Payment Pay(const BuyInfo& price, bool useGems);

 private:
  template <class Matches>
  std::shared_ptr<Offer> FindOfferThat(Matches matches) const;
  const ShopPacks& OfHighestTour(const core::OrderedMap<std::string, ShopPacks>& packs) const;
  ShownOffers Displayable(const Offers& offers) const;
  void MarkAllPopupsSeen(HookType hook);
  bool HasSeenAllPopups(HookType hook) const;
  void UpdateOfferSkins(const IPlayerInventoryCacheReadonly& inventory);

  const Services _services;
  ShopStock _stock;
  std::string _documents;
  std::deque<foundation::StoreOrder> _pendingOrders;
};

}  // namespace metagame
