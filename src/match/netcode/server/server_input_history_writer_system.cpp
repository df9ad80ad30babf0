/*
 * Copies each input that gains the watched component into a new history entity, stamped with the
 * global clock's tick. One class serves all input kinds: registration adds an instance per kind
 * and gives it the pair of component numbers to copy from and to.
 */
#include "match/ecs/reactive_system.h"
#include "match/model/components/clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/history_context.h"
#include "match/model/input_context.h"
#include "match/model/input_entity.h"
#include "match/model/input_kinds.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Records the simulated inputs of one kind at the server's tick, for replays.
class ServerInputHistoryWriterSystem : public ecs::ReactiveSystem<InputEntity> {
 public:
  ServerInputHistoryWriterSystem(Contexts& contexts, ecs::Holding<InputEntity> input,
                                 ecs::Holding<HistoryEntity> record)
      : ReactiveSystem(contexts.input, {input.Added()}),
        _contexts(contexts),
        _input(input.component),
        _record(record.component) {}

 private:
  // The trigger only notes that the component was added; it must still be there when the system
  // runs, because CopyComponent reads it.
  bool Filter(InputEntity& entity) override { return entity.Has(_input); }
  void ExecuteOn(const std::vector<InputEntity*>& inputs) override {
    const GameEntity* clock = _contexts.game.globalClockEntity();
    // Without a clock there is no tick to record, so these inputs leave no history.
    if (!clock) return;
    for (const InputEntity* input : inputs) {
      HistoryEntity& record = _contexts.history.CreateEntity();
      record.CopyComponent(_record, *input, _input);
      record.AddClock(clock->clock().Tick);
    }
  }

  Contexts& _contexts;
  const uint16_t _input, _record;  // the component's numbers
};

}  // namespace

void RegisterServerInputHistoryWriterSystem(SystemRegistry& registry) {
  ForEachInputKind([&](auto kind) {
    // Each kind needs a type of its own, as the static id exists once per instantiation of this
    // lambda.
    static const std::string id = "Server" + std::string(kind.ComponentName) + "HistoryWriterSystem";
    registry.Add(id, [kind](MatchBuild& build) {
      return std::make_shared<ServerInputHistoryWriterSystem>(build.Contexts, kind.Input, kind.Record);
    });
  });
}

}  // namespace match
