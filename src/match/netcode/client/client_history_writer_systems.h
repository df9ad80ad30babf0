#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class HistoryEntity;

// The record of what the client predicted: the server's states are compared with it, and the inputs in it
// are simulated again when one differs.

// The local ball, whenever it begins a new flight.
class BallHistoryWriterSystem : public ecs::IExecuteSystem {
 public:
  explicit BallHistoryWriterSystem(Contexts& contexts);
  void Execute() override;

 private:
  const HistoryEntity* FindLatest(int32_t ballId) const;
  static bool KeepHistory(const HistoryEntity& latest, const GameEntity& ball);

  Contexts& _contexts;
  const ecs::Group<GameEntity> _localBalls;
};

// The local player at each tick with an input: the server answers those.
class PlayerHistoryWriterSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerHistoryWriterSystem(Contexts& contexts);
  void Execute() override;

 private:
  bool KeepHistory(const GameEntity& player) const;

  Contexts& _contexts;
  const ecs::Group<GameEntity> _localPlayers;
};

class ClientInputHistoryWriterSystem : public ecs::IExecuteSystem {
 public:
  explicit ClientInputHistoryWriterSystem(Contexts& contexts) : _contexts(contexts) {}
  void Execute() override;

 private:
  Contexts& _contexts;
};

}  // namespace match
