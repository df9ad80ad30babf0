#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/online_player.h"

namespace metagame {
namespace {

struct NoPremium final : IMetagamePremiumCacheReadonly {
  bool IsEnabled() const override { return true; }
  bool IsActive() const override { return false; }
};

}  // namespace

// Clients change their cache first and then ask the back end for the same.
class ItemRoutesTest : public OnlineTest {
 protected:
  ItemRoutesTest() {
    StartBackend();
    player = std::make_unique<OnlinePlayer>(*backend);
    for (const ItemConfig* character : configs.ItemsConfig->GetAllItemsOfType(ItemType::CHARACTER))
      if (!player->account->data["inventory"]["items"].Contains(character->Id)) champion = character->Id;
    for (const auto& [id, card] : configs.ItemsConfig->GetConfigs())
      if (card.MetagameInfo.Type == ItemType::RACKET && card.MetagameInfo.Rarity == ItemRarity::COMMON &&
          card.MetagameInfo.HasUpgrades())
        racket = id;
    PackReward reward;
    reward.Items = {{champion, 1}, {racket, 100}};
    reward.Boosters = {{std::string(MetagameBoostersConfig::kWildcardCommonId), 9},
                       {std::string(MetagameBoostersConfig::kEnergyDrinkBoosterId), 2}};
    backend::Wallet(*player->account).Grant(backend->GetServices(), reward);
    cache = Loaded();
  }

  std::unique_ptr<PlayerInventoryCache> Loaded() {
    auto loaded = std::make_unique<PlayerInventoryCache>(
        configs, std::make_shared<NoPremium>(),
        std::make_shared<configuration::ReleaseRuntimeConfiguration>());
    loaded->UpdateCache(Ask("getInventory", json::Object()).At("inventory"));
    return loaded;
  }
  json::Value Ask(const std::string& method, const json::Value& parameters,
                  const std::string& handler = "itemHandler") {
    return Wait(player->queue->RequestAsync("metagame." + handler + "." + method, parameters));
  }
  void ExpectRefused(const std::string& method, const json::Value& parameters) {
    logging::Capture log;
    const auto request = player->queue->RequestOffQueueAsync("metagame.itemHandler." + method, parameters);
    EXPECT_TRUE(Until([&] { return request.IsEnded(); }));
    EXPECT_TRUE(request.HasFailed()) << method << json::Write(parameters);
  }
  static std::string Describe(const PlayerInventoryCache& inventory) {
    std::string text = "active " + std::to_string(inventory.ActiveDeckId()) + "\n";
    for (const auto& deck : inventory.GetDecks()) {
      text += std::to_string(deck->Selected) + deck->Name + " " + deck->Skin;
      for (const auto& [type, card] : deck->Items) text += " " + card->ItemId.substr(0, 8);
      text += "\n";
    }
    for (const auto& [id, card] : std::map(inventory.Inventory().begin(), inventory.Inventory().end()))
      text += id + " " + std::to_string(card->CopiesOwned) + " level " + std::to_string(card->Level) +
              (card->IsNew ? " new" : "") + (card->IsFavorite() ? " favourite" : "") + "\n";
    return text;
  }

  const MetagameConfigCollection configs = MetagameConfigCollection::Offline();
  std::unique_ptr<OnlinePlayer> player;
  std::string champion, racket;
  std::unique_ptr<PlayerInventoryCache> cache;
};

TEST_F(ItemRoutesTest, DecksAndCardsChangeOnBothSidesAlike) {
  const auto decks = cache->GetDecksByCharacter(champion);
  ASSERT_EQ(decks.size(), 5u);
  const int32_t deck = decks[1]->Id;
  const auto with = [&](const char* key, const json::Value& value) {
    return json::Object({{"deck", deck}, {"deckChar", 1}, {"characterId", champion}, {key, value}});
  };
  cache->EquipItem(racket, deck);
  Ask("equipItem", with("itemId", racket));
  cache->ChangeDefaultDeckByCharacter(champion, deck);
  Ask("selectCharacterDeck", with("characterId", champion));
  EXPECT_EQ(Describe(*Loaded()), Describe(*cache));
  cache->EquipDeck(deck);
  Ask("equipCharacterDeck", with("characterId", champion));
  cache->ChangeDeckName(deck, "Clay");
  EXPECT_EQ(Ask("changeCharacterDeckName", with("name", "Clay"))["isvalid"], true);
  EXPECT_EQ(Ask("changeCharacterDeckName", with("name", "  "))["isvalid"], false);
  cache->UpgradeItem(racket);
  Ask("upgradeItem", json::Object({{"itemId", racket}, {"useGem", false}}));
  cache->MarkManyCardsAsSeen({&champion, 1});
  Ask("itemSeen", json::Object({{"itemId", champion}}));
  cache->MarkItemFavorite(racket);
  Ask("favoriteItem", json::Object({{"itemId", racket}}));
  EXPECT_EQ(Describe(*Loaded()), Describe(*cache));

  // Only subscribers change the last decks, and nobody plays with what he hasn't.
  ExpectRefused("equipItem", json::Object({{"itemId", racket}, {"deck", decks[4]->Id}}));
  ExpectRefused("equipItem", with("itemId", "none"));
  ExpectRefused("equipItem", json::Object({{"itemId", racket}, {"deck", 1000}}));
  ExpectRefused("upgradeItem", json::Object({{"itemId", ItemConfigCollection::ROOKIE_STRING_ID}}));
  player->account->data.Set("premium", json::Object({{"startsAt", "2020-01-01T00:00:00.000Z"},
                                                     {"endsAt", "2100-01-01T00:00:00.000Z"}}));
  Ask("equipItem", json::Object({{"itemId", racket}, {"deck", decks[4]->Id}}));
  EXPECT_FALSE(Loaded()->GetDecks()[decks[4]->Id]->Locked);
}

TEST_F(ItemRoutesTest, OnlyTheStarPlaysHisCardsInFull) {
  Ask("changeStarChampion", json::Object({{"championID", champion}}), "starChampionHandler");
  const auto loaded = Loaded();
  for (const auto& deck : loaded->GetDecks())
    EXPECT_EQ(deck->CappedByCharacterLevel, deck->CharacterItemId() != champion);
  const json::Value characters = player->account->data["inventory"]["characters"];
  for (const auto& [id, character] : characters.Members()) EXPECT_EQ(character["star"], id == champion);
}

TEST_F(ItemRoutesTest, UpgradesCostCoinsOrGems) {
  backend::Wallet wallet(*player->account);
  wallet.Add("softCurrency", 1 - wallet.Balance("softCurrency"));
  const int64_t gems = wallet.Balance("hardCurrency");
  const int32_t price =
      configs.ItemsConfig->GetItemConfig(racket).MetagameInfo.GetMetagameItemUpgradeInfo(0).SoftCurrencyCost;
  ExpectRefused("upgradeItem", json::Object({{"itemId", racket}, {"useGem", false}}));
  Ask("upgradeItem", json::Object({{"itemId", racket}, {"useGem", true}}));
  EXPECT_EQ(wallet.Balance("softCurrency"), 0);
  EXPECT_EQ(wallet.Balance("hardCurrency"), gems - (price - 1 + 19) / 20);
}

TEST_F(ItemRoutesTest, BoostersAreEquippedAndWildcardsSpent) {
  const std::string drink(MetagameBoostersConfig::kEnergyDrinkBoosterId);
  Ask("equipBooster", json::Object({{"boosterID", drink}, {"equippedStatus", true}}), "boosterHandler");
  PlayerBoosterInventoryCache boosters(configs.BoostersConfig, configs.ItemsConfig);
  boosters.UpdateCache(player->account->data["inventory"]);
  EXPECT_TRUE(boosters[drink].IsEquipped);

  const int32_t copies = cache->GetCopiesOwned(racket);
  const std::string wildcard(boosters.GetWildcardBoosterIdByItemId(racket));
  const int32_t held = boosters[wildcard].Quantity;
  const json::Value bought =
      Ask("buyItem", json::Object({{"itemId", racket}, {"amount", 4}}), "wildcardsHandler");
  EXPECT_EQ(bought["itemAmount"], copies + 4);
  EXPECT_EQ(bought["wildcardAmount"], held - 4);
  EXPECT_EQ(bought["wildcardID"], json::Value(wildcard));
}

}  // namespace metagame
