/*
 * Changes start in an entity, which updates its own mask and slots and then calls AddedOrRemoved
 * or Replaced here. These pass the change to the watchers of that one component, and so to the
 * matched entities behind groups and collectors, and to its index. Matched sets the watchers up on
 * the first request for a filter. A destroyed entity stays out of the pool while someone retains
 * it.
 */
#include "match/ecs/context.h"

#include "match/ecs/error.h"
#include "match/ecs/index.h"
#include "match/ecs/matched_entities.h"

namespace ecs {

// The highest slot sizes the pools: slots -1, 0 and 1 make two, and a context with only flags gets
// none, as 1 + -1 is 0.
Context::Context(const ContextKind& kind)
    : _kind(kind),
      _pools(kind.slots.empty() ? 0 : 1 + *std::max_element(kind.slots.begin(), kind.slots.end())),
      _entityPool(kind.entity),
      _followers(kind.componentNames.size()) {}

Context::~Context() {
  for (Collector* collector : _collectors) collector->_context = nullptr;
}

void Context::Reset() {
  for (EntityList::Walk walk(_entities); !walk.IsAtEnd(); walk.Next()) Destroy(*walk.Current());
  _created = 0;
  // When this throws, all entities are destroyed already and the numbering has restarted.
  if (_awaitingRelease != 0) {
    throw Error("after the reset of context " + std::string(_kind.name) + ", " +
                std::to_string(_awaitingRelease) + " destroyed entities are still retained");
  }
}

void Context::ClearCollectors() {
  for (Collector* collector : _collectors) collector->Clear();
}

Entity& Context::MakeEntity() {
  ++_changes;
  Entity& entity = *static_cast<Entity*>(_entityPool.Take());
  // Set up once per object: _number stays through every reuse, while the creation index below is
  // new each time.
  if (!entity._context) {
    entity._context = this;
    entity._number = _entityObjects++;
  }
  entity._creationIndex = _created++;
  entity._enabled = true;
  _entities.Add(entity);
  return entity;
}

void Context::Destroy(Entity& entity) {
  ++_changes;
  // This has to come before the entity is disabled, or RemoveComponent would throw.
  // ForEachComponent walks a copy of each mask word, so clearing bits doesn't disturb it.
  ForEachComponent(entity._mask, [&](uint32_t component) { entity.RemoveComponent(component); });
  entity._enabled = false;
  _entities.Remove(entity);
  ++_awaitingRelease;
  // Checked last, because a collector may have retained the entity while its components went.
  if (entity._retained == 0) Recycle(entity);
}

void Context::Recycle(Entity& entity) {
  --_awaitingRelease;
  _entityPool.GiveBack(&entity);
}

const EntityList& Context::EntitiesMatching(const ComponentFilter& filter) {
  return Matched(filter).Members();
}

const EntityList& Context::FollowHolding(uint32_t component) {
  ComponentFilter filter;
  filter.all[component / 64] = 1ull << (component % 64);
  const EntityList& holding = Matched(filter).Members();
  FollowersOf(component).holding = &holding;
  return holding;
}

// A component has one index, so the keyOf of the first lookup also serves all later ones. A flag
// can't have one here, because its slot is -1.
Index& Context::MakeIndex(uint32_t component, KeyOf keyOf) {
  std::unique_ptr<Index>& index = FollowersOf(component).index;
  index = std::make_unique<Index>(keyOf);
  for (EntityList::Walk walk(EntitiesHolding(component)); !walk.IsAtEnd(); walk.Next()) {
    index->Update(*walk.Current(), walk.Current()->_slots[_kind.slots[component]]);
  }
  return *index;
}

Entity& Context::UniqueEntity(uint32_t component) {
  if (Entity* entity = EntitiesHolding(component).Single()) return *entity;
  throw MissingComponent("no entity of context " + std::string(_kind.name) + " has " +
                         std::string(_kind.componentNames[component]));
}

void Context::FailUniqueTaken(uint32_t component) const {
  const std::string name(_kind.componentNames[component]);
  std::string entity = name + "Entity";
  entity[0] = char(std::tolower(entity[0]));
  throw Error("Could not set " + name + "!\n" + std::string(_kind.name) + " already has an entity with " +
              name + "Component!\nYou should check if the context already has a " + entity +
              " before setting it or use context.Replace" + name + "().");
}

MatchedEntities& Context::Matched(const ComponentFilter& filter) {
  const FilterTests& tests = FilterTests::Of(filter);
  std::unique_ptr<MatchedEntities>& matched = _matched[&tests];
  if (!matched) {
    matched = std::make_unique<MatchedEntities>(tests);
    for (const ComponentMask* named : {&filter.all, &filter.any, &filter.none}) {
      ForEachComponent(*named, [&](uint32_t component) {
        // If the filter requires 3, 8 and 12, then 3 and 8 get 12, and 12 gets 8. If it requires
        // only 3 and forbids 5, both get 3.
        uint32_t alsoWants = component;
        ForEachComponent(filter.all, [&](uint32_t other) {
          if (other != component) alsoWants = other;
        });
        FollowersOf(component).watchers.push_back({alsoWants, matched.get()});
      });
    }
    // The watchers report only later changes, so the entities that exist already are fed in here.
    for (EntityList::Walk walk(_entities); !walk.IsAtEnd(); walk.Next()) matched->Update(*walk.Current());
  }
  return *matched;
}

Context::Followers& Context::FollowersOf(uint32_t component) {
  std::unique_ptr<Followers>& followers = _followers[component];
  if (!followers) followers = std::make_unique<Followers>();
  return *followers;
}

Slab& Context::PoolOf(uint32_t component, const InstanceType& type) {
  std::unique_ptr<Slab>& pool = _pools[_kind.slots[component]];
  if (!pool) pool = std::make_unique<Slab>(type);
  return *pool;
}

void Context::AddedOrRemoved(Entity& entity, uint32_t component, const void* added) {
  ++_changes;
  ComponentMask before = entity._mask;
  // The entity's mask has changed already. Flipping the bit back gives the earlier state, after an
  // addition and a removal alike.
  before[component / 64] ^= 1ull << (component % 64);
  const Followers* const followers = _followers[component].get();
  if (!followers) return;
  for (const Watcher& watcher : followers->watchers) {
    // Without the other required component, the filter matched neither before nor after. If there
    // is no other, Has can't decide: it is false after a removal, which must still be passed on.
    if (watcher.alsoWants == component || entity.Has(watcher.alsoWants))
      watcher.matched->Update(entity, before);
  }
  if (followers->index) followers->index->Update(entity, added);
}

void Context::Replaced(Entity& entity, uint32_t component, const void* instance) {
  ++_changes;
  const Followers* const followers = _followers[component].get();
  if (!followers) return;
  for (const Watcher& watcher : followers->watchers) {
    if (entity.Has(watcher.alsoWants)) watcher.matched->Replaced(entity);
  }
  if (followers->index) followers->index->Update(entity, instance);
}

}  // namespace ecs
