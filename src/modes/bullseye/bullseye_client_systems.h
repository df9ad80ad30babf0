#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;
}  // namespace match

// The client's side of a bullseye game: the phases before the first turn, and the turns, which wait for their
// animations.
namespace modes {

// After a lost connection the turn begins again with the balls that the server still has.
class BullseyeClientDisconnectedSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeClientDisconnectedSystem(match::Contexts& contexts);
  void Execute() override;
  void Rest();  // ends the turn

 private:
  const ecs::Group<match::GameStateEntity> _states, _starting;
  const ecs::Group<match::GameEntity> _disconnected, _pending, _balls, _targets, _players, _machines;
};

// Ends the game on this client, after the server has cancelled the run.
void EndBullseyeRun(match::Contexts& contexts);

// Shows what the game is about, then the screen from which to start it.
class BullseyeClientGameIntroSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeClientGameIntroSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  // Returns false while the step has to wait.
  bool Act(int32_t step, match::GameStateEntity& state, match::GameEntity& target) const;

  const match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _states;
  const ecs::Group<match::GameEntity> _targets, _cameras, _setups;
};

// Gives the player a few seconds to read that everybody plays with the same stats.
class BullseyeClientGameStartingSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeClientGameStartingSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _states;
  const ecs::Group<match::GameEntity> _huds;
};

// Tells the server that the player is ready. The server answers with the turn.
class BullseyeClientMatchPrepareSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeClientMatchPrepareSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameStateEntity> _states;
  const ecs::Group<match::GameEntity> _clients;
};

// Announces the turn, shows the target's path and then the target itself.
class BullseyeClientRoundStartingSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeClientRoundStartingSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void Start(match::GameStateEntity& state, match::GameEntity& target) const;

  const ecs::Group<match::GameStateEntity> _states;
  const ecs::Group<match::GameEntity> _targets, _machines, _huds, _cameras, _players, _balls, _messages;
};

class BullseyeClientRoundRunningSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeClientRoundRunningSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  bool HasLanded(const match::GameStateEntity& state, const match::GameEntity& ball, int32_t tick) const;

  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _states;
  const ecs::Group<match::GameEntity> _balls, _targets, _machines, _results, _players, _slowdowns,
      _disconnected;
};

// Sends the player's strokes to the server. Drops their moves, which the server doesn't get: the character
// runs to the ball by itself.
class BullseyeClientInputSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeClientInputSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _clients;
  const ecs::Group<match::InputEntity> _strokes, _moves;
};

class BullseyeMachineDisconnectedSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeMachineDisconnectedSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _disconnected, _machines, _idleBalls;
};

}  // namespace modes
