#include "ui/screens/cards/player_cards.h"

#include "engine/core/engine_test.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

using metagame::ItemType;

struct PlayerCardsTest : core::EngineTest {
  const std::shared_ptr<ClientServices> services = SampleServices("new_player");
  metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
};

TEST_F(PlayerCardsTest, CardsShowWhatTheirPlayerHas) {
  const metagame::ItemConfig& racket = *items.GetAllItemsOfType(ItemType::RACKET)[1];
  const int32_t before = inventory.GetCopiesOwned(racket.Id);
  inventory.EarnItem(racket.Id, 500);
  inventory.UpgradeItem(racket.Id);
  const ItemCardInfo card = PlayerCard(services, racket.Id);
  EXPECT_EQ(card.Level, racket.GetDisplayLevel(1));
  EXPECT_EQ(card.CopiesOwned, before + 500 - racket.MetagameInfo.GetCopiesForNextLevel(0));
  EXPECT_EQ(card.CopiesForUpgrade, racket.MetagameInfo.GetCopiesForNextLevel(1));
  EXPECT_FALSE(card.Attributes.empty());
  EXPECT_FALSE(card.Trophies);

  // In a lineup, the champion's level limits the card's.
  inventory.EquipItem(items.GetAllItemsOfType(ItemType::CHARACTER)[0]->Id);
  inventory.EquipItem(racket.Id);
  metagame::Deck& deck = inventory.ActiveDeck();
  EXPECT_FALSE(DeckCard(services, deck, ItemType::RACKET).LevelCapByCharacter);
  deck.CappedByCharacterLevel = true;
  EXPECT_EQ(DeckCard(services, deck, ItemType::RACKET).LevelCapByCharacter, deck.GetCharDisplayLevelCap());
  EXPECT_TRUE(PlayerCard(services, racket.Id).IsEquipped);
}

TEST_F(PlayerCardsTest, OnlyChampionsOutsideOfLineupsChangeTheirForm) {
  const auto& champions = items.GetAllItemsOfType(ItemType::CHARACTER);
  const std::string& second =
      (*std::ranges::find_if(champions, [&](const auto* one) { return items.IsSecondary(one->Id); }))->Id;
  metagame::Deck deck = inventory.ActiveDeck();
  deck.Items[ItemType::CHARACTER] =
      std::make_shared<metagame::PlayerItemInfo>(metagame::PlayerItemInfo{.ItemId = second});
  EXPECT_TRUE(PlayerCard(services, second).Forms);
  EXPECT_FALSE(DeckCard(services, deck, ItemType::CHARACTER).Forms);
}

}  // namespace
}  // namespace ui
