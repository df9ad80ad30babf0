#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// Every simulated entity counts its own fixed steps in its Clock, and only while it is marked Clockable: the
// server steps each player by himself, and a client repeats single entities.
class ClockSystem : public ecs::IExecuteSystem {
 public:
  explicit ClockSystem(Contexts& contexts);
  ClockSystem(ecs::Group<GameEntity> game, ecs::Group<GameStateEntity> gameState)  // whatever their marks
      : _game(game), _gameState(gameState) {}
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _game;
  const ecs::Group<GameStateEntity> _gameState;
};

// Marks the entities that a step is to advance, or takes the mark from them.
class ClockableSystem : public ecs::IExecuteSystem {
 public:
  ClockableSystem(ecs::Group<GameEntity> game, ecs::Group<GameStateEntity> gameState, bool clockable)
      : _game(game), _gameState(gameState), _clockable(clockable) {}
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _game;
  const ecs::Group<GameStateEntity> _gameState;
  const bool _clockable;
};

// Counts the time of the frames, whatever else stands still.
class NonFixedClockSystem : public ecs::IExecuteSystem {
 public:
  explicit NonFixedClockSystem(Contexts& contexts);
  void Execute() override;

 private:
  const Contexts& _contexts;
  const ecs::Group<GameEntity> _game;
  const ecs::Group<GameStateEntity> _gameState;
};

// Also "EnableClockableSystem" and "DisableClockableSystem", which a client wraps around its step, and
// "MatchClockSystem", which counts the steps of a server's match.
void RegisterClockSystems(SystemRegistry& registry);

}  // namespace match
