#pragma once

#include "match/ecs/entity_list.h"

namespace ecs {

// Finds a context's entities by one field of one component.
class Index {
 public:
  using KeyOf = int32_t (*)(const void* component);

  explicit Index(KeyOf keyOf) : _keyOf(keyOf) {}

  // The live set of a key, made when first asked for.
  const EntityList& With(int32_t key) { return SetOf(key); }

  // Files the entity under the component's key; null takes it out. It remembers where the entity stands, so a
  // key written in place can't leave it behind in its old set.
  void Update(Entity& entity, const void* component);

 private:
  EntityList& SetOf(int32_t key) {
    auto& [recentKey, set] = _recent[uint32_t(key) % _recent.size()];
    if (!set || recentKey != key) {
      set = &_sets[key];
      recentKey = key;
    }
    return *set;
  }

  // Most ask for the same few players all the time: their sets are found in one cache line.
  alignas(64) std::array<std::pair<int32_t, EntityList*>, 4> _recent{};
  const KeyOf _keyOf;
  std::unordered_map<int32_t, EntityList> _sets;  // sets stay where they are, also when empty
  std::vector<EntityList*> _setOf;                // by entity number
};

}  // namespace ecs
