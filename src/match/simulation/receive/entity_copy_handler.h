#pragma once

#include "match/ecs/entity.h"

namespace match {

// Copies players and balls into the private worlds in which matches simulate ahead. Components are copied by
// value. What a component points to, such as a flight or a character's attributes, isn't copied.
class EntityCopyHandler {
 public:
  template <class E>
  void CopyEntity(const E& fromEntity, E& toEntity) const {
    toEntity.CopyComponents(fromEntity);
  }
};

}  // namespace match
