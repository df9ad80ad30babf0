#include "metagame/caches/inventory_cache.h"

#include <gtest/gtest.h>

namespace metagame {
namespace {

TEST(InventoryCache, TellsNewCardsFromMoreCopies) {
  struct Inventory : IPlayerInventoryCacheReadonly {
    std::map<std::string, PlayerItemInfo> items;
    const PlayerItemInfo* GetPlayerItemInfo(const std::string& itemId) const override {
      const auto found = items.find(itemId);
      return found == items.end() ? nullptr : &found->second;
    }
  } inventory;
  inventory.items["first"].CopiesOwned = 3;
  inventory.items["more"].CopiesOwned = 5;
  inventory.items["upgraded"] = {.CopiesOwned = 2, .Level = 1};
  const std::vector<BagItemPrize> cards{{"first", 3}, {"more", 2}, {"upgraded", 2}, {"unknown", 1}};
  EXPECT_EQ(GetNewAcquiredCardsOnAddedDeck(inventory, cards), (std::vector<BagItemPrize>{{"first", 3}}));
}

}  // namespace
}  // namespace metagame
