#pragma once

#include "match/ecs/group.h"
#include "match/ecs/matcher.h"
#include "match/ecs/slab.h"

namespace ecs {

class Collector;
class FilterTests;
class Index;
class MatchedEntities;

// What every context of one kind shares. Component numbers index the tables.
struct ContextKind {
  std::string_view name;
  std::span<const std::string_view> componentNames;
  std::span<const int16_t> slots;  // the place of a data component among an entity's instances, -1 for a flag
  InstanceType entity;
};

// One world of entities. It keeps the pools of component instances and, from their first use on, the groups
// and indices that follow every change. Nothing is shared between contexts.
class Context {
 public:
  explicit Context(const ContextKind& kind);
  ~Context();
  Context(const Context&) = delete;
  Context& operator=(const Context&) = delete;

  const ContextKind& Kind() const { return _kind; }
  uint32_t Count() const { return _entities.Count(); }
  // How often entities came, went, or had a component added, removed or replaced. Writing into one doesn't count.
  uint64_t Changes() const { return _changes; }

  // Destroys every entity and counts creation from 0 again. Groups and indices stay. Fails if somebody still
  // retains an entity: clear the collectors first.
  void Reset();
  // Drops what the reactive systems on this context have gathered.
  void ClearCollectors();

 protected:
  using KeyOf = int32_t (*)(const void* component);

  Entity& MakeEntity();
  const EntityList& Entities() const { return _entities; }
  const EntityList& EntitiesMatching(const ComponentFilter& filter);
  const EntityList& EntitiesHolding(uint32_t component);
  const EntityList& EntitiesWithKey(uint32_t component, KeyOf keyOf, int32_t key);

  [[noreturn]] void FailUniqueTaken(uint32_t component) const;
  Entity& UniqueEntity(uint32_t component);

 private:
  friend class Collector;
  friend class Entity;

  MatchedEntities& Matched(const ComponentFilter& filter);
  Slab& PoolOf(uint32_t component, const InstanceType& type);
  void AddedOrRemoved(Entity& entity, uint32_t component, const void* added);
  void Replaced(Entity& entity, uint32_t component, const void* instance);
  void Destroy(Entity& entity);
  void Recycle(Entity& entity);

  // A filter that names a component, and another one that it wants too, or the same. Most changes are settled
  // by that: the filters themselves lie all over the memory.
  struct Watcher {
    uint32_t alsoWants;
    MatchedEntities* matched;
  };
  // What follows the changes of one component.
  struct Followers {
    std::vector<Watcher> watchers;
    std::unique_ptr<Index> index;
    const EntityList* holding = nullptr;  // the component's own group, once asked for
  };
  Followers& FollowersOf(uint32_t component);

  const ContextKind& _kind;
  uint64_t _changes = 0;
  std::vector<std::unique_ptr<Slab>> _pools;  // by slot
  Slab _entityPool;
  EntityList _entities;
  uint32_t _entityObjects = 0;
  int32_t _created = 0;
  int32_t _awaitingRelease = 0;  // destroyed, but retained

  std::unordered_map<const FilterTests*, std::unique_ptr<MatchedEntities>> _matched;
  std::vector<std::unique_ptr<Followers>> _followers;  // by component; most have none
  std::vector<Collector*> _collectors;
};

// The context of entities of class E.
template <class E>
class ContextOf : public Context {
 public:
  using Context::Context;

  E& CreateEntity() { return static_cast<E&>(MakeEntity()); }
  Group<E> GetGroup(const Matcher<E>& matcher) { return Group<E>(EntitiesMatching(matcher.Filter())); }
  Group<E> GetGroup(Holding<E> single) { return Group<E>(EntitiesHolding(single.component)); }
  // Every entity, in the order of creation.
  Group<E> GetEntities() const { return Group<E>(Entities()); }
};

}  // namespace ecs
