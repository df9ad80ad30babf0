#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/netcode/messages/byte_reader.h"

namespace match {

class Contexts;
class GameEntity;

// For developers: every state of the players, tick by tick, as client and server had it. Only matches whose
// world holds a keeper, and players marked HistoryKeep, are recorded.
class HistoryKeeper {
 public:
  void CopyToClientEntities(int32_t playerId, const GameEntity& player);
  void CopyToServerEntities(int32_t playerId, const GameEntity& player);

  std::vector<int32_t> GetTrackedPlayerIds() const;
  // These fail for a player or tick that wasn't recorded.
  int32_t GetLastClientTick(int32_t playerId) const { return _histories.at(playerId).Client.LastTick; }
  int32_t GetLastServerTick(int32_t playerId) const { return _histories.at(playerId).Server.LastTick; }
  ByteReader GetClientEntityReader(int32_t playerId, int32_t tick) const {
    return ByteReader(_histories.at(playerId).Client.Snapshots.at(tick));
  }
  ByteReader GetServerEntityReader(int32_t playerId, int32_t tick) const {
    return ByteReader(_histories.at(playerId).Server.Snapshots.at(tick));
  }

 private:
  struct Side {
    void Keep(const GameEntity& player);

    int32_t LastTick = 0;
    std::map<int32_t, std::vector<uint8_t>> Snapshots;  // the first of each tick
  };
  struct PlayerHistory {
    Side Client, Server;
  };

  std::map<int32_t, PlayerHistory> _histories;
};

class PlayerHistoryKeeperSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerHistoryKeeperSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _keepers;
};

}  // namespace match
