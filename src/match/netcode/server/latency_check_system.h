#pragma once

#include "engine/core/ref.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/netcode/messages/latency_level_message.h"

namespace match {

class Contexts;
class GameEntity;
class IMatchRelay;
class InputEntity;
class TimeoutEntity;
enum class Team : int32_t;
struct GameplayRemoteConfig;

// Tells everyone when a player lags, that is, when two thirds of the time in which his receive input must
// arrive are over, and when he has caught up.
class LatencyCheckSystem : public ecs::IExecuteSystem {
 public:
  LatencyCheckSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay,
                     const GameplayRemoteConfig& remoteConfig);
  void Execute() override;

 private:
  struct LaggingPlayer {
    int32_t Id;
    int32_t InputsToStabilize;
  };

  int32_t GetPlayerIdForTeam(Team team) const;
  void MarkLagging(int32_t playerId);
  void CountTimelyInput(int32_t playerId);
  void Send(LatencyLevel level, int32_t playerId);

  Contexts& _contexts;
  const core::Ref<IMatchRelay> _relay;
  const int32_t _toleranceTicks;
  std::vector<LaggingPlayer> _lagging;  // for the rest of the match: nobody is announced twice
  const ecs::Group<InputEntity> _receiveInputs;
  const ecs::Group<TimeoutEntity> _receiveTimeouts;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
