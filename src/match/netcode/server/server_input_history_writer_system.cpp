#include "match/netcode/server/server_input_history_writer_system.h"

#include "match/model/components/clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/history_context.h"
#include "match/model/input_context.h"

namespace match {

ServerInputHistoryWriterSystem::ServerInputHistoryWriterSystem(Contexts& contexts,
                                                               ecs::Holding<InputEntity> input,
                                                               ecs::Holding<HistoryEntity> record)
    : ReactiveSystem(contexts.input, {input.Added()}),
      _contexts(contexts),
      _input(input.component),
      _record(record.component) {}

void ServerInputHistoryWriterSystem::ExecuteOn(const std::vector<InputEntity*>& inputs) {
  const GameEntity* clock = _contexts.game.globalClockEntity();
  if (!clock) return;
  for (const InputEntity* input : inputs) {
    HistoryEntity& record = _contexts.history.CreateEntity();
    record.CopyComponent(_record, *input, _input);
    record.AddClock(clock->clock().Tick);
  }
}

}  // namespace match
