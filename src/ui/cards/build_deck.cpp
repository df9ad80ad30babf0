#include "ui/cards/build_deck.h"

#include "metagame/model/items/item_config_collection.h"

namespace ui {

std::shared_ptr<metagame::Deck> BuildDeck(std::span<const match::PlayerItem> items,
                                          std::shared_ptr<const metagame::ItemConfigCollection> configs,
                                          metagame::Deck::Configuration configuration) {
  const auto deck = std::make_shared<metagame::Deck>(configs, std::move(configuration));
  std::set<metagame::ItemType> known;
  for (const match::PlayerItem& item : items) {
    if (!configs->HasItem(item.Id)) continue;  // of another version
    const metagame::ItemType type = configs->GetItemConfig(item.Id).MetagameInfo.Type;
    if (known.insert(type).second)
      deck->Items[type] = std::make_shared<metagame::PlayerItemInfo>(
          metagame::PlayerItemInfo{.ItemId = item.Id, .Level = item.Level});
  }
  return deck;
}

}  // namespace ui
