#pragma once

#include "match/ecs/entity.h"

namespace ecs {

// Entities in joining order, each once. It may change while somebody walks over it: the walk skips those that
// leave and doesn't reach those that join.
class EntityList {
 public:
  EntityList() = default;
  EntityList(const EntityList&) = delete;
  EntityList& operator=(const EntityList&) = delete;

  bool Contains(const Entity& entity) const {
    return entity._number < _places.size() && _places[entity._number] != 0;
  }
  uint32_t Count() const { return _count; }
  Entity* Single() const;  // null when empty; fails when there are more
  Entity& Only() const;    // fails unless there is exactly one

  bool Add(Entity& entity);     // false when it was there
  bool Remove(Entity& entity);  // false when it wasn't
  void Clear();

  // One pass from the members at its start. It must end before the list does.
  class Walk {
   public:
    explicit Walk(const EntityList& list) : _list(list) {
      if (list._walks++ == 0) list.CloseGaps();
      _end = uint32_t(list._members.size());
      SkipGaps();
    }
    ~Walk() { --_list._walks; }
    Walk(const Walk&) = delete;
    Walk& operator=(const Walk&) = delete;

    bool IsAtEnd() const { return _at == _end; }
    Entity* Current() const { return _list._members[_at]; }
    void Next() {
      ++_at;
      SkipGaps();
    }

   private:
    void SkipGaps() {
      while (_at != _end && !_list._members[_at]) ++_at;
    }

    const EntityList& _list;
    uint32_t _at = 0;
    uint32_t _end;
  };

 private:
  void CloseGaps() const;

  mutable std::vector<Entity*> _members;  // null where one left
  mutable std::vector<uint32_t> _places;  // by entity number: its place in _members + 1, or 0
  uint32_t _count = 0;
  mutable uint32_t _walks = 0;
};

}  // namespace ecs
