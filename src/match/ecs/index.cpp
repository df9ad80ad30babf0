#include "match/ecs/index.h"

namespace ecs {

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
