#include "session/player_collection.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/piggy_bank.h"

namespace session {

using analytics::PlayerCollection;
using Documents = std::shared_ptr<const metagame::MetagameConfigCollection>;

static void AddBags(PlayerCollection& owned, const metagame::MetagameBagCache& bags) {
  owned.EmptyBagSlots = bags.EmptyMatchBagSlots();
  owned.FreeBags = bags.AvailableFreeChests();
  owned.IsBagOpening = bags.HasAnyBagOpening();
  if (const metagame::MetagameVictoryBag* bag = bags.ClosestToOpenVictoryBag())
    owned.PointsToVictoryBag = bag->PointsToUnlock - bag->Points;
}

PlayerCollection ReadPlayerCollection(const metagame::MetagameCacheCollection& caches, Documents documents) {
  const metagame::PlayerInventoryCache& inventory = *caches.PlayerInventoryCache;
  PlayerCollection owned;
  owned.Documents = std::move(documents);
  for (const auto& [id, card] : inventory.Inventory()) owned.Cards.push_back(*card);
  if (!inventory.GetDecks().empty()) {
    const metagame::Deck& deck = inventory.ActiveDeck();
    for (const auto& [type, card] : deck.Items)
      if (deck.HasItemEquipped(type)) owned.Deck.push_back(*card);
    owned.DeckSkin = deck.Skin;
  }
  owned.ActiveDeck = inventory.ActiveDeckId();
  for (const auto& deck : inventory.GetDecks()) owned.DeckCharacters.emplace_back(deck->CharacterItemId());
  owned.Skins.assign(inventory.OwnedSkins().begin(), inventory.OwnedSkins().end());
  for (const auto& [id, booster] : caches.PlayerBoosterInventoryCache->PlayerBoosters())
    owned.Boosters[id] = booster.Quantity;
  for (const metagame::PlayerToken& token : caches.PlayerTokensCache->GetTokens())
    owned.Tokens[token.Kind] = token.Amount;
  AddBags(owned, *caches.BagCache);
  if (caches.PlayerTitlesCache) owned.EquippedTitle = caches.PlayerTitlesCache->EquippedTitleId();
  if (caches.SignatureMoveCache)
    for (const auto& [id, move] : caches.SignatureMoveCache->GetPlayerSignatureMoves())
      owned.SignatureMoves[id] = move.Level;
  if (const auto& trophies = caches.CharacterTrophyCache)
    for (const metagame::ItemConfig* character : inventory.GetAllCharacters()) {
      owned.CharacterTrophies[character->Id] = trophies->GetTrophies(character->Id);
      owned.CharacterMaxTrophies[character->Id] = trophies->GetMaxTrophies(character->Id);
    }
  return owned;
}

analytics::ShopFacts ReadShopFacts(const metagame::MetagameCacheCollection& caches, Documents documents) {
  const metagame::MetagamePlayerShopCache& shop = *caches.PlayerShopCache;
  const metagame::MetagamePiggyBankCache& bank = *caches.PiggyBankCache;
  analytics::ShopFacts facts;
  if (const auto gift = shop.FreeGift().Reward) facts.FreeGift = *gift;
  facts.Deals = shop.UnlockedShopItems();
  for (const auto& offer : shop.RemoteOffers())
    if (!offer->Metadata.Group.empty()) facts.OfferGroups[offer->Id] = offer->Metadata.Group;
  facts.PriceText = [documents = std::move(documents)](const std::string& sku) {
    const auto& products = documents->ShopConfig->Skus();
    const auto product = products.find(sku);
    return product == products.end() ? std::string() : product->second.LocalizedPrice;
  };
  if (bank.HasReachedMinTour() && !bank.HasOpenedAllPiggyBanks())
    facts.PiggyBank = {.PercentageFull = bank.GetPercentageFull(),
                       .PercentageBefore = bank.GetPercentageFullBeforeAdd(),
                       .Level = bank.Current().Level,
                       .CostToOpen = bank.GetCostToOpen(),
                       .RemainingTime = bank.GetRemainingTimeToExpire()};
  return facts;
}

analytics::SeasonFacts ReadSeasonFacts(const metagame::MetagameCacheCollection& caches) {
  analytics::SeasonFacts facts;
  if (caches.SeasonCache)
    if (const auto& season = caches.SeasonCache->CurrentSeason()) {
      facts.Id = season->Id();
      facts.Track = season->RewardsTrack;
    }
  if (const auto& quests = caches.QuestsCache) {
    const auto copy = [](const metagame::MetagameQuestsCache::Quests& from,
                         std::vector<metagame::Quest>& to) {
      for (const auto& quest : from) to.push_back(*quest);
    };
    copy(quests->AllQuests(), facts.Quests);
    copy(quests->ActiveQuests(), facts.ActiveQuests);
    copy(quests->SeasonalQuests(), facts.SeasonalQuests);
    facts.HasUnseenQuest = quests->HasUnseenQuest();
  }
  return facts;
}

void ProvideCollections(analytics::AnalyticsServices& reports, const ui::Services& session) {
  const auto isLoggedIn = [session] { return session && session->Caches; };
  reports.Collection = [=] {
    return isLoggedIn() ? ReadPlayerCollection(*session->Caches, session->Configs) : PlayerCollection();
  };
  reports.Shop = [=] {
    return isLoggedIn() ? ReadShopFacts(*session->Caches, session->Configs) : analytics::ShopFacts();
  };
  reports.Season = [=] {
    return isLoggedIn() ? ReadSeasonFacts(*session->Caches) : analytics::SeasonFacts();
  };
}

void ReportChanges(const metagame::MetagameCacheCollection& caches,
                   std::shared_ptr<analytics::RudaraAnalytics> analytics) {
  using analytics::RudaraAnalytics;
  caches.PlayerInventoryCache->ItemUnlocked.Add<&RudaraAnalytics::UnlockedItemEvent>(analytics.get());
  caches.PlayerTokensCache->SetAnalytics(
      [analytics](int32_t delta, std::string_view kind, int32_t balanceBefore) {
        analytics->LogTokenVariation(delta, kind, balanceBefore);
      });
}

}  // namespace session
