#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace ecs {

// A system that has nothing to do while a certain group is empty. A Feature doesn't even call it then, which
// saves a server much time if the group is mostly empty, as players' inputs are.
class OccasionalSystem : public IExecuteSystem {
 public:
  const EntityList& Occasion() const { return _occasion; }

 protected:
  template <class E>
  explicit OccasionalSystem(const Group<E>& occasion) : _occasion(occasion.Members()) {}

 private:
  const EntityList& _occasion;
};

}  // namespace ecs
