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

  bool Contains(const Entity& entity) const { return PlaceOf(entity) != 0; }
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
      if (list._count == 0) return;  // most are empty: they aren't written to
      if (list._walks++ == 0 && list._count != list._size) list.CloseGaps();
      _end = list._size;
      SkipGaps();
    }
    ~Walk() {
      if (_end != 0) --_list._walks;
    }
    Walk(const Walk&) = delete;
    Walk& operator=(const Walk&) = delete;

    bool IsAtEnd() const { return _at == _end; }
    Entity* Current() const { return _list.Members()[_at]; }
    void Next() {
      ++_at;
      SkipGaps();
    }

   private:
    void SkipGaps() {
      while (_at != _end && !_list.Members()[_at]) ++_at;
    }

    const EntityList& _list;
    uint32_t _at = 0;
    uint32_t _end = 0;
  };

 private:
  static constexpr uint32_t kFew = 5;
  // What a longer list needs.
  struct Many {
    std::vector<Entity*> members;
    std::vector<uint32_t> places;  // by entity number, counted from 1; 0 for those who aren't members
  };

  Entity** Members() const { return _many ? _many->members.data() : _few; }
  uint32_t Room() const { return _many ? uint32_t(_many->members.size()) : kFew; }
  // Counted from 1; 0 when it isn't there.
  uint32_t PlaceOf(const Entity& entity) const {
    if (_many) return entity._number < _many->places.size() ? _many->places[entity._number] : 0;
    for (uint32_t i = 0; i < _size; ++i) {
      if (_few[i] == &entity) return i + 1;
    }
    return 0;
  }
  void SetPlace(const Entity& entity, uint32_t place) const;
  void MakeRoom();
  void CloseGaps() const;

  // Most lists are short, and stand in one cache line.
  uint32_t _count = 0;
  mutable uint32_t _size = 0;  // with the gaps, null, where one left
  mutable uint32_t _walks = 0;
  mutable Entity* _few[kFew];
  std::unique_ptr<Many> _many;  // instead of the few, from when there were more
};

}  // namespace ecs
