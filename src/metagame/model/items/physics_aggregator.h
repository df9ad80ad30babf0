#pragma once

#include "match/model/player_item.h"
#include "match/simulation/config/attributes_wrapper.h"

namespace metagame {

class ItemConfigCollection;

// Combines the cards of a lineup into a player's attributes. Strings must come last, as they multiply the
// stamina of the cards before them.
class PhysicsAggregator {
 public:
  using Items = std::span<const match::PlayerItem>;

  explicit PhysicsAggregator(const ItemConfigCollection& itemConfigs) : _itemConfigs(itemConfigs) {}

  match::AttributesWrapper Aggregate(Items items) const;  // all four of the results below, for one player

  match::PhysicsAttributes AggregateItems(Items items) const;
  match::DeckDependentAttributes GetDeckDependentAttributes(Items items) const;
  match::SkillsAttributes GetStringSkillsAttributes(Items items) const;
  match::CharacterSkillsAttributes GetCharacterSkillsAttribute(Items items) const;

 private:
  const ItemConfigCollection& _itemConfigs;
};

}  // namespace metagame
