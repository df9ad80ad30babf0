#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "metagame/fake_caches.h"
#include "metagame/inventory/card_owner.h"
#include "metagame/inventory/player_booster_inventory_cache.h"

namespace metagame {
// Clients first change their caches, then ask the back end to do the same. Both must agree.
class ItemRoutesTest : public CardOwnerTest {
 protected:
  ItemRoutesTest() { cache = Loaded(); }

  std::unique_ptr<PlayerInventoryCache> Loaded() {
    auto loaded = std::make_unique<PlayerInventoryCache>(
        configs, std::make_shared<FakePremium>(),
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

  // A favourite without copies stops being one when another card takes its place.
  backend::Wallet(*player->account).Take(backend->GetServices(), racket, cache->GetCopiesOwned(racket));
  cache->UpdateItemAmount(racket, 0);
  const std::string starter(DeckRules::StarterCard(ItemType::RACKET, *configs.ItemsConfig));
  cache->EquipItem(starter, deck);
  Ask("equipItem", with("itemId", starter));
  EXPECT_FALSE(cache->GetPlayerItemInfo(racket)->IsFavorite());
  EXPECT_EQ(Describe(*Loaded()), Describe(*cache));

  // Only subscribers may change the last decks, and only owned cards can be equipped.
  ExpectRefused("equipItem", json::Object({{"itemId", racket}, {"deck", decks[4]->Id}}));
  ExpectRefused("equipItem", with("itemId", "none"));
  ExpectRefused("equipItem", json::Object({{"itemId", racket}, {"deck", 1000}}));
  ExpectRefused("equipItem", json::Object({{"itemId", champion}, {"deck", 0}}));  // another champion's deck
  ExpectRefused("upgradeItem", json::Object({{"itemId", ItemConfigCollection::ROOKIE_STRING_ID}}));
  player->account->data.Set("premium", json::Object({{"startsAt", "2020-01-01T00:00:00.000Z"},
                                                     {"endsAt", "2100-01-01T00:00:00.000Z"}}));
  Ask("equipItem", json::Object({{"itemId", racket}, {"deck", decks[4]->Id}}));
  EXPECT_FALSE(Loaded()->GetDecks()[decks[4]->Id]->Locked);
}

// The quest leads to the button "Best lineup", which puts on several cards at once.
TEST_F(ItemRoutesTest, EachCardThatTheBestLineupAddsCountsForItsQuest) {
  Ask("getPlayer", json::Object(), "playerHandler");
  json::Value quests = player->account->data["quests"], quest = quests["active"][0];
  quest.Set("templateId", "EquipNonStarterItem");
  quest.Set("parameters", json::Object());
  quest.Set("targetScore", 10);
  quest.Set("score", 0);
  quests.Set("active", json::Array({quest}));
  player->account->data.Set("quests", quests);

  const int32_t deck = cache->GetDecksByCharacter(champion)[1]->Id;
  std::vector<std::string> gear;
  for (const auto& [id, card] : configs.ItemsConfig->GetConfigs())
    if (id != racket && !card.IsStarterItem() && card.MetagameInfo.Type == ItemType::SHOES)
      gear.push_back(id);
  backend::Wallet(*player->account)
      .Grant(backend->GetServices(), json::Array({json::Object({{"id", gear[0]}, {"quantity", 1}})}));
  const auto scoreAfter = [&](const json::Value& cards) {
    Ask("copyCharacterDeck", json::Object({{"deck", deck}, {"itemIds", cards}}));
    return player->account->data["quests"]["active"][0]["score"].Int();
  };
  const std::string starter(DeckRules::StarterCard(ItemType::RACKET, *configs.ItemsConfig));
  EXPECT_EQ(scoreAfter(json::Array({racket, gear[0]})), 2);
  EXPECT_EQ(scoreAfter(json::Array({racket, gear[0]})), 2) << "the deck has them already";
  EXPECT_EQ(scoreAfter(json::Array({starter, gear[0]})), 2);
  EXPECT_EQ(scoreAfter(json::Array({racket, gear[0]})), 3);
}

TEST_F(ItemRoutesTest, OnlyTheStarsCardsPlayInFull) {
  backend::Wallet(*player->account).Add("trophies", 300);  // with fewer trophies, players can't choose a star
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
