#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// The server computes each player's stroke anew from its swipe. Bots and replays bring finished strokes.
class CreateStrokeInfoFromStrokeSystem : public ecs::IExecuteSystem {
 public:
  explicit CreateStrokeInfoFromStrokeSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameStateEntity> _liveGames;
};

}  // namespace match
