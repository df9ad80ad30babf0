#include "metagame/metagame_item_client.h"

#include "analytics/rudara_analytics.h"
#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/session_caches.h"

namespace metagame {

class MetagameItemClientTest : public OnlineTest {
 protected:
  MetagameItemClientTest() {
    StartBackend();
    me = std::make_unique<OnlinePlayer>(*backend);
    for (const ItemConfig* character : configs.ItemsConfig->GetAllItemsOfType(ItemType::CHARACTER))
      if (!me->account->data["inventory"]["items"].Contains(character->Id)) champion = character->Id;
    for (const auto& [id, card] : configs.ItemsConfig->GetConfigs())
      if (card.MetagameInfo.Type == ItemType::RACKET && card.MetagameInfo.Rarity == ItemRarity::COMMON &&
          card.MetagameInfo.HasUpgrades())
        racket = id;
    PackReward reward{.HardCurrency = 100, .SoftCurrency = 1000};
    reward.Items = {{champion, 1}, {racket, 100}};
    reward.Boosters = {{std::string(MetagameBoostersConfig::kWildcardCommonId), 9}, {drink, 2}};
    backend::Wallet(*me->account).Grant(backend->GetServices(), reward);
    caches = Login();
    client = std::make_unique<MetagameItemClient>(MetagameItemClient::Services{
        me->lanes, caches, configs.ItemsConfig, std::make_shared<analytics::RudaraAnalytics>()});
  }

  // What a client knows after a login.
  std::shared_ptr<MetagameCacheCollection> Login() const {
    const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
    auto loaded = std::make_shared<MetagameCacheCollection>(
        CreateCaches({.Player = std::make_shared<Player>("server", me->accessToken, me->id),
                      .Documents = configs,
                      .Configuration = configuration,
                      .Clock = std::make_shared<foundation::SystemClock>(),
                      .Queue = me->lanes}));
    UpdatePlayerCache(*loaded, Ask("playerHandler.getPlayer")["player"]);
    UpdateShopCache(*loaded, Ask("gemStoreHandler.getPlayerStore"));
    UpdateInventoryCache(*loaded, Ask("itemHandler.getInventory")["inventory"]);
    return loaded;
  }
  json::Value Ask(const std::string& route) const {
    return Wait(me->queue->RequestAsync("metagame." + route));
  }

  static std::string Describe(const MetagameCacheCollection& caches) {
    const PlayerInventoryCache& inventory = *caches.PlayerInventoryCache;
    std::string text = std::to_string(caches.PlayerCache->SoftCurrency()) + " coins, " +
                       std::to_string(caches.PlayerCache->HardCurrency()) + " gems, active " +
                       std::to_string(inventory.ActiveDeckId()) + "\n";
    for (const auto& deck : inventory.GetDecks()) {
      text += std::to_string(deck->Selected) + deck->Name + " " + deck->Skin;
      for (const auto& [type, card] : deck->Items) text += " " + card->ItemId.substr(0, 8);
      text += "\n";
    }
    for (const auto& [id, card] : std::map(inventory.Inventory().begin(), inventory.Inventory().end()))
      text += id + " " + std::to_string(card->CopiesOwned) + " level " + std::to_string(card->Level) +
              (card->IsNew ? " new" : "") + (card->IsFavorite() ? " favourite" : "") + "\n";
    const auto& boosters = caches.PlayerBoosterInventoryCache->PlayerBoosters();
    for (const auto& [id, booster] : std::map(boosters.begin(), boosters.end()))
      text += id + " " + std::to_string(booster.Quantity) + (booster.IsEquipped ? " equipped\n" : "\n");
    return text;
  }

  const MetagameConfigCollection configs = MetagameConfigCollection::Offline();
  const std::string drink{MetagameBoostersConfig::kEnergyDrinkBoosterId};
  std::string champion, racket;
  std::unique_ptr<OnlinePlayer> me;
  std::shared_ptr<MetagameCacheCollection> caches;
  std::unique_ptr<MetagameItemClient> client;
};

TEST_F(MetagameItemClientTest, WhatPlayersChangeIsThereAfterTheNextLogin) {
  const logging::Capture log;
  const auto decks = caches->PlayerInventoryCache->GetDecksByCharacter(champion);
  ASSERT_GE(decks.size(), 2u);
  const int32_t deck = decks[1]->Id;
  Wait(client->EquipItem(racket, "lineup", deck));
  Wait(client->SelectDeck(deck));
  EXPECT_EQ(Describe(*Login()), Describe(*caches));
  Wait(client->EquipDeck(deck));
  EXPECT_TRUE(Wait(client->ChangeDeckName(deck, "Clay")));
  EXPECT_FALSE(Wait(client->ChangeDeckName(deck, "  ")));
  Wait(client->CopyDeck(decks[1]->EquippedItemsIds(), decks[0]->Id, "lineup"));
  Wait(client->UpgradeItem(racket, false));
  Wait(client->MarkItemFavorite(racket));
  client->MarkManyItemsAsSeen(std::vector{champion, racket});
  Wait(client->EquipBooster(drink, true));
  Wait(client->BuyItemWithWildcard(racket, 4));
  EXPECT_EQ(Describe(*Login()), Describe(*caches));
  EXPECT_EQ(decks[1]->Name, "Clay");
  EXPECT_TRUE(log.Lines().empty());
}

TEST_F(MetagameItemClientTest, GemsMakeUpForMissingCoins) {
  backend::Wallet wallet(*me->account);
  wallet.Add("softCurrency", 1 - wallet.Balance("softCurrency"));
  UpdatePlayerCache(*caches, Ask("playerHandler.getPlayer")["player"]);
  Wait(client->UpgradeItem(racket, true));
  EXPECT_EQ(caches->PlayerCache->SoftCurrency(), 0);
  EXPECT_EQ(Describe(*Login()), Describe(*caches));
}

}  // namespace metagame
