/*
 * Declares the system that sets the dust at the feet of the characters in `_players`, finding each
 * player's effects through `_contexts`.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Running feet raise dust.
class SmokeRunDisableSystem : public ecs::IExecuteSystem {
 public:
  explicit SmokeRunDisableSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
};

}  // namespace presentation
