/*
 * Checks how a deck caps the levels of its cards and how the character's level limits what the
 * other cards add to its power. DeckAt fills a deck from the shipped configurations so that its
 * upgradable cards show one common level; the tests then change single cards and compare display
 * levels and power.
 */
#include "metagame/model/items/deck.h"

#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"

namespace metagame {
namespace {

const MetagameConfigCollection& Shipped() {
  static const MetagameConfigCollection documents = MetagameConfigCollection::Offline();
  return documents;
}

// Returns a deck with an upgradable card of each type, all shown to players at this level.
Deck DeckAt(int32_t displayLevel) {
  Deck deck(Shipped().ItemsConfig, std::make_shared<configuration::ReleaseRuntimeConfiguration>());
  for (const auto& [type, card] : deck.Items) {
    const auto& cards = Shipped().ItemsConfig->GetAllItemsOfType(type);
    // The result is dereferenced directly, so each type in the deck needs a string or a card that
    // isn't a starter item.
    const ItemConfig& config = **std::ranges::find_if(
        cards, [](const ItemConfig* item) { return item->IsString() || !item->IsStarterItem(); });
    card->ItemId = config.Id;
    // The shown level is the base level plus the card's own, so a card with base level 6 gets
    // level 1 to show 7.
    card->Level = config.IsString() ? 0 : displayLevel - config.MetagameInfo.BaseLevel;
  }
  return deck;
}

TEST(DeckTest, ACapLowersCopiesOfTheCards) {
  Deck deck = DeckAt(7);
  deck.Name = "mine";
  const Deck capped = deck.Cap(5);
  EXPECT_TRUE(capped.Capped);
  EXPECT_EQ(capped.Name, "mine");
  EXPECT_EQ(capped.GetCharDisplayLevel(), 5);
  // The original still shows 7, so Cap has to copy the cards themselves and not just the pointers
  // to them.
  EXPECT_EQ(deck.GetCharDisplayLevel(), 7);
  // A cap equal to the shown level lowers nothing and doesn't count as capping.
  EXPECT_FALSE(deck.Cap(7).Capped);
  // 0 stands for no cap at all, not for a cap at level 0.
  EXPECT_EQ(deck.Cap(0)[ItemType::RACKET], deck[ItemType::RACKET]);

  deck[ItemType::RACKET]->Level = -2;  // in matches, cards may play below their first level
  EXPECT_EQ(deck.Cap(7)[ItemType::RACKET]->Level, -2);
}

TEST(DeckTest, CardsCountLittleMoreThanTheirCharacter) {
  const MetagameAttributesConfig& attributes = *Shipped().AttributesConfig;
  Deck deck = DeckAt(9);
  // The character now shows 4 and the other upgradable cards 9. The cap expected below is 6, two
  // levels above the character.
  deck[ItemType::CHARACTER]->Level -= 5;
  const int32_t power = deck.GetDeckPower(attributes);
  EXPECT_FALSE(deck.HasItemCappedByCharacterEquipped());
  // The flag alone turns the cap on; no card's own level changes.
  deck.CappedByCharacterLevel = true;
  EXPECT_TRUE(deck.HasItemCappedByCharacterEquipped());
  EXPECT_EQ(deck.GetCharDisplayLevelCap(), 6);
  EXPECT_LT(deck.GetDeckPower(attributes), power);

  // With equal characters, cards showing 9 but capped at 6 must count exactly as much as cards
  // that show 6.
  Deck lower = DeckAt(6);
  lower[ItemType::CHARACTER]->Level = deck[ItemType::CHARACTER]->Level;
  const auto gear = [&](const Deck& deck) {  // leaves out the string, which adds a share of the deck's power
    Deck withoutString = deck;
    withoutString.Items.erase(ItemType::STRING);
    return withoutString.GetDeckPower(attributes);
  };
  EXPECT_EQ(gear(deck), gear(lower));
  EXPECT_GT(deck.GetDeckPower(attributes, AttributeSelect::Maxed), 0);
}

}  // namespace
}  // namespace metagame
