/*
 * Declares a system that gives characters' animations their speed on each run, from the stroke
 * under way or else from the player's pace.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Fast characters strike faster.
class CharacterAnimationSpeedSystem : public ecs::IExecuteSystem {
 public:
  explicit CharacterAnimationSpeedSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
};

}  // namespace presentation
