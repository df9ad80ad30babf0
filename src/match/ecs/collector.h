#pragma once

#include "match/ecs/entity_list.h"
#include "match/ecs/matcher.h"

namespace ecs {

class Context;

// Gathers the entities on which an awaited change happened, each once, and retains them until processed.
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
  // Moves the gathered entities into `entities`, still retained: the caller has to release them.
  void MoveTo(std::vector<Entity*>& entities);
  void Clear();

 private:
  friend class Context;

  Context* _context;  // null once the context and its entities are gone
  EntityList _gathered;
};

}  // namespace ecs
