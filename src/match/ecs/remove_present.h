#pragma once

#include "match/ecs/matcher.h"

namespace ecs {

// Takes from an entity those of these components that it has.
template <class E>
void RemovePresent(E& entity, std::initializer_list<std::type_identity_t<Holding<E>>> components) {
  for (const Holding<E> one : components)
    if (entity.Has(one.component)) entity.RemoveComponent(one.component);
}

}  // namespace ecs
