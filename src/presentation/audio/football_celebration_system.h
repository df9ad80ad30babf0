#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameStateEntity;
}  // namespace match

namespace presentation {

struct GameplayAudioObjects;

// The crowd celebrates a goal, one celebration at a time.
class FootballCelebrationSystem : public ecs::IExecuteSystem {
 public:
  FootballCelebrationSystem(match::Contexts& contexts, std::shared_ptr<const GameplayAudioObjects> sounds);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<const GameplayAudioObjects> _sounds;
  const ecs::Group<match::GameStateEntity> _points;
  double _over = 0;  // when the last celebration is
};

}  // namespace presentation
