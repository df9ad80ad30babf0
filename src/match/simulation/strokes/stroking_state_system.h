#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/stroke_type.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;
struct GameplayConfig;
struct StrokeInputComponent;

// Starts a player's swing by its stroke input, plans the tick when the racket meets the ball, and ends the
// swing.
class StrokingStateSystem : public ecs::IExecuteSystem {
 public:
  StrokingStateSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

  // The planned contact's kind with the strength of this shot.
  StrokeType GetStrokeType(core::Vector3 initialVelocity, const GameEntity& strokerEntity) const;

 private:
  void Swing(GameEntity& player, const StrokeInputComponent& input) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<InputEntity> _strokeInputs;
  const ecs::Group<GameEntity> _stroking;
};

}  // namespace match
