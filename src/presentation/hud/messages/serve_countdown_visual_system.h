#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Counts the last seconds of the serve clock over the player who serves. It ends two seconds early, so that
// whoever heeds it serves in time.
class ServeCountdownVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeCountdownVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _countdowns;
  const ecs::Group<match::GameStateEntity> _serves;
};

}  // namespace presentation
