#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class ICourtView;
class InputEntity;
class SwipeBuffer;
struct GameplayConfig;

// The local player aims from the first touch on, while it is his turn.
class StartAimSystem : public ecs::IExecuteSystem {
 public:
  explicit StartAimSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _players, _swipes;
  const ecs::Group<InputEntity> _touchBegan;
};

// A finished swipe gives the aim its direction on the court, its length and its duration.
class SwipeAimSystem : public ecs::IExecuteSystem {
 public:
  SwipeAimSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config,
                 std::shared_ptr<const ICourtView> view);
  void Execute() override;

 private:
  void Update(GameEntity& player, const SwipeBuffer& swipe) const;
  core::Vector3 ConvertToWorldPosition(core::Vector2 screenPoint) const;

  const std::shared_ptr<const GameplayConfig> _config;
  const std::shared_ptr<const ICourtView> _view;
  const ecs::Group<GameEntity> _swipes, _players;
  const ecs::Group<InputEntity> _touchEnded;
};

}  // namespace match
