/*
 * Checks how wildcards above their cap are settled on the client, and which card the player is
 * asked to upgrade while the wallet is full. The reconciler takes a list of results and applies
 * them to the boosters, the inventory and the player's coins. The evaluator changes nothing: it
 * reads the same inventory and boosters together with the cap from the configuration. Both tests
 * start with 13 wildcards and one copy of each card.
 */
#include "metagame/inventory/wildcard_cap_reconciler.h"

#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "metagame/caches/player_cache.h"
#include "metagame/fake_caches.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"

namespace metagame {
namespace {

// Three rare rackets, which need 10 copies for their next level.
class WildcardCapReconcilerTest : public ::testing::Test {
 protected:
  WildcardCapReconcilerTest() {
    json::Value items = json::Object();
    for (const char* id : {"a", "b", "c"})
      items.Set(id, json::Parse(R"({"metagame": {"type": 1, "rarity": 1, "category": 11, "tour": "Tour1",
          "upgrades": [{"quantity": 10, "softCost": 5}]}, "physics": [{}, {}]})"));
    documents.ItemsConfig->UpdateConfig(json::Object({{"hash", "h"}, {"content", items}}));
    for (const char* id : {"a", "b", "c"}) inventory.EarnItem(id, 1);
    boosters.IncreaseBoosterAmount(wildcard, 13);
  }

  const std::string wildcard{MetagameBoostersConfig::kWildcardRareId};
  // Stays above the caches: members are initialised in the order of their declaration, and the
  // caches are built from this collection and the configuration.
  MetagameConfigCollection documents = MetagameConfigCollection::Offline();
  std::shared_ptr<configuration::IRuntimeConfiguration> configuration =
      std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  PlayerInventoryCache inventory{documents, std::make_shared<FakePremium>(), configuration};
  PlayerBoosterInventoryCache boosters{documents.BoostersConfig, documents.ItemsConfig};
  FakePlayer player;
};

TEST_F(WildcardCapReconcilerTest, WhatExceedsTheCapBecomesCopiesOrCoins) {
  int32_t announced = 0;
  const core::Connection listener = boosters.WildcardCapReached.Add([&] { ++announced; });
  // The last result has converted nothing, so its 300 coins must not be paid out.
  const WildcardCapResult copies{.Converted = 3, .CapReached = true, .Conversion = {{{{"a", 2}}, 0}}},
      coins{.Converted = 1, .CapReached = true, .Conversion = {{{}, 300}}},
      unknownCard{.Converted = 1, .Conversion = {{{{"new", 2}}, 0}}}, none{.Conversion = {{{}, 300}}};
  const std::pair<std::string, WildcardCapResult> results[] = {
      {wildcard, copies}, {wildcard, coins}, {wildcard, unknownCard}, {wildcard, none}};
  logging::Capture log;
  WildcardCapReconciler::Reconcile(results, boosters, inventory, player, true);
  // 13 - 3 - 1 - 1 = 8: the wildcards for the unknown card are gone as well, although no copies of
  // it can be added.
  EXPECT_EQ(boosters[wildcard].Quantity, 8);
  EXPECT_EQ(inventory.GetCopiesOwned("a"), 3);
  EXPECT_EQ(player.coins, 300);
  // Two results have reached the cap, but the listener is called once for the whole list.
  EXPECT_EQ(announced, 1);
  EXPECT_EQ(log.Lines().size(), 1u);
  // Passes just the result with the coins. With false as the last argument they aren't added, so
  // the balance stays at 300.
  WildcardCapReconciler::Reconcile({results + 1, 1}, boosters, inventory, player, false);
  EXPECT_EQ(player.coins, 300);
}

TEST_F(WildcardCapReconcilerTest, AFullWalletAsksForTheCardThatIsPlayed) {
  const WildcardCapNudgeEvaluator evaluator(inventory, boosters, *documents.ItemsConfig, *configuration);
  const auto nudge = [&] { return evaluator.TryFindDeferredNudge(ItemRarity::RARE, inventory.ActiveDeck()); };
  const auto setCap = [&](int32_t cap) {
    configuration::RemoteConfiguration remote;
    remote.WildcardsConfiguration.Caps["rare"] = cap;
    configuration->UpdateRemoteConfiguration(remote);
  };
  // Now "b" has 6 of the 10 copies, "a" and "c" have one. Without a deck the choice falls on "b".
  inventory.EarnItem("b", 5);
  EXPECT_EQ(evaluator.TryFindEligibleCard(ItemRarity::RARE, nullptr)->Id, "b");
  setCap(13);
  EXPECT_FALSE(nudge());  // the deck has no racket at all
  inventory.EquipItem("c");
  ASSERT_TRUE(nudge());
  EXPECT_EQ(nudge()->ItemId, "c");
  EXPECT_EQ(nudge()->BoosterId, wildcard);
  // The 13 wildcards are one short of this cap, so the wallet isn't full.
  setCap(14);
  EXPECT_FALSE(nudge());
  // A cap of 0 doesn't count as reached, although 13 is more than 0.
  setCap(0);
  EXPECT_FALSE(nudge());
  // With 1 + 9 = 10 copies "c" needs no wildcards, so the choice goes back to "b", which isn't in
  // the deck.
  inventory.AddItemAmount("c", 9);  // enough for its next level
  setCap(13);
  EXPECT_EQ(nudge()->ItemId, "b");
}

}  // namespace
}  // namespace metagame
