/*
 * Buys levels of one signature move from a running back end and checks that the client's caches
 * and the account agree. The account gets a known stock of shards, the client's caches are filled
 * from the same data, and the client then pays for the move step by step. The stock and the level
 * that one purchase leaves are what the next one starts from, so the order of the calls matters.
 */
#include "metagame/inventory/signature_moves.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "metagame/fake_caches.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/lost_answer.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/real_claimer.h"

namespace metagame {

using SignatureMovesTest = OnlineTest;

TEST_F(SignatureMovesTest, ShardsMakeMovesBetter) {
  StartBackend();
  OnlinePlayer player(*backend);
  const MetagameConfigCollection documents = MetagameConfigCollection::Offline();
  const auto& all = documents.SignatureMovesConfig->SignatureMoveCollection();
  const std::string move = all.begin()->first, shard = all.begin()->second.ShardId,
                    wild(MetagameBoostersConfig::kSMShardWildId);
  json::Value owned = player.account->data["inventory"], held = json::Object();
  for (const auto& [id, quantity] : {std::pair(shard, 70), {wild, 75}})
    held.Set(id, json::Object({{"id", id}, {"quantity", quantity}, {"isEquipped", false}}));
  // Written back into the account and also given to the booster cache below, so both sides start
  // with 70 shards and 75 wild ones.
  owned.Set("boosters", held);
  player.account->data.Set("inventory", owned);

  const auto inventory =
      std::make_shared<PlayerInventoryCache>(documents, std::make_shared<FakePremium>(false),
                                             std::make_shared<configuration::ReleaseRuntimeConfiguration>());
  const auto boosters =
      std::make_shared<PlayerBoosterInventoryCache>(documents.BoostersConfig, documents.ItemsConfig);
  boosters->UpdateCache(owned);
  const auto cache = std::make_shared<MetagameSignatureMoveCache>(documents.SignatureMovesConfig);
  MetagameSignatureMoveCache& moves = *cache;
  moves.UpdateCache(player.account->data["signatureMoves"]);
  // Levels count from 0, and -1 stands for a move that hasn't got its first level yet.
  EXPECT_EQ(moves.GetSignatureMoveLevel(move), -1);
  MetagameSignatureMoveClient client(
      player.lanes, inventory, boosters, documents.SignatureMovesConfig,
      MakeClaimer({.PlayerInventoryCache = inventory, .SignatureMoveCache = cache}, documents, nullptr));
  EXPECT_TRUE(Wait(client.UpgradeAll()).empty());  // nothing is available, so nothing is requested

  EXPECT_EQ(Wait(client.Upgrade(move)).size(), 1);  // costs 20 shards
  EXPECT_EQ(moves.GetSignatureMoveLevel(move), 0);
  // Filled by hand, because UpgradeAll has just shown that it requests nothing while this list is
  // empty.
  inventory->AvailableSignatureMoveUpgrades = {move};
  const auto upgrade = LoseAnswer<RewardList>(player, "metagame.signatureMoveHandler.upgradeAll",
                                              [&] { return client.UpgradeAll(); });
  EXPECT_EQ(upgrade.Get().size(), 1);  // costs another 40
  EXPECT_TRUE(inventory->AvailableSignatureMoveUpgrades.empty());
  EXPECT_EQ(moves.GetSignatureMoveLevel(move), 1);
  // 70 - 20 - 40 = 10, so the repeated request hasn't been paid for again.
  EXPECT_EQ((*boosters)[shard].Quantity, 10);
  moves.UpdateCache(player.account->data["signatureMoves"]);
  EXPECT_EQ(moves.GetSignatureMoveLevel(move), 1);  // the back end agrees

  const logging::Capture log;
  // The step to level 2 costs 80. The 10 shards left don't suffice alone, and the refusal must not
  // spend them, or the 75 wild ones couldn't pay for the next call.
  EXPECT_TRUE(Wait(client.Upgrade(move, /*withWildShards=*/false)).empty());
  EXPECT_EQ(Wait(client.Upgrade(move)).size(), 1);  // uses the last 10 shards and 70 wild ones
  EXPECT_EQ(moves.GetSignatureMoveLevel(move), 2);
  EXPECT_EQ((*boosters)[shard].Quantity, 0);
  EXPECT_EQ((*boosters)[wild].Quantity, 5);

  EXPECT_TRUE(Wait(client.Upgrade(move)).empty());  // too few shards
  const auto isMissing = [&](const auto& known) {
    return !owned["items"].Contains(known.second.CharacterItemId);
  };
  const auto foreign = std::ranges::find_if(all, isMissing);
  // The move of a character whom the player doesn't own.
  EXPECT_TRUE(Wait(client.Upgrade(foreign->first)).empty());
  EXPECT_GE(log.Lines().size(), 3);
  EXPECT_EQ((*boosters)[wild].Quantity, 5);
  EXPECT_FALSE(player.account->data["signatureMoves"]["signatureMoves"].Contains(foreign->first));

  const int32_t highest = all.begin()->second.GetMaxLevel();
  // Starts at the level already reached, so it makes one call more than needed. If the highest
  // level were 5, three calls would lead there and the fourth must change nothing.
  for (int32_t level = 2; level <= highest; ++level) moves.IncreaseSignatureMoveLevel(move);
  EXPECT_EQ(moves.GetSignatureMoveLevel(move), highest);
}

}  // namespace metagame
