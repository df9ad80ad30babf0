#pragma once

namespace core {

class Transform;

// The children of one transform, or the roots of a scene, in order.
//
// Removing one leaves a hole, which is closed when an index is next needed: so destroying costs the same
// among ten siblings as among ten thousand. Children may be added and removed during a walk:
//
//   for (Transform& child : transform.Children()) child.GetObject().Destroy();
class Siblings {
 public:
  size_t Count() const { return _slots.size() - _holes; }
  Transform& operator[](size_t index) const;
  size_t IndexOf(const Transform& sibling) const;

  class Walk {
   public:
    explicit Walk(const Siblings& siblings);
    Walk(const Walk&) = delete;
    Walk& operator=(const Walk&) = delete;
    ~Walk() { --_siblings._activeWalks; }
    Transform& operator*() const { return *_siblings._slots[_slot]; }
    Walk& operator++() {
      ++_slot;
      SkipHoles();
      return *this;
    }
    bool operator==(std::default_sentinel_t) const { return _slot == _end; }

   private:
    void SkipHoles() {
      while (_slot != _end && !_siblings._slots[_slot]) ++_slot;
    }
    const Siblings& _siblings;
    size_t _slot = 0;
    const size_t _end;  // children added during the walk aren't visited
  };
  Walk begin() const { return Walk(*this); }
  std::default_sentinel_t end() const { return {}; }

 private:
  friend class Transform;
  friend class SceneObject;
  friend class Scene;
  void Add(Transform& sibling);
  void Remove(Transform& sibling);
  void Move(Transform& sibling, size_t index);
  void CloseHoles() const;
  size_t SlotOf(size_t index) const;

  mutable std::vector<Transform*> _slots;
  mutable size_t _holes = 0;
  mutable int _activeWalks = 0;
};

}  // namespace core
