/*
 * Checks how the player's caches become analytics parameters and events. The Read functions turn
 * the caches into plain facts, which the fixture's base holds for the analytics to report, so a
 * change in the inventory shows up only after another reading. The second test takes the other
 * path, where a load hook and ReportTokens watch the caches and report changes as they happen.
 */
#include "session/player_collection.h"

#include "analytics/reported_events.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/player.h"
#include "metagame/session_caches.h"
#include "session/app_load_hook.h"
#include "session/game_loader.h"

namespace session {

struct PlayerCollectionTest : analytics::ReportedEvents {
  // Must stay above caches, whose initializer dereferences it.
  const std::shared_ptr<const metagame::MetagameConfigCollection> documents =
      std::make_shared<const metagame::MetagameConfigCollection>(
          metagame::MetagameConfigCollection::Offline());
  const metagame::MetagameCacheCollection caches =
      metagame::CreateCaches({.Player = std::make_shared<metagame::Player>("test", "", ""),
                              .Documents = *documents,
                              .Configuration = configuration,
                              .Clock = clock});
};

TEST_F(PlayerCollectionTest, EventsListWhatTheCachesHave) {
  using match::ItemType;
  const std::string racket = documents->ItemsConfig->GetStarterItemByType(ItemType::RACKET).Id,
                    string = std::string(metagame::ItemConfigCollection::ROOKIE_STRING_ID);
  // Captures from before the first reading, so the check at the end covers the empty caches as
  // well as the filled ones.
  const logging::Capture log;
  collection = ReadPlayerCollection(caches, documents);  // before anything is loaded
  shop = ReadShopFacts(caches, documents);
  season = ReadSeasonFacts(caches);
  clubSlam = ReadClubSlamFacts(caches, clock->now);
  AddStanding(player, caches);
  analytics->AllPlayerCards();
  EXPECT_EQ(ParametersOf("AllPlayerCards")["AllCards"].Text(), "{}");

  // Drops the events of the empty round, since the list of names below must hold the second round
  // alone.
  module->Events.clear();
  caches.PlayerInventoryCache->EarnItem(racket, 2, 0);
  caches.PlayerInventoryCache->EarnItem(string, 9, 0);
  collection = ReadPlayerCollection(caches, documents);
  analytics->AllPlayerCards();
  analytics->UserInventory();
  analytics->StoreContents();
  // An entry is the item's id followed by the two numbers given to EarnItem, so 2 and 0 become
  // ":2:0".
  EXPECT_EQ(ParametersOf("AllPlayerCards")["AllCards"].Text(),
            R"({"racket":")" + racket + R"(:2:0","string":")" + string + R"(:9:0"})");
  EXPECT_EQ(ParametersOf("UserInventory")["strings"].Text(), string + ":9:0");
  EXPECT_EQ(TakeNames(), (std::vector<std::string>{"AllPlayerCards", "UserInventory", "StoreContents"}));
  EXPECT_FALSE(log.Contains("could not be reported"));
}

TEST_F(PlayerCollectionTest, NewCardsAndTokensAreReported) {
  const std::string racket = documents->ItemsConfig->GetStarterItemByType(match::ItemType::RACKET).Id;
  InventoryAnalyticsLoadHook hook;
  // The hook gets a copy of the collection, yet it must notice items earned through the original,
  // so both have to lead to the same inventory cache.
  hook.OnLoaded({.Caches = std::make_shared<metagame::MetagameCacheCollection>(caches)}, analytics);
  ReportTokens(caches, analytics);
  caches.PlayerInventoryCache->EarnItem(racket, 1, 0);
  caches.PlayerInventoryCache->EarnItem(racket, 1, 0);  // the card isn't new any more
  caches.PlayerTokensCache->AddTokenReward({{"gacha_academy", 2}});
  EXPECT_EQ(ParametersOf("PlayerTokenVar")["balanceAfter"].Text(), "2");
  // Two rackets were earned but one UnlockedItem is expected. TakeNames also empties the list,
  // which the last check relies on.
  EXPECT_EQ(TakeNames(), (std::vector<std::string>{"UnlockedItem", "PlayerTokenVar"}));
  hook.OnAppDispose();
  // This card would be new, so silence here shows that the hook stopped listening when it was
  // disposed.
  caches.PlayerInventoryCache->EarnItem(std::string(metagame::ItemConfigCollection::ROOKIE_STRING_ID), 1, 0);
  EXPECT_TRUE(TakeNames().empty());
}

}  // namespace session
