#pragma once

#include "match/ecs/matcher.h"

namespace ecs {

// Removes those of the given components that the entity has.
template <class E>
void RemoveIfPresent(E& entity, std::initializer_list<std::type_identity_t<Holding<E>>> components) {
  for (const Holding<E> one : components)
    if (entity.Has(one.component)) entity.RemoveComponent(one.component);
}

}  // namespace ecs
