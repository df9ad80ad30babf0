#pragma once

#include "match/ecs/group.h"
#include "match/ecs/index.h"
#include "match/ecs/matcher.h"
#include "match/ecs/slab.h"

namespace ecs {

class Collector;
class FilterTests;
class MatchedEntities;

// Data shared by all contexts of one kind. The tables are indexed by component number.
struct ContextKind {
  std::string_view name;
  std::span<const std::string_view> componentNames;
  std::span<const int16_t> slots;  // the place of a data component among an entity's instances, -1 for a flag
  InstanceType entity;
};

// One world of entities, independent of all others. Owns the pools of component instances, and the groups and
// indices: these are created on first use and then follow every change.
class Context {
 public:
  explicit Context(const ContextKind& kind);
  ~Context();
  Context(const Context&) = delete;
  Context& operator=(const Context&) = delete;

  const ContextKind& Kind() const { return _kind; }
  uint32_t Count() const { return _entities.Count(); }
  // Counts creations and destructions of entities, and components added, removed or replaced. Writing into a
  // component's fields doesn't count.
  uint64_t Changes() const { return _changes; }

  // Destroys all entities and restarts CreationIndex at 0. Groups and indices stay valid. Throws if an entity
  // is still retained: call ClearCollectors first.
  void Reset();
  // Drops what the reactive systems on this context have gathered.
  void ClearCollectors();

 protected:
  using KeyOf = int32_t (*)(const void* component);

  Entity& MakeEntity();
  const EntityList& Entities() const { return _entities; }
  const EntityList& EntitiesMatching(const ComponentFilter& filter);
  const EntityList& EntitiesHolding(uint32_t component) {
    const Followers* const followers = _followers[component].get();
    return followers && followers->holding ? *followers->holding : FollowHolding(component);
  }
  const EntityList& EntitiesWithKey(uint32_t component, KeyOf keyOf, int32_t key) {
    const Followers* const followers = _followers[component].get();
    return (followers && followers->index ? *followers->index : MakeIndex(component, keyOf)).With(key);
  }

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

  // A filter that names the component. `alsoWants` is another component that the filter requires, or the same
  // one if there is none. Checking it first settles most changes without reading the filter.
  struct Watcher {
    uint32_t alsoWants;
    MatchedEntities* matched;
  };
  // Everything that follows the changes of one component.
  struct Followers {
    std::vector<Watcher> watchers;
    std::unique_ptr<Index> index;
    const EntityList* holding = nullptr;  // the entities that have the component; null until asked for
  };
  Followers& FollowersOf(uint32_t component);
  const EntityList& FollowHolding(uint32_t component);
  Index& MakeIndex(uint32_t component, KeyOf keyOf);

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
