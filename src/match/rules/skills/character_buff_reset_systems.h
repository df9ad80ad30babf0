#pragma once

#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;

// Removes everything that the character's skills have given the player for a stroke.
void RemoveCharacterBuffs(GameEntity& player);

// Ends what the character's skills gave a player for their last stroke.
class CharacterBuffResetOnReceive : public ecs::OccasionalSystem {
 public:
  explicit CharacterBuffResetOnReceive(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _receiveInputs;
};

// Removes all buffs on clients when a new serve begins. The server does so as it sets up the serve.
class BuffResetOnRallyBoundary : public ecs::IExecuteSystem {
 public:
  explicit BuffResetOnRallyBoundary(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameStateEntity> _boundaries;
};

}  // namespace match
