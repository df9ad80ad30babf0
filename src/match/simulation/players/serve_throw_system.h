#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class InputEntity;

// The throw of a serve: fixes where racket and ball will meet and ties the server to the spot.
class ServeThrowSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeThrowSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _throwInputs;
};

}  // namespace match
