/*
 * Declares the systems that size the aim discs, three for the phases of the local player's stroke
 * and one for remote players. Each keeps its entity groups as members and works through them in
 * Execute. None has a field for the size it last set, so the result follows from the entities, the
 * config and, while aiming, the throttle.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/config/gameplay_config.h"

namespace match {
class Contexts;
class GameEntity;
class InputEntity;
}  // namespace match

namespace presentation {

// A forward declaration is enough, as the throttle is named here only inside a shared_ptr.
class InputThrottle;

// The aim disc is as large as the error of the coming stroke. That depends on the ball, and on the swipe's
// speed: first of the swipe under way ...
class LocalPlayerTrajectoryTargetNetAimingVisualSizeSystem : public ecs::IExecuteSystem {
 public:
  LocalPlayerTrajectoryTargetNetAimingVisualSizeSystem(match::Contexts& contexts,
                                                       std::shared_ptr<const match::GameplayConfig> config,
                                                       std::shared_ptr<const InputThrottle> throttle);
  void Execute() override;

 private:
  // Must outlive the system, which holds only a reference.
  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const std::shared_ptr<const InputThrottle> _throttle;
  const ecs::Group<match::GameEntity> _balls, _receivers;
};

// ... then of the stroke that came of it.
class LocalPlayerTrajectoryTargetNetStrokingVisualSizeSystem : public ecs::IExecuteSystem {
 public:
  LocalPlayerTrajectoryTargetNetStrokingVisualSizeSystem(match::Contexts& contexts,
                                                         std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  // Takes an id and a speed instead of an entity, so that stroke inputs and saved strokes, which
  // are different entity types, can share it.
  void SetVisualSize(int32_t playerId, float swipeNormalizedSpeed);

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _balls, _savedStrokes;
  const ecs::Group<match::InputEntity> _strokes;
};

// Before any swipe only the ball counts.
class LocalPlayerTrajectoryTargetNetPendingStrokeVisualSizeSystem : public ecs::IExecuteSystem {
 public:
  LocalPlayerTrajectoryTargetNetPendingStrokeVisualSizeSystem(
      match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  // _savedStrokes, like _strokes below, is only checked for being empty; a stroke in either
  // suspends this system.
  const ecs::Group<match::GameEntity> _balls, _waiting, _savedStrokes;
  const ecs::Group<match::InputEntity> _strokes;
};

// Uses the ball's scores and the player's buffs, but no swipe speed.
class RemotePlayerTrajectoryTargetVisualSizeSystem : public ecs::IExecuteSystem {
 public:
  RemotePlayerTrajectoryTargetVisualSizeSystem(match::Contexts& contexts,
                                               std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  void SetErrorVisualSize(const match::GameEntity& player, const match::GameEntity& ball);

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _balls, _pending, _aiming, _strikers, _savedStrokes;
};

}  // namespace presentation
