#include "match/ecs/entity_list.h"

#include "match/ecs/error.h"

namespace ecs {

bool EntityList::Add(Entity& entity) {
  if (Contains(entity)) return false;
  if (_size == Room()) MakeRoom();
  Members()[_size++] = &entity;
  SetPlace(entity, _size);
  ++_count;
  return true;
}

void EntityList::SetPlace(const Entity& entity, uint32_t place) const {
  if (!_many) return;
  std::vector<uint32_t>& places = _many->places;
  if (entity._number >= places.size()) places.resize(std::max<size_t>(entity._number + 1, places.size() * 2));
  places[entity._number] = place;
}

void EntityList::MakeRoom() {
  // Closes gaps only if at least half of the places are free. Otherwise the list grows, because an almost
  // full one would have to close its gaps on every change.
  if (_count <= _size / 2 && _activeWalks == 0) return CloseGaps();
  if (!_many) {
    auto many = std::make_unique<Many>();
    many->members.assign(_few, _few + _size);
    _many = std::move(many);
    for (uint32_t i = 0; i < _size; ++i)
      if (_few[i]) SetPlace(*_few[i], i + 1);
  }
  _many->members.resize(_size * 2);
}

Entity* EntityList::FindSingle() const {
  if (_count > 1) throw Error("expected a single entity, but there are " + std::to_string(_count));
  return *std::find_if(Members(), Members() + _size, [](Entity* entity) { return entity != nullptr; });
}

Entity& EntityList::Only() const {
  if (_count == 0) throw Error("expected a single entity, but there is none");
  return *Single();
}

bool EntityList::Remove(Entity& entity) {
  const uint32_t place = PlaceOf(entity);
  if (place == 0) return false;
  SetPlace(entity, 0);
  --_count;
  if (place == _size && _activeWalks == 0) {
    --_size;
  } else {
    Members()[place - 1] = nullptr;
  }
  return true;
}

void EntityList::Clear() {
  for (uint32_t i = 0; i < _size; ++i) {
    if (const Entity* entity = std::exchange(Members()[i], nullptr)) SetPlace(*entity, 0);
  }
  _count = 0;
  if (_activeWalks == 0) _size = 0;
}

void EntityList::CloseGaps() const {
  uint32_t place = 0;
  for (uint32_t i = 0; i < _size; ++i) {
    Entity* entity = Members()[i];
    if (!entity) continue;
    Members()[place++] = entity;
    SetPlace(*entity, place);
  }
  _size = place;
}

}  // namespace ecs
