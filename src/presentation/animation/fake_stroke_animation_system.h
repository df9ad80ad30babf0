#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
struct GameplayConfig;
}  // namespace match

namespace presentation {

// Swings at a ball before the match has confirmed the stroke. A real one takes over.
class FakeStrokeAnimationSystem : public ecs::IExecuteSystem {
 public:
  FakeStrokeAnimationSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _fakes, _strikers;
};

}  // namespace presentation
