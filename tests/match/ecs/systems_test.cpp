/*
 * Tests how systems are triggered, ordered and skipped. Reactive systems collect changed entities
 * between runs, filter them when they run and hold on to them until the run ends; Watcher writes
 * down what each run got. Features are built by name from a registry, and a shared Journal shows
 * the order in which their steps were called. Occasional systems are asked for their group right
 * before their turn.
 */
#include <gtest/gtest.h>

#include "match/ecs/occasional_system.h"
#include "match/ecs/reactive_system.h"
#include "match/ecs/system_registry.h"
#include "match/ecs/world/components/counter_component.h"
#include "match/ecs/world/world_context.h"
#include "match/ecs/world/world_matcher.h"

namespace ecs_test {
namespace {

// Records the counters of each run, then calls `then` for its entities.
class Watcher : public ecs::ReactiveSystem<WorldEntity> {
 public:
  Watcher(WorldContext& world, std::initializer_list<ecs::Trigger<WorldEntity>> triggers)
      : ReactiveSystem(world, triggers) {}

  // Has one list for each call of ExecuteOn, so an Execute() that finds nothing leaves no entry.
  std::vector<std::vector<int32_t>> runs;
  std::function<void(WorldEntity&)> then = [](WorldEntity&) {};

 private:
  bool Filter(WorldEntity& entity) override { return entity.hasCounter(); }
  void ExecuteOn(const std::vector<WorldEntity*>& entities) override {
    runs.emplace_back();
    for (WorldEntity* entity : entities) {
      // The value is noted before `then` may change the counter or destroy the entity.
      runs.back().push_back(entity->counter().Value);
      then(*entity);
    }
  }
};
using Runs = std::vector<std::vector<int32_t>>;

TEST(ReactiveSystem, RunsWithWhatChangedSinceItsLastRun) {
  WorldContext world;
  Watcher watcher(world, {WorldMatcher::Counter.Added()});
  watcher.Execute();
  WorldEntity& a = world.CreateEntity();
  WorldEntity& b = world.CreateEntity();
  a.AddCounter(1);
  b.AddCounter(2);
  a.ReplaceCounter(3);  // a replacement triggers, too, but the entity is collected only once
  watcher.Execute();
  watcher.Execute();
  // Entities come in the order in which they were collected, but with the values they have during
  // the run: `a` was collected with 1 and is seen with 3.
  EXPECT_EQ(watcher.runs, (Runs{{3, 2}}));

  // Changes during a run are collected for the next one, in which entities must still pass the filter.
  watcher.runs.clear();
  watcher.then = [](WorldEntity& entity) {
    if (entity.counter().Value < 5) entity.ReplaceCounter(entity.counter().Value + 1);
  };
  a.ReplaceCounter(4);
  b.ReplaceCounter(9);
  b.RemoveCounter();
  // The first run sees 4 and raises it to 5, the second sees 5 and leaves it, and the third has
  // nothing to do. `b` was collected with 9 but has no counter by then.
  for (int i = 0; i < 3; ++i) watcher.Execute();
  EXPECT_EQ(watcher.runs, (Runs{{4}, {5}}));
}

TEST(ReactiveSystem, WaitsForTheChangeItNames) {
  WorldContext world;
  WorldEntity& entity = world.CreateEntity();
  // Watcher's filter asks for a counter, so without this one neither watcher would record a run.
  entity.AddCounter(1);
  Watcher removed(world, {WorldMatcher::Frozen.Removed()});
  Watcher both(world, {WorldMatcher::Frozen.AddedOrRemoved()});
  const auto run = [&] {
    removed.Execute();
    both.Execute();
  };
  entity.isFrozen(true);
  run();
  entity.isFrozen(false);
  run();
  EXPECT_EQ(removed.runs.size(), 1u);
  EXPECT_EQ(both.runs.size(), 2u);
}

TEST(ReactiveSystem, KeepsItsEntitiesUntilTheRunEnds) {
  WorldContext world;
  auto watcher = std::make_unique<Watcher>(
      world, std::initializer_list<ecs::Trigger<WorldEntity>>{WorldMatcher::Counter.Added()});
  WorldEntity& entity = world.CreateEntity();
  entity.AddCounter(1);
  watcher->then = [&](WorldEntity& collected) {
    collected.Destroy();
    // The destroyed entity must not be handed out again while the run still refers to it.
    EXPECT_NE(&world.CreateEntity(), &collected);
    throw ecs::Error("the run fails");
  };
  EXPECT_THROW(watcher->Execute(), ecs::Error);
  EXPECT_EQ(&world.CreateEntity(), &entity);  // the destroyed entity is reused, although the run failed

  // The world can't be reset while a system still holds collected entities. Clearing the collectors or
  // destroying the system helps.
  entity.AddCounter(2);
  EXPECT_THROW(world.Reset(), ecs::Error);
  world.ClearCollectors();
  EXPECT_NO_THROW(world.Reset());
  world.CreateEntity().AddCounter(3);
  // The collector holds the entity with counter 3, and this time it goes away together with its
  // system.
  watcher.reset();
  EXPECT_NO_THROW(world.Reset());
}

TEST(ReactiveSystem, OutlivesItsContext) {
  auto world = std::make_unique<WorldContext>();
  Watcher watcher(*world, {WorldMatcher::Counter.Added()});
  world->CreateEntity().AddCounter(1);
  // The watcher is destroyed after its world, while it still holds a collected entity. Its
  // destructor must cope with that.
  world.reset();
}

// Features

struct Journal {
  std::string text;
};
class Step : public ecs::IExecuteSystem, public ecs::ICleanupSystem {
 public:
  Step(Journal& journal, char name) : _journal(journal), _name(name) {}
  void Execute() override { _journal.text += _name; }
  // Lower case tells the cleanup apart from the execution in the same text.
  void Cleanup() override { _journal.text += char(std::tolower(_name)); }

 private:
  Journal& _journal;
  char _name;
};

TEST(SystemRegistry, MakesFeaturesInTheirOrderWithoutUnregisteredSystems) {
  ecs::SystemRegistry<Journal> registry;
  const auto step = [](char name) {
    return [name](Journal& journal) { return std::make_shared<Step>(journal, name); };
  };
  // "Inner" is named before it is added and "B" is never registered, so names can only be looked
  // up when the feature is made.
  registry.AddFeature("Outer", "Outer Systems", {"A", "B", "Inner", "C"});
  registry.AddFeature("Inner", "Inner Systems", {"C", "B", "A"});
  registry.Add("A", step('A'));
  registry.Add("C", step('C'));
  EXPECT_THROW(registry.Add("A", step('a')), ecs::Error);

  Journal journal;
  const auto feature = registry.MakeFeature("Outer", journal);
  feature->Cleanup();
  feature->Execute();
  // Outer runs A, then C and A from Inner, then its own C. B is skipped in both, and the cleanup
  // keeps the same order.
  EXPECT_EQ(journal.text, "acacACAC");
  // A missing system is skipped, but a missing feature is an error.
  EXPECT_THROW(registry.MakeFeature("Outr", journal), ecs::Error);
}

// Removes the counters of all entities that have one.
class CounterRemover : public ecs::OccasionalSystem {
 public:
  explicit CounterRemover(WorldContext& world)
      : OccasionalSystem(world.GetGroup(WorldMatcher::Counter)),
        _counters(world.GetGroup(WorldMatcher::Counter)) {}
  void Execute() override {
    ++turns;
    for (WorldEntity& entity : _counters) entity.RemoveCounter();
  }
  int turns = 0;

 private:
  const ecs::Group<WorldEntity> _counters;
};

TEST(Feature, AnOccasionalSystemHasATurnOnlyIfItsGroupHasMembersAtThatMoment) {
  WorldContext world;
  const auto remover = std::make_shared<CounterRemover>(world);
  ecs::Feature inner, outer;
  inner.Add(remover).Add(remover);  // the second turn finds nothing left
  // The copy of `inner` shares the same remover, so its turns are still counted in one place.
  outer.Add(std::make_shared<ecs::Feature>(inner));
  outer.Execute();
  EXPECT_EQ(remover->turns, 0);
  world.CreateEntity().AddCounter(1);
  for (int step = 0; step < 3; ++step) outer.Execute();
  // Only the first of the three steps finds a counter, and there only the first of the two
  // entries.
  EXPECT_EQ(remover->turns, 1);
}

}  // namespace
}  // namespace ecs_test
