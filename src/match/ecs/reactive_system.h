#pragma once

#include "match/ecs/collector.h"
#include "match/ecs/context.h"
#include "match/ecs/system.h"

namespace ecs {

// A system that runs only after changes. ExecuteOn gets the entities on which a trigger has fired since the
// last run, each once. They are retained during the run, but may have been destroyed before. What the run
// itself triggers comes with the next one.
//
//   PointSystem(GameStateContext& state) : ReactiveSystem(state, {GameStateMatcher::Point.Added()}) {}
template <class E>
class ReactiveSystem : public IExecuteSystem {
 public:
  void Execute() final {
    if (_collector.IsEmpty()) return;
    const Batch batch(_collector, _gathered);
    _passed.clear();
    for (Entity* entity : _gathered) {
      if (Filter(static_cast<E&>(*entity))) _passed.push_back(static_cast<E*>(entity));
    }
    if (!_passed.empty()) ExecuteOn(_passed);
  }
  void Clear() override { _collector.Clear(); }

 protected:
  ReactiveSystem(ContextOf<E>& context, std::initializer_list<Trigger<E>> triggers) : _collector(context) {
    for (const Trigger<E>& trigger : triggers) _collector.WaitFor(trigger.matcher.Filter(), trigger.change);
  }

  virtual bool Filter(E&) { return true; }
  virtual void ExecuteOn(const std::vector<E*>& entities) = 0;

 private:
  // Releases the entities after a run, even if it throws.
  struct Batch {
    Batch(Collector& collector, std::vector<Entity*>& entities) : entities(entities) {
      collector.MoveTo(entities);
    }
    ~Batch() {
      for (Entity* entity : entities) entity->Release();
      entities.clear();
    }
    std::vector<Entity*>& entities;
  };

  Collector _collector;
  std::vector<Entity*> _gathered;
  std::vector<E*> _passed;
};

}  // namespace ecs
