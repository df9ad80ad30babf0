#pragma once

#include "match/model/player_item.h"
#include "match/simulation/config/attributes_wrapper.h"

namespace metagame {

class ItemConfigCollection;

// What a lineup makes of its player. Strings come after the cards whose stamina they multiply.
class PhysicsAggregator {
 public:
  using Items = std::span<const match::PlayerItem>;

  explicit PhysicsAggregator(const ItemConfigCollection& itemConfigs) : _itemConfigs(itemConfigs) {}

  match::AttributesWrapper Aggregate(Items items) const;  // all four of these, for one player

  match::PhysicsAttributes AggregateItems(Items items) const;
  match::DeckDependentAttributes GetDeckDependentAttributes(Items items) const;
  match::SkillsAttributes GetStringSkillsAttributes(Items items) const;
  match::CharacterSkillsAttributes GetCharacterSkillsAttribute(Items items) const;

 private:
  const ItemConfigCollection& _itemConfigs;
};

}  // namespace metagame
