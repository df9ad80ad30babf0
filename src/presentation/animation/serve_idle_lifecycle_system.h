#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Remembers since when a server has been standing still.
class ServeIdleLifecycleSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeIdleLifecycleSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _standing, _busy, _idle;
  const ecs::Group<match::GameStateEntity> _serveStarts;
};

}  // namespace presentation
