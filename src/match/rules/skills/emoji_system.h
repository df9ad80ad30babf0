#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Players show the emoji they have sent, for one step.
class EmojiSystem : public ecs::IExecuteSystem {
 public:
  explicit EmojiSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
