#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/netcode/server/latest_tick.h"
#include "match/netcode/server/server_input_config.h"

namespace match {

class Contexts;
class GameStateEntity;
class IMatchRelay;
struct Replay;
struct ReplayDivergenceStats;
struct WorldConstants;

// A replay is the recorded match run again on a server whose inputs come from the record, each one step after
// the tick at which it was recorded.

// Repeats the inputs that were approved.
class ServerReplayInputSystem : public ecs::IExecuteSystem {
 public:
  ServerReplayInputSystem(Contexts& contexts, std::shared_ptr<const Replay> replay)
      : _contexts(contexts), _latestTick(contexts, {}), _replay(std::move(replay)) {}
  void Execute() override;

 private:
  Contexts& _contexts;
  const LatestTick _latestTick;
  const std::shared_ptr<const Replay> _replay;
};

// Used instead of ServerReplayInputSystem: repeats the input messages as they arrived, so that the server
// judges them again.
class ServerReplayInputMessageSystem : public ecs::IExecuteSystem {
 public:
  ServerReplayInputMessageSystem(Contexts& contexts, std::shared_ptr<const Replay> replay,
                                 std::shared_ptr<IMatchRelay> server)
      : _contexts(contexts), _replay(std::move(replay)), _server(std::move(server)) {}
  void Execute() override;

 private:
  Contexts& _contexts;
  const std::shared_ptr<const Replay> _replay;
  const std::shared_ptr<IMatchRelay> _server;
};

// Puts the match back onto its recorded course at the start of each rally, and ends it after the last one.
// Without snapshots, a replay may diverge and wait for a stroke that never comes. It is then ended some time
// after the last recorded input.
class ServerReplaySnapshotApplySystem : public ecs::IExecuteSystem {
 public:
  ServerReplaySnapshotApplySystem(Contexts& contexts, std::shared_ptr<const Replay> replay,
                                  std::shared_ptr<const WorldConstants> world,
                                  std::shared_ptr<ReplayDivergenceStats> stats);
  void Execute() override;

 private:
  void Apply(int32_t rally);
  void AlignGlobalClock(int32_t recordedTick);
  void ForceRecordedOutcome();

  Contexts& _contexts;
  const std::shared_ptr<const Replay> _replay;
  const std::shared_ptr<const WorldConstants> _world;
  const std::shared_ptr<ReplayDivergenceStats> _stats;
  const ecs::Group<GameStateEntity> _rallies, _scores, _ended;
  int32_t _maxRecordedRally = -1;
  int32_t _lastRecordedTick = 0;
  int32_t _lastSeenRally = -1;
  bool _outcomeForced = false;
};

}  // namespace match
