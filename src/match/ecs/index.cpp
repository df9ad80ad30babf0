#include "match/ecs/index.h"

namespace ecs {

EntityList& Index::FindOrAddSet(int32_t key) {
  EntityList& set = _sets[key];
  _recent[uint32_t(key) % _recent.size()] = {key, &set};
  return set;
}

void Index::Update(Entity& entity, const void* component) {
  if (entity._number >= _setOf.size()) _setOf.resize(std::max<size_t>(entity._number + 1, _setOf.size() * 2));
  EntityList*& set = _setOf[entity._number];
  EntityList* const now = component ? &SetOf(_keyOf(component)) : nullptr;
  if (now == set) return;
  if (set) set->Remove(entity);
  if (now) now->Add(entity);
  set = now;
}

}  // namespace ecs
