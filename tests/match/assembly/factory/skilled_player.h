#pragma once

#include "match/assembly/data/player_gameplay_profile.h"
#include "metagame/model/items/physics_aggregator.h"
#include "metagame/model/metagame_config_collection.h"

namespace match::testing {

// Gives a player the best equipment and the skills of all characters together. Spin and catching are set by
// hand, because no shipped item has them.
inline void EquipWithEverySkill(PlayerGameplayProfile& player) {
  static const auto all = metagame::MetagameConfigCollection::Offline().ItemsConfig;
  const metagame::ItemConfigCollection& items = *all;
  for (const ItemType type : {ItemType::CHARACTER, ItemType::RACKET, ItemType::SHOES, ItemType::GRIP,
                              ItemType::WRISTBAND, ItemType::TRAINER, ItemType::WORKOUT, ItemType::STRING}) {
    const auto card =
        std::ranges::find_if(items.GetAllItemsOfType(type), [](const metagame::ItemConfig* item) {
          return item->MetagameInfo.HasUpgrades() || !item->Skills.Counters.empty();
        });
    player.EquippedItems.push_back({(*card)->Id, 0, type});
  }
  player.EquippedItems[0].Level = 10;
  player.AttributesWrapper = metagame::PhysicsAggregator(items).Aggregate(player.EquippedItems);
  for (const metagame::ItemConfig* character : items.GetAllItemsOfType(ItemType::CHARACTER)) {
    CharacterSkillsAttributes& skills = *player.AttributesWrapper.CharacterSkills;
    const CharacterSkillsAttributes& more = character->Skills;
    if (skills.Counters.empty()) skills.Counters = more.Counters;
    if (!skills.CriticalBuff.Displayable()) skills.CriticalBuff = more.CriticalBuff;
    if (!skills.StaminaFreeze.Displayable()) skills.StaminaFreeze = more.StaminaFreeze;
    if (!skills.StartingStrokes.Displayable()) skills.StartingStrokes = more.StartingStrokes;
    if (!skills.Lucky.Displayable()) skills.Lucky = more.Lucky;
  }
  SpinAttributes& spin = player.AttributesWrapper.CharacterSkills->Spin;
  spin.SpinChance = 0.7f;
  spin.TopspinBounceHeightFactor = 1.3f;
  spin.BackspinBounceSpeedFactor = 0.7f;
  player.AttributesWrapper.StringSkills->LongCatch.SetMaxSpeed({1.6f, 1.3f});
  player.AttributesWrapper.StringSkills->QuickCatch.SetUnableToSwing({0.3f, 0.5f});
}

}  // namespace match::testing
