#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;

// Players with this skill who are about to strike with extra power run and hit for free for a while.
class CharacterStaminaFreezeSkillSystem : public ecs::IExecuteSystem {
 public:
  explicit CharacterStaminaFreezeSkillSystem(Contexts& contexts);
  void Execute() override;

 private:
  void FreezeOnReceive() const;
  void ArmRemoteOnStroke() const;  // clients may learn of the opponent's receive only by their stroke
  void UpdateVisuals() const;

  bool TriggersStaminaFreeze(const GameEntity& player) const;
  int32_t GetFreezeStaminaTicks(const GameEntity& player) const;

  Contexts& _contexts;
  const ecs::Group<InputEntity> _receiveInputs;
  const ecs::Group<GameEntity> _remoteStrokers, _visualOwners;
};

}  // namespace match
