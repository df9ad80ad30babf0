/*
 * Checks that a client's caches, after claiming a reward, hold the same as the account at the back
 * end. The fixture keeps one account in a folder of its own and builds the caches of a client from
 * that account's data on each request. Clients loaded before a grant have to apply the reward
 * themselves, while one loaded after it reads the finished account. The latter therefore serves as
 * the expected value, and no amounts have to be worked out by hand.
 */
#include "metagame/rewards/player_rewarder.h"

#include <gtest/gtest.h>

#include "backend/inventory.h"
#include "backend/services.h"
#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "engine/core/folders.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/fake_caches.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "metagame/player/player.h"

namespace metagame {
namespace {

struct Configuration final : configuration::ReleaseRuntimeConfiguration {
  Configuration() { _remote.PlayerTitlesConfiguration.Enabled = true; }
};

// A player's account at the back end, and the caches of two clients.
class PlayerRewarderTest : public core::EngineTest {
 protected:
  // The folder is emptied before the services open it, so that accounts of an earlier run don't
  // show up, and the seed makes random results repeat.
  PlayerRewarderTest() {
    std::filesystem::remove_all(_folder);
    services = std::make_unique<backend::Services>(_folder, core::Folders::Content() / "metagame", "test");
    services->random.Seed(7);
    player = &services->players.Create().player;
  }

  // Shows the account as it is at the time of the call. Each call makes new caches, so two clients
  // share only the documents and the configuration, and a claim by one doesn't change the other.
  RewarderServices Load() {
    MetagameCacheCollection caches;
    const auto seen = std::make_shared<NullLifetimeEvents>();
    const auto clock = std::make_shared<foundation::SystemClock>();
    caches.PlayerCache = std::make_shared<MetagamePlayerCache>(
        std::make_shared<Player>("server", "", ""), seen,
        MetagamePlayerCache::Configs{documents->TourConfig, documents->PacksConfig, nullptr}, configuration);
    caches.PlayerInventoryCache = std::make_shared<PlayerInventoryCache>(
        *documents, std::make_shared<FakePremium>(false), configuration);
    caches.PlayerBoosterInventoryCache =
        std::make_shared<PlayerBoosterInventoryCache>(documents->BoostersConfig, documents->ItemsConfig);
    caches.BagCache = std::make_shared<MetagameBagCache>(documents->BagsConfig, configuration, clock);
    caches.PlayerTokensCache = core::Make<PlayerTokensCache>();
    caches.SignatureMoveCache = std::make_shared<MetagameSignatureMoveCache>(documents->SignatureMovesConfig);
    caches.PlayerTitlesCache = core::Make<MetagamePlayerTitlesCache>(nullptr);
    caches.EventsCache = core::Make<MetagameEventsCache>(
        MetagameEventsCache::Services{.clock = clock,
                                      .configuration = configuration,
                                      .seen = seen,
                                      .events = documents->EventsConfig,
                                      .tours = documents->TourConfig,
                                      .player = caches.PlayerCache,
                                      .freeKickPass = core::Make<MetagameFreeKickPassCache>(seen)});
    // Has to come before the caches below read player->data, so that they are filled from an
    // inventory that has been written out.
    backend::Inventory(*player, *services).Save();
    const json::Value& data = player->data;
    caches.PlayerCache->UpdateCurrencyRewards(
        static_cast<int32_t>(backend::Wallet(*player).Balance("hardCurrency")),
        backend::Wallet(*player).Balance("softCurrency"));
    caches.PlayerInventoryCache->UpdateCache(data["inventory"]);
    caches.PlayerBoosterInventoryCache->UpdateCache(data["inventory"]);
    caches.PlayerTitlesCache->UpdateCache(data["inventory"]);
    caches.SignatureMoveCache->UpdateCache(data["signatureMoves"]);
    caches.BagCache->UpdateCache(data["chests"]);
    return {caches, documents, configuration};
  }

  // Flattens a client's caches into one map, so that two clients can be compared at once and a
  // failure names the ids that differ. It takes the pending bags out of the cache although the
  // client is const, because the caches are held by pointer. A second call for the same client
  // would no longer count them.
  static std::map<std::string, int64_t> Has(const RewarderServices& client) {
    const MetagameCacheCollection& caches = client.Caches;
    std::map<std::string, int64_t> has{{"coins", caches.PlayerCache->SoftCurrency()},
                                       {"gems", caches.PlayerCache->HardCurrency()}};
    for (const auto& [id, card] : caches.PlayerInventoryCache->Inventory()) {
      has[id] = card->CopiesOwned;
      has[id + " level"] = card->Level;
    }
    // A booster with a quantity of 0 is left out, so that an entry of 0 and no entry compare as
    // equal.
    for (const auto& [id, booster] : caches.PlayerBoosterInventoryCache->PlayerBoosters())
      if (booster.Quantity > 0) has[id] = booster.Quantity;
    for (const auto& [id, move] : caches.SignatureMoveCache->GetPlayerSignatureMoves())
      has[id] = 1 + move.Level;
    // Counting instead of setting 1 makes a skin or title that was added twice show up as 2.
    for (const std::string& id : caches.PlayerInventoryCache->OwnedSkins()) ++has[id];
    for (const auto& title : caches.PlayerTitlesCache->OwnedTitles()) ++has[title.Id];
    // The key joins type, tour and rerolls, so clients only match if their bags agree in all
    // three, and equal bags are counted together.
    while (const auto bag = caches.BagCache->DequePendingBag(RewardOrigin::Unknown))
      ++has[bag->Type + " " + bag->TourId + " rerolls " + std::to_string(bag->Rerolls)];
    return has;
  }
  // Lists the decks' characters and the waiting bags in their order.
  static std::string Order(const RewarderServices& client) {
    // Has returns a sorted map, in which a wrong order would go unnoticed, so the order is
    // compared as text.
    std::string order;
    for (const auto& deck : client.Caches.PlayerInventoryCache->GetDecks())
      order += std::string(deck->CharacterItemId()) + (deck->Locked ? " closed\n" : "\n");
    for (const std::string& bag : client.Caches.BagCache->GetAllBagTypesToReceive()) order += bag + "\n";
    return order;
  }

  const std::filesystem::path _folder = core::Folders::Data() / "rewarder_test";
  const std::shared_ptr<const MetagameConfigCollection> documents =
      std::make_shared<MetagameConfigCollection>(MetagameConfigCollection::Offline());
  const std::shared_ptr<configuration::IRuntimeConfiguration> configuration =
      std::make_shared<Configuration>();
  std::unique_ptr<backend::Services> services;
  // Not owned here. It is set from the services, which have to be created first.
  backend::Player* player = nullptr;
};

// The same reward takes two ways: one client claims the list read from the back end's answer, the
// other the PackReward through a RewardClaimer. Both have to end up like the account.
TEST_F(PlayerRewarderTest, CachesHaveWhatTheBackEndGave) {
  const std::string wildcard(MetagameBoostersConfig::kWildcardCommonId);
  backend::Wallet wallet(*player);
  PackReward former;
  former.Boosters[wildcard] = 98;  // 100 is the most that a player can have
  wallet.Grant(*services, former);
  // Both are loaded after the 98 wildcards but before the main grant, so they start from the same
  // state and still have the whole reward to apply.
  const RewarderServices one = Load(), other = Load();

  PackReward reward{.HardCurrency = 3, .SoftCurrency = 70};
  // Takes the first three items that are neither characters nor starter items, two copies of each.
  for (const auto& [id, item] : documents->ItemsConfig->GetConfigs())
    if (!item.IsCharacter() && !item.IsStarterItem() && reward.Items.size() < 3) reward.Items[id] = 2;
  reward.Boosters = {{wildcard, 5}, {std::string(MetagameBoostersConfig::kEnergyDrinkBoosterId), 1}};
  // Adds two new champions in another order than the documents'.
  std::set<std::string, std::greater<>> champions;
  for (const ItemConfig* champion : documents->ItemsConfig->GetAllItemsOfType(ItemType::CHARACTER))
    if (!one.Caches.PlayerInventoryCache->HasItem(champion->Id)) champions.insert(champion->Id);
  // The three items are already in the reward, so the limit of 5 leaves room for two champions.
  for (const std::string& champion : champions)
    if (reward.Items.size() < 5) reward.Items[champion] = 1;
  // Needs at least one item in the reward, since the first one is used without a check.
  reward.ItemsLevel[reward.Items.begin()->first] = 2;
  reward.Chests = {{"silver", 1}, {"gold", 2}};
  reward.ChestsRerolls = 1;
  // Looks for a move whose character is neither owned nor part of the reward, so that only the
  // move can bring it. The documents have to contain such a move, as the result is used at once.
  const auto newMove =
      std::ranges::find_if(documents->SignatureMovesConfig->SignatureMoveCollection(), [&](auto& move) {
        const std::string& character = move.second.CharacterItemId;
        return !one.Caches.PlayerInventoryCache->HasItem(character) && !reward.Items.contains(character);
      });
  reward.SignatureMoves[newMove->first] = 2;  // brings its character, too
  // Grant changes the account and returns the content, which is wrapped here the way the list is
  // read from an answer.
  const json::Value answer = json::Object({{"rewardContent", wallet.Grant(*services, reward)}});
  const RewardList content = RewardBase::GetRewardContentFromJson(answer, "rewardContent");

  const auto rewarderOf = [&](const RewarderServices& client) {
    return std::make_shared<PlayerRewarder>(client, std::make_shared<RewardConfigRetriever>(documents));
  };
  rewarderOf(one)->ClaimRewards(content);
  // The PackReward built above doesn't know how many wildcards went over the cap. That is in the
  // metadata of the answer's entry, so it is copied over before the second client claims.
  for (const auto& entry : content)
    if (entry->Id == wildcard) reward.BoosterMetadata[wildcard] = entry->Metadata;
  RewardClaimer(rewarderOf(other)).ClaimReward(reward);

  // 98 + 5 would be 103, so the cap of 100 is hit once and leaves one nudge.
  EXPECT_EQ(one.Caches.PlayerBoosterInventoryCache->PendingWildcardCapNudges.size(), 1);
  // Order is compared before Has is called, because Has empties the queue of pending bags.
  EXPECT_EQ(Order(one), Order(Load()));
  EXPECT_EQ(Order(other), Order(Load()));
  const auto expected = Has(Load());
  EXPECT_EQ(expected.at(wildcard), 100);
  EXPECT_EQ(Has(one), expected);
  EXPECT_EQ(Has(other), expected);
}

}  // namespace
}  // namespace metagame
