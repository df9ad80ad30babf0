#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/config/gameplay_config.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Once the local player has swiped, his aim disc shows what of it lies outside the lines ...
class LocalPlayerRandomPolarNetInboundsSystem : public ecs::IExecuteSystem {
 public:
  explicit LocalPlayerRandomPolarNetInboundsSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
  const ecs::Group<match::GameStateEntity> _freeKicks;
};

// ... what the net takes away ...
class LocalPlayerTrajectoryTargetNetPositionSystem : public ecs::IExecuteSystem {
 public:
  LocalPlayerTrajectoryTargetNetPositionSystem(match::Contexts& contexts,
                                               std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  void Project(const match::GameEntity& striker, const match::GameStateEntity& court,
               const match::GameStateEntity& area);
  bool ClearsNet(const match::GameEntity& striker, const match::GameStateEntity& court) const;

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _strikers, _savedStrokes;
  const ecs::Group<match::GameStateEntity> _courts;
};

// ... and, as the racket meets the ball, where that will land.
class LocalPlayerErrorVisualTargetPositionSystem : public ecs::IExecuteSystem {
 public:
  LocalPlayerErrorVisualTargetPositionSystem(match::Contexts& contexts,
                                             std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _balls, _savedStrokes, _strikers, _stroked, _waiting;
};

}  // namespace presentation
