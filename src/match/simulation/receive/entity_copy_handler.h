#pragma once

#include "match/ecs/entity.h"

namespace match {

// Copies players and balls into the worlds that look ahead. Every component is copied by value; what it points
// to, such as a flight or a character's attributes, is shared by both.
class EntityCopyHandler {
 public:
  template <class E>
  void CopyEntity(const E& fromEntity, E& toEntity) const {
    toEntity.CopyComponents(fromEntity);
  }
};

}  // namespace match
