#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

class Contexts;
class GameContext;
class GameEntity;
class GameStateContext;
class GameStateEntity;
class TimeoutContext;
class TimeoutEntity;

// A FixedTimer counts fixed steps on an entity of the game, game state or timeout context. When it runs out,
// the entity is Expired for the rest of that step and the start of the next. Then the mark is removed or,
// with DestroyWhenExpired, the entity is destroyed. Paused stops the countdown and the destruction.

// Counts the timers down.
class FixedTimerSystem : public ecs::IExecuteSystem {
 public:
  explicit FixedTimerSystem(Contexts& contexts);
  void Execute() override;

 private:
  template <class E>
  void CountDown(const ecs::Group<E>& running);

  Contexts& _contexts;
  const ecs::Group<GameEntity> _game;
  const ecs::Group<GameStateEntity> _gameState;
  const ecs::Group<TimeoutEntity> _timeout;
};

// Clears away what expired in the last step.
class FixedTimerCleanupSystem : public ecs::IExecuteSystem {
 public:
  FixedTimerCleanupSystem(GameContext& game, GameStateContext& gameState, TimeoutContext& timeout);
  void Execute() override;

 private:
  template <class E>
  struct Expired {
    ecs::Group<E> toDestroy;
    ecs::Group<E> toKeep;

    void Clear() const;
  };

  const Expired<GameEntity> _game;
  const Expired<GameStateEntity> _gameState;
  const Expired<TimeoutEntity> _timeout;
};

// Registers the feature "FixedTimerSystems" and its systems.
void RegisterFixedTimerSystems(SystemRegistry& registry);

}  // namespace match
