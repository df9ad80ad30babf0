#include "metagame/inventory/signature_moves.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"

namespace metagame {

struct NoPremium final : IMetagamePremiumCacheReadonly {
  bool IsEnabled() const override { return false; }
  bool IsActive() const override { return false; }
};

using SignatureMovesTest = OnlineTest;

TEST_F(SignatureMovesTest, ShardsMakeMovesBetter) {
  StartBackend();
  OnlinePlayer player(*backend);
  const MetagameConfigCollection documents = MetagameConfigCollection::Offline();
  const std::string move = documents.SignatureMovesConfig->SignatureMoveCollection().begin()->first,
                    shard(MetagameBoostersConfig::kSMShardWildId);
  json::Value owned = player.account->data["inventory"];
  owned.Set("boosters",
            json::Object({{shard, json::Object({{"id", shard}, {"quantity", 70}, {"isEquipped", false}})}}));
  player.account->data.Set("inventory", owned);

  const auto inventory =
      std::make_shared<PlayerInventoryCache>(documents, std::make_shared<NoPremium>(),
                                             std::make_shared<configuration::ReleaseRuntimeConfiguration>());
  const auto boosters =
      std::make_shared<PlayerBoosterInventoryCache>(documents.BoostersConfig, documents.ItemsConfig);
  boosters->UpdateCache(owned);
  MetagameSignatureMoveCache moves(documents.SignatureMovesConfig);
  moves.UpdateCache(player.account->data["signatureMoves"]);
  EXPECT_EQ(moves.GetSignatureMoveLevel(move), -1);
  MetagameSignatureMoveClient client(player.lanes, inventory, boosters, documents.SignatureMovesConfig,
                                     [&](const RewardList& rewards) {
                                       for (const auto& reward : rewards)
                                         moves.IncreaseSignatureMoveLevel(reward->Id);
                                     });
  EXPECT_TRUE(Wait(client.UpgradeAll()).empty());  // nothing is available, nothing is asked

  EXPECT_EQ(Wait(client.Upgrade(move)).size(), 1);  // 20 shards
  EXPECT_EQ(moves.GetSignatureMoveLevel(move), 0);
  inventory->AvailableSignatureMoveUpgrades = {move};
  EXPECT_EQ(Wait(client.UpgradeAll()).size(), 1);  // 40 more
  EXPECT_TRUE(inventory->AvailableSignatureMoveUpgrades.empty());
  EXPECT_EQ(moves.GetSignatureMoveLevel(move), 1);
  EXPECT_EQ((*boosters)[shard].Quantity, 10);
  moves.UpdateCache(player.account->data["signatureMoves"]);
  EXPECT_EQ(moves.GetSignatureMoveLevel(move), 1);  // the back end agrees

  const logging::Capture log;
  EXPECT_TRUE(Wait(client.Upgrade(move)).empty());  // too few shards
  EXPECT_EQ(log.Lines().size(), 1);
  EXPECT_EQ((*boosters)[shard].Quantity, 10);
}

}  // namespace metagame
