/*
 * Checks how the player's boosters are loaded, counted, equipped, shown in decks and announced.
 * The cache keeps the amounts and which booster is equipped, and the boosters config decides which
 * ids it accepts. DeckBoosters::Populate fills a deck from the cache. BoostersLifetimeEvents is
 * not given the cache: it goes by the config, the tour number and what was marked as seen.
 */
#include "metagame/inventory/player_booster_inventory_cache.h"

#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "engine/core/json.h"
#include "metagame/model/items/deck.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/lifetime_events.h"

namespace metagame {
namespace {

class PlayerBoosterInventoryCacheTest : public core::EngineTest {
 protected:
  PlayerBoosterInventoryCacheTest() {
    // The first two share a type, which the tests on equipping and announcing need, and the first
    // has the id kept in drink. The config is changed in place, because the cache was built with
    // it before this body runs.
    documents.BoostersConfig->UpdateConfig(json::Parse(R"({"content": {
        "80bfff08-a660-4aca-9287-5eb0b7ad3f96": {"name": "a", "type": "Energy Drink", "minTour": "Tour2"},
        "cold": {"name": "b", "type": "Energy Drink", "minTour": "Tour3"},
        "rare": {"name": "c", "type": "Wildcard Rare", "minTour": "Tour1"},
        "epic": {"name": "d", "type": "Wildcard Epic", "minTour": "Tour3"}}})"));
  }

  const std::string drink{MetagameBoostersConfig::kEnergyDrinkBoosterId};
  MetagameConfigCollection documents = MetagameConfigCollection::Offline();
  PlayerBoosterInventoryCache cache{documents.BoostersConfig, documents.ItemsConfig};
};

TEST_F(PlayerBoosterInventoryCacheTest, KeepsWhatThisVersionKnows) {
  // The config doesn't have the id "gone", so that entry is dropped and the rest still loads.
  cache.UpdateCache(json::Parse(R"({"boosters": {"cold": {"id": "cold", "quantity": 3, "isEquipped": true},
                                                 "gone": {"id": "gone", "quantity": 3, "isEquipped": true}}})"));
  EXPECT_EQ(cache.PlayerBoosters().size(), 1);
  // This entry has no quantity, so the load throws, and the cache keeps its 3 of the cold drink.
  EXPECT_THROW(cache.UpdateCache(json::Parse(R"({"boosters": {"rare": {"id": "rare"}}})")), core::Error);
  EXPECT_EQ(cache["cold"].Quantity, 3);

  // 3 - 5 stops at 0.
  EXPECT_EQ(cache.IncreaseBoosterAmount("cold", -5)->Quantity, 0);
  EXPECT_EQ(cache.IncreaseBoosterAmount("gone", 5), nullptr);
}

TEST_F(PlayerBoosterInventoryCacheTest, OneOfEachTypeIsEquippedAndShownInDecks) {
  Deck deck(documents.ItemsConfig, std::make_shared<configuration::ReleaseRuntimeConfiguration>());
  // Fills the deck again on each call, so that it shows the cache as it is now.
  const auto shown = [&] {
    DeckBoosters::Populate(deck, cache, *documents.BoostersConfig);
    return deck.Boosters.at(BoosterType::ENERGY_DRINK);
  };
  cache.IncreaseBoosterAmount(drink, 2);
  cache.IncreaseBoosterAmount("cold", 3);
  // With nothing equipped, the deck still shows a drink: the one from Tour2 with 2, not the cold
  // one with 3.
  EXPECT_EQ(shown().Quantity, 2);
  EXPECT_FALSE(shown().IsEquipped);
  cache.UpdateEquippedBooster(drink, true);
  // Both are energy drinks, so equipping this one takes the other one out.
  cache.UpdateEquippedBooster("cold", true);
  EXPECT_FALSE(cache[drink].IsEquipped);
  EXPECT_EQ(shown().BoosterId, "cold");
  cache.UpdateEquippedBooster("cold", false);
  EXPECT_EQ(cache.GetBoosterEquipped(BoosterType::ENERGY_DRINK), nullptr);
}

TEST_F(PlayerBoosterInventoryCacheTest, TheNewestNudgeOfARarityTakesThePlaceOfTheOldOne) {
  cache.ReportWildcardCapReached("rare", {.Rarity = 1, .WalletAfter = 5});
  cache.ReportWildcardCapReached("epic", {.Rarity = 2, .WalletAfter = 6});
  // The rarity decides: this nudge replaces the one with 5 at index 0, and the one for rarity 2
  // stays.
  cache.ReportWildcardCapReached("rare", {.Rarity = 1, .WalletAfter = 7});
  ASSERT_EQ(cache.PendingWildcardCapNudges.size(), 2);
  EXPECT_EQ(cache.PendingWildcardCapNudges[0].WalletAfter, 7);
}

TEST_F(PlayerBoosterInventoryCacheTest, EachTypeIsAnnouncedOnceItsTourIsOpen) {
  const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  BoostersLifetimeEvents events(documents.BoostersConfig, documents.TourConfig,
                                std::make_shared<MetagameLifetimeEvents>([] { return "player"; }),
                                configuration);
  EXPECT_EQ(events.HasBoosterToUnlock(4), nullptr);  // operators have switched these events off
  configuration::RemoteConfiguration remote;
  remote.BoostersConfiguration.Enabled = true;
  // Reaches the events object although it already exists, because both hold the same
  // configuration.
  configuration->UpdateRemoteConfiguration(remote);
  EXPECT_EQ(events.HasBoosterToUnlock(1), nullptr);
  ASSERT_NE(events.HasBoosterToUnlock(2), nullptr);
  // Asking doesn't use up the answer. The same booster comes back until MarkBoosterSeen is called.
  EXPECT_EQ(events.HasBoosterToUnlock(2)->Id, drink);
  events.MarkBoosterSeen(*events.HasBoosterToUnlock(2));
  EXPECT_EQ(events.HasBoosterToUnlock(2), nullptr);
  // Cold and epic both open with Tour3. Cold is an energy drink, a type that was marked as seen
  // with the first drink, so epic is next.
  EXPECT_EQ(events.HasBoosterToUnlock(3)->Id, "epic");
}

}  // namespace
}  // namespace metagame
