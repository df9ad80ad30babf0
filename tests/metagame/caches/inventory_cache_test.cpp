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
  inventory.items["more"].CopiesOwned = 2;
  inventory.items["used up"];
  const std::vector<BagItemPrize> cards{{"first", 3}, {"more", 2}, {"used up", 2}};
  EXPECT_EQ(GetNewAcquiredCardsOnAddedDeck(inventory, cards), (std::vector<BagItemPrize>{{"first", 3}}));
}

}  // namespace
}  // namespace metagame
