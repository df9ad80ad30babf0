#pragma once

#include "match/ecs/entity_list.h"

namespace ecs {

// A live set of entities, in the order in which they joined: those that pass a matcher, or those that an
// index finds under one key. It is a view: cheap to copy, valid as long as its context. A loop over it may
// change, create and destroy entities; it skips those that leave meanwhile and doesn't reach those that join.
template <class E>
class Group {
 public:
  explicit Group(const EntityList& members) : _members(&members) {}

  uint32_t Count() const { return _members->Count(); }
  bool IsEmpty() const { return Count() == 0; }
  bool Contains(const E& entity) const { return _members->Contains(entity); }
  const EntityList& Members() const { return *_members; }

  // Returns null if the group is empty. Throws if it has several entities.
  E* GetSingleEntity() const { return static_cast<E*>(_members->Single()); }
  // Returns the group's only entity. Throws if there is none, or more than one.
  E& Single() const { return static_cast<E&>(_members->Only()); }
  // The members as they are now, to sort or to keep for a while.
  std::vector<E*> GetEntities() const {
    std::vector<E*> entities;
    entities.reserve(Count());
    for (E& entity : *this) entities.push_back(&entity);
    return entities;
  }

  class Iterator {
   public:
    explicit Iterator(const EntityList& list) : _walk(list) {}
    E& operator*() const { return static_cast<E&>(*_walk.Current()); }
    Iterator& operator++() {
      _walk.Next();
      return *this;
    }
    bool operator==(std::default_sentinel_t) const { return _walk.IsAtEnd(); }

   private:
    EntityList::Walk _walk;
  };
  Iterator begin() const { return Iterator(*_members); }
  std::default_sentinel_t end() const { return {}; }

 private:
  const EntityList* _members;
};

}  // namespace ecs
