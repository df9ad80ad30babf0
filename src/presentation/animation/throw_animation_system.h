#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
struct GameplayConfig;
}  // namespace match

namespace presentation {

// Plans the way of the tossed ball, from the hand to where the racket will meet it.
class ThrowAnimationSystem : public ecs::IExecuteSystem {
 public:
  ThrowAnimationSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _servers;
};

}  // namespace presentation
