#include "match/assembly/matchmaking/player_attributes.h"

#include "metagame/model/items/physics_aggregator.h"
#include "metagame/model/metagame_config_collection.h"

namespace match {

AttributesWrapper CreateAttributes(const PlayerGameplayProfile& player,
                                   const metagame::MetagameConfigCollection& configs) {
  const auto attributes = metagame::PhysicsAggregator(*configs.ItemsConfig).Aggregate(player.EquippedItems);
  if (!player.IsBot()) return attributes;
  if (const json::Value* physics = configs.BotsConfig->GetBotSpec(player.BotSkill).Find("physics"))
    attributes.Physics->OverrideBotAttributes(*physics);
  return attributes;
}

}  // namespace match
