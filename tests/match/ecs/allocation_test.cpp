/*
 * Checks that a world stops allocating memory once entities come and go at a steady rate. The
 * global operator new is replaced by one that counts, and a feature runs two systems: Lives
 * creates, ages and destroys entities, then Births marks those whose counter was set in the same
 * step.
 */
#include <gtest/gtest.h>

#include "match/ecs/feature.h"
#include "match/ecs/reactive_system.h"
#include "match/ecs/world/components/counter_component.h"
#include "match/ecs/world/components/season_component.h"
#include "match/ecs/world/world_context.h"
#include "match/ecs/world/world_matcher.h"

static size_t allocations = 0;

[[gnu::noinline]] void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
// The sized form must be replaced as well, because the memory comes from malloc.
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace ecs_test {
namespace {

class Births : public ecs::ReactiveSystem<WorldEntity> {
 public:
  explicit Births(WorldContext& world) : ReactiveSystem(world, {WorldMatcher::Counter.Added()}) {}

 private:
  bool Filter(WorldEntity& entity) override { return entity.hasCounter(); }
  void ExecuteOn(const std::vector<WorldEntity*>& entities) override {
    for (WorldEntity* entity : entities) entity->isMarker(true);
  }
};

// Creates entities in each step, changes them, and destroys them after ten steps.
class Lives : public ecs::IExecuteSystem {
 public:
  explicit Lives(WorldContext& world) : _world(world), _living(world.GetGroup(WorldMatcher::Counter)) {}

  void Execute() override {
    for (int32_t i = 0; i < 5; ++i) {
      WorldEntity& entity = _world.CreateEntity();
      entity.AddCounter(0);
      entity.AddOwner(i);
      entity.AddSeason({}, _names);
    }
    // The walk includes the five new entities, so they reach age 1 in their first step and are
    // destroyed in their tenth. Between steps, 45 are alive.
    for (WorldEntity& entity : _living) {
      const int32_t age = entity.counter().Value + 1;
      entity.ReplaceCounter(age);
      entity.isFrozen(age % 2 == 0);
      if (age == 10) entity.Destroy();
    }
    EXPECT_LE(_world.GetEntitiesWithOwner(1).Count(), 10u);
  }

 private:
  WorldContext& _world;
  const ecs::Group<WorldEntity> _living;
  const std::vector<std::string> _names = {"a name too long to be kept within the text itself"};
};

TEST(Allocations, EndOnceAWorldIsSteady) {
  WorldContext world;
  ecs::Feature feature;
  feature.Add(std::make_shared<Lives>(world)).Add(std::make_shared<Births>(world));
  const auto run = [&](int steps) {
    const size_t before = allocations;
    for (int i = 0; i < steps; ++i) feature.Execute();
    return allocations - before;
  };
  // The first steps must allocate, which also proves that the counter works. After them,
  // everything has to come from reused storage.
  EXPECT_GT(run(100), 0u);
  EXPECT_EQ(run(1000), 0u);
}

}  // namespace
}  // namespace ecs_test
