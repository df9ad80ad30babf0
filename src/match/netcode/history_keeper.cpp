#include "match/netcode/history_keeper.h"

#include "match/model/components/clock_component.h"
#include "match/model/components/history_keeper_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/netcode/messages/byte_writer.h"
#include "match/serializer/entity_network_serializer.h"
#include "match/simulation/systems/add_system.h"

namespace match {

void HistoryKeeper::CopyToClientEntities(int32_t playerId, const GameEntity& player) {
  _histories[playerId].Client.Keep(player);
}
void HistoryKeeper::CopyToServerEntities(int32_t playerId, const GameEntity& player) {
  _histories[playerId].Server.Keep(player);
}

void HistoryKeeper::Side::Keep(const GameEntity& player) {
  const int32_t tick = player.clock().Tick;
  LastTick = std::max(LastTick, tick);
  ByteWriter writer;
  EntityNetworkSerializer::Serialize(player, writer);
  Snapshots.try_emplace(tick, writer.ToArray());
}

std::vector<int32_t> HistoryKeeper::GetTrackedPlayerIds() const {
  std::vector<int32_t> ids;
  for (const auto& [id, history] : _histories) ids.push_back(id);
  return ids;
}

PlayerHistoryKeeperSystem::PlayerHistoryKeeperSystem(Contexts& contexts)
    : _players(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::Clockable, GameMatcher::HistoryKeep, GameMatcher::Player))),
      _keepers(contexts.game.GetGroup(GameMatcher::HistoryKeeper)) {}

void PlayerHistoryKeeperSystem::Execute() {
  for (const GameEntity& keeper : _keepers)
    for (const GameEntity& player : _players) {
      HistoryKeeper& history = *keeper.historyKeeper().Value;
      const int32_t id = player.player().Id;
      player.isLocal() ? history.CopyToClientEntities(id, player) : history.CopyToServerEntities(id, player);
    }
}

void RegisterHistoryKeeper(SystemRegistry& registry) { AddSystem<PlayerHistoryKeeperSystem>(registry); }

}  // namespace match
