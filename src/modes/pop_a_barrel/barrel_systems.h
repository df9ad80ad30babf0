#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;
}  // namespace match

namespace modes {

// Makes a bomb of every so manieth ball. It comes in a higher arc.
class PopABarrelBallLaunchSystem : public ecs::IExecuteSystem {
 public:
  PopABarrelBallLaunchSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  void Launch(match::GameStateEntity& match, match::GameEntity& machine);
  core::Vector3 BombVelocity(const match::GameStateEntity& match, match::GameEntity& machine) const;

  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _balls, _machines, _launches;
  const ecs::Group<match::GameStateEntity> _matches;
};

// Barrels take turns at their places: the next one comes some time after the last one broke.
class PopABarrelBarrelSpawnSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelBarrelSpawnSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  // False when no barrel has this place in the present interval.
  bool SpawnBarrel(match::GameEntity& barrel, match::GameStateEntity& match);

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _barrels;
  const ecs::Group<match::GameStateEntity> _matches;
};

}  // namespace modes
