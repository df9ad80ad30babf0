#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class IBullseyeResult;
class IMinigameServer;
struct BullseyeSetupTurn;

// The course of a bullseye game, turn by turn. The game state has one flag for the current phase: a turn is
// prepared, starts, runs and ends; after the last turn, the game ends.

// Takes turn, score and balls left from a BullseyeStateSetupMessage, and sets up the turn's target.
class BullseyeRoundPrepareSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeRoundPrepareSystem(Contexts& contexts);
  void Execute() override;

  static void TargetSetup(const BullseyeSetupTurn& turn, GameEntity& target);

 private:
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _targets, _messages, _ends;
};

// Goes on to the next turn. After the last one a server ends the game. On clients `server` is null: they wait
// for the server's message.
class BullseyeRoundEndingSystem : public ecs::IExecuteSystem {
 public:
  BullseyeRoundEndingSystem(Contexts& contexts, std::shared_ptr<IMinigameServer> server);
  void Execute() override;

 private:
  Contexts& _contexts;
  const std::shared_ptr<IMinigameServer> _server;
  const ecs::Group<GameStateEntity> _states;
};

class BullseyeGameEndingSystem : public ecs::IExecuteSystem {
 public:
  BullseyeGameEndingSystem(Contexts& contexts, std::shared_ptr<IBullseyeResult> result);  // null on servers
  void Execute() override;

 private:
  const std::shared_ptr<IBullseyeResult> _result;
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _messages;
};

}  // namespace match
