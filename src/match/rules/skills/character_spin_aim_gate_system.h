#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// The aim decides what becomes of a spin that a player has won: short balls get backspin, long ones topspin.
class CharacterSpinAimGateSystem : public ecs::IExecuteSystem {
 public:
  explicit CharacterSpinAimGateSystem(Contexts& contexts);
  void Execute() override;

 private:
  void EvaluateAimGate(GameEntity& player, const GameStateEntity& gameState) const;
  std::optional<core::Vector3> GetTargetPosition(const GameEntity& player,
                                                 const GameStateEntity& gameState) const;

  Contexts& _contexts;
  const ecs::Group<GameEntity> _candidates;
  const ecs::Group<GameStateEntity> _gameStates;
};

}  // namespace match
