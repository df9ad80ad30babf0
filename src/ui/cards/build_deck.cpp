/*
 * Rebuilds a deck from the cards in a match profile and works out a player's attributes. The deck
 * is built for bots too, before the source of the attributes is chosen, because it also tells
 * whether there is a character card to go by. Both the filter for known cards and the finished
 * deck use the same item configs.
 */
#include "ui/cards/build_deck.h"

#include "match/assembly/data/player_gameplay_profile.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/item_level.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/cards/item_attribute_factory.h"

namespace ui {

std::shared_ptr<metagame::Deck> BuildDeck(std::span<const match::PlayerItem> items,
                                          std::shared_ptr<const metagame::ItemConfigCollection> configs,
                                          metagame::Deck::Configuration configuration) {
  // Copies configs instead of moving it, because the loop still needs it.
  const auto deck = std::make_shared<metagame::Deck>(configs, std::move(configuration));
  std::set<metagame::ItemType> known;
  for (const match::PlayerItem& item : items) {
    if (!configs->HasItem(item.Id)) continue;  // unknown to this version
    const metagame::ItemType type = configs->GetItemConfig(item.Id).MetagameInfo.Type;
    // The first card of a type wins: with levels 3 and 5 of one type, in this order, 3 stays.
    if (known.insert(type).second)
      deck->Items[type] = std::make_shared<metagame::PlayerItemInfo>(
          metagame::PlayerItemInfo{.ItemId = item.Id, .Level = item.Level});
  }
  return deck;
}

ItemAttributes GetMatchAttributes(const match::PlayerGameplayProfile& player,
                                  const metagame::MetagameConfigCollection& configs,
                                  metagame::Deck::Configuration configuration, int32_t levelCap) {
  const auto deck = BuildDeck(player.EquippedItems, configs.ItemsConfig, std::move(configuration));
  // Also true if the profile has a character card that BuildDeck left out as unknown.
  const bool playsWithoutCards = !deck->HasItemEquipped(metagame::ItemType::CHARACTER);
  // Such a player's Physics must be set, as it is dereferenced unchecked.
  if (player.IsBot() || playsWithoutCards)
    return GetDeckAttributes(*player.AttributesWrapper.Physics, configs.AttributesConfig);
  return GetDeckAttributes(deck->Cap(levelCap), configs.AttributesConfig, metagame::AttributeSelect::Regular);
}

}  // namespace ui
