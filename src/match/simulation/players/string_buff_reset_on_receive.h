#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class InputEntity;

// Ends what the player's string gave him for his last stroke.
class StringBuffResetOnReceive : public ecs::IExecuteSystem {
 public:
  explicit StringBuffResetOnReceive(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _receiveInputs;
};

}  // namespace match
