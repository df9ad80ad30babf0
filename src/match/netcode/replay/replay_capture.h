#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/replay_input_state.h"
#include "match/simulation/server/input_state_recorder.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// What a server records of a match besides the inputs. If the match's services have no ReplayCapture, it
// records neither.
struct ReplayCapture {
  bool Snapshots = false;
  bool InputStates = false;
};

// Takes a snapshot in the first step of each rally.
class ServerReplaySnapshotWriterSystem : public ecs::IExecuteSystem {
 public:
  explicit ServerReplaySnapshotWriterSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _rallies;
  int32_t _lastCapturedRally = -1;
};

// Keeps where everybody stood after each stroke, throw and move, to find out where a replay began to differ.
class ServerReplayInputStateRecorder final : public IInputStateRecorder {
 public:
  explicit ServerReplayInputStateRecorder(Contexts& contexts);
  void Record(InputMessageType inputType, int32_t ownerId) override;

 private:
  ReplayInputState Capture(InputMessageType inputType, int32_t ownerId) const;
  static core::Vector3 BallPosition(const GameEntity& ball, InputMessageType inputType, int32_t ownerId);

  Contexts& _contexts;
  const ecs::Group<GameEntity> _players, _balls;
};

}  // namespace match
