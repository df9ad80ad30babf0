#include "engine/core/siblings.h"

#include "engine/core/error.h"
#include "engine/core/transform.h"

namespace core {

Siblings::Walk::Walk(const Siblings& siblings) : _siblings(siblings), _end(siblings._slots.size()) {
  ++siblings._activeWalks;
  SkipHoles();
}

void Siblings::Add(Transform& sibling) {
  if (_holes > _slots.size() / 2) CloseHoles();
  sibling._slot = _slots.size();
  _slots.push_back(&sibling);
}

void Siblings::Remove(Transform& sibling) {
  _slots[sibling._slot] = nullptr;
  ++_holes;
  if (_activeWalks > 0) return;
  while (!_slots.empty() && !_slots.back()) {
    _slots.pop_back();
    --_holes;
  }
}

void Siblings::Move(Transform& sibling, size_t index) {
  const size_t to = SlotOf(std::min(index, Count() - 1));  // may close holes, which changes `_slot`
  const size_t from = sibling._slot;
  if (from < to)
    std::rotate(_slots.begin() + from, _slots.begin() + from + 1, _slots.begin() + to + 1);
  else
    std::rotate(_slots.begin() + to, _slots.begin() + from, _slots.begin() + from + 1);
  for (size_t slot = std::min(from, to); slot <= std::max(from, to); ++slot)
    if (_slots[slot]) _slots[slot]->_slot = slot;
}

void Siblings::CloseHoles() const {
  if (_holes == 0 || _activeWalks > 0) return;
  std::erase(_slots, nullptr);
  _holes = 0;
  for (size_t slot = 0; slot < _slots.size(); ++slot) _slots[slot]->_slot = slot;
}

size_t Siblings::SlotOf(size_t index) const {
  CloseHoles();
  if (_holes == 0) return index;
  for (size_t slot = 0;; ++slot)  // holes stay open during a walk
    if (_slots[slot] && index-- == 0) return slot;
}

Transform& Siblings::operator[](size_t index) const {
  if (index >= Count())
    throw OutOfRange("there is no child " + std::to_string(index) + " among " + std::to_string(Count()));
  return *_slots[SlotOf(index)];
}

size_t Siblings::IndexOf(const Transform& sibling) const {
  CloseHoles();
  if (_holes == 0) return sibling._slot;
  return static_cast<size_t>(std::count_if(_slots.begin(), _slots.begin() + sibling._slot,
                                           [](const Transform* other) { return other != nullptr; }));
}

}  // namespace core
