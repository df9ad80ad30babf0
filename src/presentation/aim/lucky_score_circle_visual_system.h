#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// A ball saved by its striker's luck shows a lucky disc where it lands.
class LuckyScoreCircleVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit LuckyScoreCircleVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
};

}  // namespace presentation
