#pragma once

#include "match/ecs/reactive_system.h"
#include "match/model/input_entity.h"

namespace match {

class Contexts;
class HistoryEntity;

// Records the simulated inputs of one kind at the server's tick, for replays.
class ServerInputHistoryWriterSystem : public ecs::ReactiveSystem<InputEntity> {
 public:
  ServerInputHistoryWriterSystem(Contexts& contexts, ecs::Holding<InputEntity> input,
                                 ecs::Holding<HistoryEntity> record);

 private:
  bool Filter(InputEntity& entity) override { return entity.Has(_input); }
  void ExecuteOn(const std::vector<InputEntity*>& inputs) override;

  Contexts& _contexts;
  const uint16_t _input, _record;  // the component's numbers
};

}  // namespace match
