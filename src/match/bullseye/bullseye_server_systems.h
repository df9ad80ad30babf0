#pragma once

#include "match/bullseye/minigame_server.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;
struct NoStrokeInputComponent;
struct StrokeInputComponent;

// The server's side of a bullseye game.

// Takes in what the player does, and ends the game when he stays away.
class BullseyeServerStateSystem : public ecs::IExecuteSystem {
 public:
  BullseyeServerStateSystem(Contexts& contexts, const std::shared_ptr<IMinigameServer>& server);
  void Execute() override {}

 private:
  const core::Connection _onJoin, _onReady, _onInput, _onTimeout;
};

// A player who is ready begins his turn, or begins it again with the balls that are left.
class BullseyeServerReadyMessageSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeServerReadyMessageSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _messages, _results;
};

// Turns one message at a time into the player's strokes. The match's clock follows his.
class BullseyeServerInputSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeServerInputSystem(Contexts& contexts);
  void Execute() override;

 private:
  void Apply(const StrokeInputComponent& stroke);
  void Apply(const NoStrokeInputComponent& noStroke);

  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _messages;
  const ecs::Group<InputEntity> _strokes;
};

// Tells the player how his coming turn stands.
class BullseyeServerRoundPrepareSystem : public ecs::IExecuteSystem {
 public:
  BullseyeServerRoundPrepareSystem(Contexts& contexts, std::shared_ptr<IMinigameServer> server);
  void Execute() override;

 private:
  Contexts& _contexts;
  const std::shared_ptr<IMinigameServer> _server;
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _results;
};

// Loads the machine and clears what the last ball left behind.
class BullseyeServerRoundStartingSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeServerRoundStartingSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _targets, _machines, _players, _balls;
};

// Counts a ball once it has landed, and makes way for the next.
class BullseyeServerRoundRunningSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeServerRoundRunningSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _balls, _targets, _machines, _results, _players;
};

}  // namespace match
