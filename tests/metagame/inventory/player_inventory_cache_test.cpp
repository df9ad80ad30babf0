/*
 * Checks the player's cards and decks: loading, levels, new cards, equipping, favourites and
 * strings. The config is put together from the game's content files, with one character turned
 * into a second form of another. The inventory and the decks point to the same card objects, so a
 * change to a card shows in both. Most tests begin with Load, after which a deck's index is also
 * its position in the document.
 */
#include "metagame/inventory/player_inventory_cache.h"

#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "metagame/fake_caches.h"
#include "metagame/model/metagame_config_collection.h"

namespace metagame {
namespace {

// Three characters, the last one being another form of the first.
class PlayerInventoryCacheTest : public ::testing::Test {
 protected:
  PlayerInventoryCacheTest() {
    json::Value items = json::Object();
    for (const char* name :
         {"characters", "racquets", "shoes", "grips", "coaches", "trainers", "exercises", "strings"}) {
      // The path is relative, so the tests need a working directory that contains content. Linked
      // items are left out, which makes the form built below the only one.
      const json::Value document = json::ParseFile("content/metagame/" + std::string(name) + ".json");
      for (const json::Member& item : document.Members())
        if (!item.value["metagame"].Contains("linkedTo")) items.Set(item.key, item.value);
    }
    // Read before UpdateConfig, while the config still has its own second forms and IsSecondary
    // can leave them out.
    for (const ItemConfig* character : documents.ItemsConfig->GetAllItemsOfType(ItemType::CHARACTER))
      if (!documents.ItemsConfig->IsSecondary(character->Id)) characters.push_back(character->Id);
    for (const char* string : {"cheap", "dear"})
      items.Set(string, items[ItemConfigCollection::ROOKIE_STRING_ID]);
    json::Value form = items[characters[2]], metagame = form["metagame"];
    // The link is set in the nested object, which then goes back into the form, and the form back
    // into items.
    metagame.Set("linkedTo", characters[0]);
    form.Set("metagame", metagame);
    items.Set(characters[2], form);
    documents.ItemsConfig->UpdateConfig(json::Object({{"hash", "h"}, {"content", items}}));
    // Together these give a character two ordinary decks and a third one that needs a
    // subscription.
    documents.PlayerConfig->InitialDecksQty = 2;
    documents.PlayerConfig->MaxFavoriteItems = 2;
    documents.PremiumConfig->ExtraDecksQty = 1;
    racket = documents.ItemsConfig->GetStarterItemByType(ItemType::RACKET).Id;
    // The loop doesn't stop at the first match, so the last racket that isn't a starter item is
    // taken.
    for (const ItemConfig* item : documents.ItemsConfig->GetAllItemsOfType(ItemType::RACKET))
      if (!item->IsStarterItem()) betterRacket = item->Id;
    cache = std::make_unique<PlayerInventoryCache>(
        documents, premium, std::make_shared<configuration::ReleaseRuntimeConfiguration>());
  }

  // Equipped is false even for cards that a deck uses, because the tests expect the cache to work
  // it out from the active deck.
  static json::Value Card(int32_t copies, int32_t level = 0) {
    return json::Object({{"quantity", copies}, {"level", level}, {"equipped", false}, {"new", false}});
  }
  // The deck at position 0 is the equipped one, so it is active after loading.
  json::Value Deck(int32_t position, const std::string& character, const std::string& racketId) {
    return json::Object({{"position", position},
                         {"equipped", position == 0},
                         {"character", character},
                         {"racquet", racketId},
                         {"skin", "00000000-0000-0000-0000-000000000000"}});
  }
  json::Value Document(json::Value items, json::Value decks) {
    return json::Object({{"items", std::move(items)},
                         {"decks", std::move(decks)},
                         {"skins", json::Array()},
                         {"lastSkins", json::Object()}});
  }
  // Loads both forms of a character with two decks each, and one racket.
  void Load() {
    // The second form is stored without copies and at level 0. The first has 3 copies and level 1,
    // and these have to apply to both.
    cache->UpdateCache(
        Document(json::Object({{characters[0], Card(3, 1)}, {characters[2], Card(0)}, {racket, Card(1)}}),
                 json::Array({Deck(0, characters[0], racket), Deck(1, characters[0], racket),
                              Deck(2, characters[2], racket), Deck(3, characters[2], racket)})));
  }

  MetagameConfigCollection documents = MetagameConfigCollection::Offline();
  std::vector<std::string> characters;
  std::string racket, betterRacket;
  std::shared_ptr<FakePremium> premium = std::make_shared<FakePremium>();
  std::unique_ptr<PlayerInventoryCache> cache;
};

TEST_F(PlayerInventoryCacheTest, ADocumentReplacesAllOrNothing) {
  // Before any document there are already 2 + 1 decks.
  EXPECT_EQ(cache->GetDecks().size(), 3);
  Load();
  ASSERT_EQ(cache->GetDecks().size(), 4);
  // Compares the pointers: the deck holds the inventory's own card and not a copy of it.
  EXPECT_EQ(cache->GetDecks()[0]->operator[](ItemType::RACKET), cache->Inventory().at(racket));

  json::Value broken = Document(json::Object({{betterRacket, Card(1)}}), json::Array());
  // One required key is gone, so the load throws, and the valid rest of the document must not take
  // effect either.
  broken.Remove("lastSkins");
  EXPECT_THROW(cache->UpdateCache(broken), core::Error);
  EXPECT_TRUE(cache->HasItem(racket));
  EXPECT_EQ(cache->GetDecks().size(), 4);

  // The deck names a racket that the player doesn't own. It keeps its former racket, with the new record.
  cache->UpdateCache(
      Document(json::Object({{characters[0], Card(3)}, {racket, Card(9)}, {"unknown", Card(1)}}),
               json::Array({Deck(0, characters[0], betterRacket)})));
  EXPECT_EQ(cache->GetDecks().size(), 1);
  EXPECT_EQ(cache->ActiveDeck()[ItemType::RACKET]->CopiesOwned, 9);
  EXPECT_FALSE(cache->HasItem("unknown"));
}

TEST_F(PlayerInventoryCacheTest, BothFormsHaveTheCopiesAndTheLevelOfTheFirst) {
  Load();
  EXPECT_EQ(cache->GetPlayerItemInfo(characters[2])->Level, 1);
  // Both calls name the second form but work on the shared copies: 3 + 100 = 103, less what the
  // step from level 1 to 2 costs.
  cache->EarnItem(characters[2], 100);
  cache->UpgradeItem(characters[2]);
  // Deck 0 holds the first form and deck 2 the second.
  for (const int32_t deck : {0, 2}) {
    const auto& card = cache->GetDecks()[deck]->Items.at(ItemType::CHARACTER);
    EXPECT_EQ(card->Level, 2);
    EXPECT_EQ(card->CopiesOwned, 103 - cache->GetAllCharacters()[0]->MetagameInfo.GetCopiesForNextLevel(1));
  }
  // Two forms of one character count once.
  EXPECT_EQ(cache->CharacterUnlockedCount(), 1);

  // Decks 2 and 3 belong to the second form, so this one has tab index 1. Equipping it also makes
  // the second form the preferred one.
  cache->EquipDeck(3);
  EXPECT_TRUE(cache->GetPlayerItemInfo(characters[2])->Equipped);
  EXPECT_FALSE(cache->GetPlayerItemInfo(characters[0])->Equipped);
  EXPECT_EQ(cache->GetPreferredForm(characters[0]), characters[2]);
  EXPECT_EQ(cache->GetSelectedDeckAndTabIndex(characters[0]).second, 1);
  // The first form has decks 0 and 1 but no 7. It still gets a deck, here the one with id 1.
  EXPECT_EQ(cache->TryResolveFormDeck(characters[0], 7)->Id, 1);
  const auto states = cache->BuildCharacterItemStateMap(cache->ActiveDeck());
  // Both forms share one entry under the first form's id, which shows the form that is equipped.
  EXPECT_EQ(states.size(), characters.size() - 1);
  EXPECT_EQ(states.at(characters[0]).VisualId(), characters[2]);
  EXPECT_TRUE(states.at(characters[0]).Equipped());
}

TEST_F(PlayerInventoryCacheTest, NewCharactersGetDecksOnceTheBagHasShownThem) {
  Load();
  std::string unlocked;
  // Joins the ids into one text, so the check below covers their order as well.
  const core::Connection listener = cache->ItemUnlocked.Add([&](const std::string& id) { unlocked += id; });
  // While events are held, earned cards are neither announced nor given decks. The release does
  // both, and announces the cards in the order in which they were earned.
  cache->HoldItemUnlockedEvents();
  cache->EarnItem(characters[1], 1);
  cache->EarnItem(betterRacket, 1);
  EXPECT_EQ(unlocked, "");
  EXPECT_TRUE(cache->GetDecksByCharacter(characters[1]).empty());
  cache->ReleaseItemUnlockedEvents();
  EXPECT_EQ(unlocked, characters[1] + betterRacket);
  EXPECT_EQ(cache->GetNewCardsCount(), 2);

  const auto decks = cache->GetDecksByCharacter(characters[1]);
  ASSERT_EQ(decks.size(), 3);
  // New decks begin with the starter racket, although a better one has been earned by then.
  EXPECT_EQ((*decks[0])[ItemType::RACKET], cache->Inventory().at(racket));
  EXPECT_FALSE(decks[1]->Locked);
  EXPECT_TRUE(decks[2]->Locked);
  EXPECT_TRUE(cache->CharacterRequiresDeckToPersist(characters[1]));
  // Setting the field tells nobody, so the observers have to be notified by hand. The decks
  // fetched above are the cache's own and unlock without being fetched again.
  premium->isActive = true;
  premium->NotifyObservers();
  EXPECT_FALSE(decks[2]->Locked);
}

TEST_F(PlayerInventoryCacheTest, EquippingTakesTheOldCardOut) {
  Load();
  cache->EarnItem(betterRacket, 1);
  // The player owns a better racket but still plays with the starter one. Equipping the better one
  // ends the reason for the popup.
  EXPECT_TRUE(cache->ShouldShowStartItemEquippedPopup(false));
  cache->EquipItem(betterRacket);
  EXPECT_FALSE(cache->ShouldShowStartItemEquippedPopup(false));
  EXPECT_TRUE(cache->GetPlayerItemInfo(betterRacket)->Equipped);
  EXPECT_FALSE(cache->GetPlayerItemInfo(racket)->Equipped);
  EXPECT_EQ(cache->ActiveDeck()[ItemType::RACKET]->ItemId, betterRacket);
}

TEST_F(PlayerInventoryCacheTest, TheOldestFavouriteMakesRoom) {
  Load();
  cache->EarnItem(betterRacket, 1);
  // There is room for two, so the third mark pushes one out, and the newest has to stay.
  for (const std::string& id : {characters[0], racket, betterRacket}) cache->MarkItemFavorite(id);
  EXPECT_EQ(cache->GetFavorites().size(), 2);
  EXPECT_TRUE(cache->GetPlayerItemInfo(betterRacket)->IsFavorite());
}

TEST_F(PlayerInventoryCacheTest, TheDearestStringReplacesTheUsualOne) {
  const std::string usual(ItemConfigCollection::ROOKIE_STRING_ID);
  cache->UpdateCache(
      Document(json::Object({{usual, Card(0)}, {"cheap", Card(2)}, {"dear", Card(2)}}), json::Array()));
  // The prices come from the caller: 20 for dear and 10 for anything else, the usual string
  // included.
  const auto price = [](const std::string& id) { return std::optional(id == "dear" ? 20 : 10); };
  EXPECT_EQ(cache->GetReplacementString(price)->ItemId, "dear");
  // A single copy of the usual string is enough for it to be chosen again, although dear costs
  // more.
  cache->AddItemAmount(usual, 1);
  EXPECT_EQ(cache->GetReplacementString(price)->ItemId, usual);
  // Three matches with two copies stop at 0 and don't go below.
  for (int match = 0; match < 3; ++match) cache->UseString("dear");
  EXPECT_EQ(cache->GetPlayerItemInfo("dear")->CopiesOwned, 0);

  // With the shipped configuration the usual string isn't used up, so 5 copies are still 5 after a
  // match.
  PlayerInventoryCache unlimited(documents, premium,
                                 configuration::ShippedConfiguration(core::Folders::Content()));
  unlimited.UpdateCache(Document(json::Object({{usual, Card(5)}}), json::Array()));
  unlimited.UseString(usual);
  EXPECT_EQ(unlimited.GetPlayerItemInfo(usual)->CopiesOwned, 5);
}

}  // namespace
}  // namespace metagame
