/*
 * Answers what a deck holds and which levels and attribute values players see for it, and makes
 * capped copies. The character's display level yields the cap for the other cards, GetItemLevel
 * applies it to one card without changing its record, and the attribute sums build on that. Cap
 * works differently: it takes its limit from the caller and writes the lowered levels into new
 * records.
 */
#include "metagame/model/items/deck.h"

#include "configuration/runtime_configuration.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/physics_aggregator.h"

namespace metagame {

Deck::Deck(std::shared_ptr<const ItemConfigCollection> itemsConfig, Configuration configuration)
    : Deck({}, std::move(itemsConfig), std::move(configuration)) {
  // Every type gets a record here, so operator[] finds each slot. A deck built from given cards
  // has only the slots that these fill.
  for (const core::EnumMember& type : core::Members<ItemType>())
    Items[static_cast<ItemType>(type.value)] = std::make_shared<PlayerItemInfo>();
  Boosters[BoosterType::ENERGY_DRINK] = {std::string(MetagameBoostersConfig::kEnergyDrinkBoosterId)};
}

const PlayerItemInfo* Deck::TryGetItemInfo(ItemType type) const {
  const auto item = Items.find(type);
  return item == Items.end() ? nullptr : item->second.get();
}

std::string_view Deck::CharacterItemId() const {
  const PlayerItemInfo* character = TryGetItemInfo(ItemType::CHARACTER);
  return character ? std::string_view(character->ItemId) : std::string_view();
}

bool Deck::HasItemEquipped(ItemType type) const {
  const PlayerItemInfo* item = TryGetItemInfo(type);
  return item && _itemsConfig->HasItem(item->ItemId);
}

std::vector<match::PlayerItem> Deck::EquippedItems() const {
  std::vector<match::PlayerItem> items;
  for (const auto& [type, item] : Items) items.push_back({item->ItemId, item->Level, type});
  return items;
}

std::vector<std::string> Deck::ItemIds() const {
  std::vector<std::string> ids;
  for (const auto& [type, item] : Items) ids.push_back(item->ItemId);
  return ids;
}

std::vector<std::string> Deck::EquippedItemsIds() const {
  std::vector<std::string> ids = ItemIds();
  // Works only while CHARACTER sorts before the other types, because the ids come in the order of
  // the map's keys.
  if (Items.contains(ItemType::CHARACTER)) ids.erase(ids.begin());
  return ids;
}

const ItemConfig& Deck::ConfigOf(const PlayerItemInfo& info) const {
  return _itemsConfig->GetItemConfig(info.ItemId);
}

// Needs a character slot, as at() throws without one. The same goes for the cap and the methods
// that ask for it while CappedByCharacterLevel is set.
int32_t Deck::GetCharDisplayLevel() const {
  const PlayerItemInfo& character = *Items.at(ItemType::CHARACTER);
  return ConfigOf(character).GetDisplayLevel(character.Level);
}

std::optional<int32_t> Deck::GetCharDisplayLevelCap() const {
  if (!CappedByCharacterLevel) return {};
  // If the character shows level 8 and the shift is 2, the other cards count up to level 10.
  return GetCharDisplayLevel() +
         _configuration->RemoteConfiguration().TrophiesPerChampionConfiguration.LevelCapShift;
}

ItemLevelResult Deck::GetItemLevel(const PlayerItemInfo& info, const ItemConfig& config,
                                   AttributeSelect select) const {
  const auto cap = GetCharDisplayLevelCap();
  if (!cap) return ItemLevelHelper::GetRaw(info, config, select);
  return ItemLevelHelper::CapLevelByDisplayValue(
      info, config, cap, select, 1,
      _configuration->RemoteConfiguration().TrophiesPerChampionConfiguration.UseStrictLevelCap);
}

bool Deck::HasItemCappedByCharacterEquipped() const {
  const auto cap = GetCharDisplayLevelCap();
  // The character is tested along with the rest, but can exceed the cap only if the shift is
  // negative.
  return cap && std::ranges::any_of(Items, [&](const auto& item) {
           return ConfigOf(*item.second).GetDisplayLevel(item.second->Level) > *cap;
         });
}

ItemAttributeHelper::Values Deck::GetDeckAttributesValues(const MetagameAttributesConfig& attributes,
                                                          AttributeSelect select) const {
  using namespace ItemAttributeHelper;
  // A string's values depend on the physics of the whole deck, so these must be ready before the
  // loop reaches it.
  const match::PhysicsAttributes physics = PhysicsAggregator(*_itemsConfig).AggregateItems(EquippedItems());
  Values sums{};
  for (const auto& [type, item] : Items) {
    const ItemConfig& config = ConfigOf(*item);
    const Values values =
        type == ItemType::CHARACTER ? GetItemAttributesValue(config, item->Level, attributes)
        : config.IsString()         ? GetConsumableAttributesValue(config, physics, attributes)
                                    : GetItemAttributesValue(GetItemLevel(*item, config, select), attributes);
    std::ranges::transform(sums, values, sums.begin(), std::plus());
  }
  return sums;
}

int32_t Deck::GetDeckPower(const MetagameAttributesConfig& attributes, AttributeSelect select) const {
  const auto values = GetDeckAttributesValues(attributes, select);
  // GetAttributeValue has already rounded each value to a whole number, so the cast has no
  // fraction to cut off.
  return static_cast<int32_t>(std::accumulate(values.begin(), values.end(), 0.f));
}

Deck Deck::Cap(std::optional<int32_t> displayLevelCap) const {
  Deck capped = *this;
  capped.Boosters.clear();
  capped.Capped = capped.SimulatedItems = capped.IsPersisted = false;
  // A missing cap, 0 and negative caps end here. The copy has lost its boosters and flags by now,
  // but still shares its card records.
  if (displayLevelCap.value_or(0) < 1) return capped;
  for (auto& [type, item] : capped.Items) {
    // Levels are written to a new record, because the old one belongs to the inventory and to
    // other decks. Changing it in place would lower the player's real card.
    auto lowered = std::make_shared<PlayerItemInfo>(*item);
    // Cards of a match may already play below their first level. GetCappedLevel would raise them to it.
    lowered->Level = std::min(item->Level, ConfigOf(*item).GetCappedLevel(item->Level, *displayLevelCap));
    lowered->LastDismissedGemBadgeLevel = -1;
    lowered->IsNewCard = false;
    lowered->SimulatedLevel = 0;
    // Becomes true only if a level really falls. A cap that no card exceeds leaves it false, even
    // if the source deck was itself capped.
    capped.Capped |= lowered->Level < item->Level;
    item = std::move(lowered);
  }
  return capped;
}

}  // namespace metagame
