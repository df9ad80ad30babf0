#pragma once

#include "match/ecs/reactive_system.h"
#include "match/model/game_state_entity.h"

namespace match {

class Contexts;
class GameEntity;

// Counts each player's strokes and those of the whole rally: one whenever the ball changes hands.
class StrokeCounterSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeCounterSystem(Contexts& contexts);
  void Execute() override;

 private:
  bool OwnsStrokedBall(int32_t playerId) const;
  void CountRallyStroke() const;

  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameEntity> _rallies;
};

// Starts to count anew with every serve.
class StrokeCounterResetSystem : public ecs::ReactiveSystem<GameStateEntity> {
 public:
  explicit StrokeCounterResetSystem(Contexts& contexts);

 private:
  bool Filter(GameStateEntity& state) override;
  void ExecuteOn(const std::vector<GameStateEntity*>& states) override;
  bool OwnsBall(int32_t playerId) const;

  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameEntity> _rallies;
};

// Keeps the count of a rally that has ended.
class PreviousRallyStrokeCounterSystem : public ecs::ReactiveSystem<GameStateEntity> {
 public:
  explicit PreviousRallyStrokeCounterSystem(Contexts& contexts);

 private:
  bool Filter(GameStateEntity& state) override;
  void ExecuteOn(const std::vector<GameStateEntity*>& states) override;

  const ecs::Group<GameEntity> _rallies;
};

}  // namespace match
