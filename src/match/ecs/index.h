#pragma once

#include "match/ecs/entity_list.h"

namespace ecs {

// Finds a context's entities by one field of one component.
class Index {
 public:
  using KeyOf = int32_t (*)(const void* component);

  explicit Index(KeyOf keyOf) : _keyOf(keyOf) {}

  // Returns the live set of entities with this key.
  const EntityList& With(int32_t key) { return SetOf(key); }

  // Moves the entity to the set of the component's key; null removes it from the index. The index remembers
  // each entity's set, so this works even if the key was overwritten in place.
  void Update(Entity& entity, const void* component);

 private:
  EntityList& SetOf(int32_t key) {
    const auto& [recentKey, set] = _recent[uint32_t(key) % _recent.size()];
    return set && recentKey == key ? *set : FindOrAddSet(key);
  }
  EntityList& FindOrAddSet(int32_t key);

  // Most callers ask for the same few players all the time: their sets are kept here, in one cache line.
  alignas(64) std::array<std::pair<int32_t, EntityList*>, 4> _recent{};
  const KeyOf _keyOf;
  std::unordered_map<int32_t, EntityList> _sets;  // sets never move and are never erased
  std::vector<EntityList*> _setOf;                // by entity number
};

}  // namespace ecs
