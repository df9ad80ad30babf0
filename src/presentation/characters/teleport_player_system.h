#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Places a player's figure where somebody wants it at once: whoever adds a TeleportVisual to him.
class TeleportPlayerSystem : public ecs::IExecuteSystem {
 public:
  explicit TeleportPlayerSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _players;
};

}  // namespace presentation
