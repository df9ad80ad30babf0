#pragma once

#include "match/ecs/entity.h"

namespace ecs {

// A set of entities in the order in which they were added. It may change during a Walk, which skips entities
// that are removed meanwhile and doesn't reach those that are added.
class EntityList {
 public:
  EntityList() = default;
  EntityList(const EntityList&) = delete;
  EntityList& operator=(const EntityList&) = delete;

  bool Contains(const Entity& entity) const { return PlaceOf(entity) != 0; }
  uint32_t Count() const { return _count; }
  // Returns null if the list is empty. Fails if there are several.
  Entity* Single() const {
    if (_count == 0) return nullptr;
    return _size == 1 ? Members()[0] : FindSingle();
  }
  Entity& Only() const;  // fails unless there is exactly one

  bool Add(Entity& entity);     // false if already present
  bool Remove(Entity& entity);  // false if not present
  void Clear();

  // One pass over the entities that are in the list when it begins. The list must outlive it.
  class Walk {
   public:
    explicit Walk(const EntityList& list) : _list(list) {
      if (list._count == 0) return;  // most lists are empty: avoid writing to them
      if (list._activeWalks++ == 0 && list._count != list._size) list.CloseGaps();
      _end = list._size;
      SkipGaps();
    }
    ~Walk() {
      if (_end != 0) --_list._activeWalks;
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
  // Storage for lists of more than kFew entities.
  struct Many {
    std::vector<Entity*> members;
    std::vector<uint32_t> places;  // by entity number: the place, counted from 1, or 0 if not in the list
  };

  Entity** Members() const { return _many ? _many->members.data() : _few; }
  uint32_t Room() const { return _many ? uint32_t(_many->members.size()) : kFew; }
  // Returns the entity's place, counted from 1, or 0 if it isn't in the list.
  uint32_t PlaceOf(const Entity& entity) const {
    if (_many) return entity._number < _many->places.size() ? _many->places[entity._number] : 0;
    for (uint32_t i = 0; i < _size; ++i) {
      if (_few[i] == &entity) return i + 1;
    }
    return 0;
  }
  void SetPlace(const Entity& entity, uint32_t place) const;
  Entity* FindSingle() const;
  void MakeRoom();
  void CloseGaps() const;

  // Most lists are short: all that they need is in one cache line.
  uint32_t _count = 0;
  mutable uint32_t _size = 0;  // including gaps: null where an entity was removed
  mutable uint32_t _activeWalks = 0;
  mutable Entity* _few[kFew];
  std::unique_ptr<Many> _many;  // null until _few becomes too small
};

}  // namespace ecs
