#include "match/ecs/entity_list.h"

#include "match/ecs/error.h"

namespace ecs {

bool EntityList::Add(Entity& entity) {
  if (entity._number >= _places.size())
    _places.resize(std::max<size_t>(entity._number + 1, _places.size() * 2));
  if (_places[entity._number] != 0) return false;
  // Half of the room or more must come free, or a full list would close its gaps on every change.
  if (_members.size() == _members.capacity() && _count <= _members.size() / 2 && _walks == 0) CloseGaps();
  _members.push_back(&entity);
  _places[entity._number] = uint32_t(_members.size());
  ++_count;
  return true;
}

Entity* EntityList::Single() const {
  if (_count > 1) throw Error("expected a single entity, but there are " + std::to_string(_count));
  if (_count == 0) return nullptr;
  return *std::find_if(_members.begin(), _members.end(), [](Entity* entity) { return entity != nullptr; });
}

Entity& EntityList::Only() const {
  if (_count == 0) throw Error("expected a single entity, but there is none");
  return *Single();
}

bool EntityList::Remove(Entity& entity) {
  if (!Contains(entity)) return false;
  const uint32_t place = std::exchange(_places[entity._number], 0) - 1;
  --_count;
  if (place + 1 == _members.size() && _walks == 0) {
    _members.pop_back();
  } else {
    _members[place] = nullptr;
  }
  return true;
}

void EntityList::Clear() {
  for (Entity*& entity : _members) {
    if (entity) _places[std::exchange(entity, nullptr)->_number] = 0;
  }
  _count = 0;
  if (_walks == 0) _members.clear();
}

void EntityList::CloseGaps() const {
  if (_count == _members.size()) return;
  uint32_t place = 0;
  for (Entity* entity : _members) {
    if (!entity) continue;
    _members[place++] = entity;
    _places[entity->_number] = place;
  }
  _members.resize(place);
}

}  // namespace ecs
