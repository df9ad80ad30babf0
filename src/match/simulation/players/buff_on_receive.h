#pragma once

#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/stroke_type.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;
struct GameplayConfig;

// Base of systems for skills that act when a player is about to receive the opponent's ball.
class BuffOnReceive : public ecs::OccasionalSystem {
 public:
  BuffOnReceive(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() final;

 protected:
  virtual void Act(GameEntity& player, StrokeType against) const = 0;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;

 private:
  const ecs::Group<InputEntity> _receiveInputs;
};

}  // namespace match
