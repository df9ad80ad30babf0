#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// A ball that will go out: the character lets it pass and looks on.
class FlyByVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit FlyByVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
};

}  // namespace presentation
