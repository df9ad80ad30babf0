#pragma once

#include "match/ecs/entity_list.h"
#include "match/ecs/matcher.h"

namespace ecs {

class Context;

// Gathers the entities on which a change happened, each once, and retains them until they were dealt with.
class Collector {
 public:
  explicit Collector(Context& context);
  ~Collector();
  Collector(const Collector&) = delete;
  Collector& operator=(const Collector&) = delete;

  void WaitFor(const ComponentFilter& filter, Change change);

  bool IsEmpty() const { return _gathered.Count() == 0; }
  void Gather(Entity& entity) {
    if (_gathered.Add(entity)) entity.Retain();
  }
  // Hands over what was gathered, still retained, and begins anew.
  void MoveTo(std::vector<Entity*>& entities);
  void Clear();

 private:
  friend class Context;

  Context* _context;  // null once it is gone, and its entities with it
  EntityList _gathered;
};

}  // namespace ecs
