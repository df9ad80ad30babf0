#pragma once

#include "engine/core/error.h"
#include "engine/core/object.h"

namespace core {

// A non-owning handle that reads null once its target is gone. T may be an interface, and may be incomplete
// where the handle is only stored.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  template <class U>
  requires std::convertible_to<U*, T*> Ref(U* target)
      : _target(target), _life(target ? LifeOf(*target) : Life()) {}
  template <class U>
  requires std::convertible_to<U*, T*> Ref(const std::shared_ptr<U>& target) : Ref(target.get()) {}
  template <class U>
  requires(std::convertible_to<U*, T*> && !std::same_as<U, T>) Ref(const Ref<U>& other)
      : _target(other._target), _life(other._life) {}

  T* Get() const { return _life.IsAlive() ? _target : nullptr; }
  explicit operator bool() const { return _life.IsAlive(); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!_life.IsAlive()) throw InvalidOperation("the object this refers to is gone");
    return *_target;
  }

  Life GetLife() const { return _life; }
  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

 private:
  template <class>
  friend class Ref;
  T* _target = nullptr;
  Life _life;
};

}  // namespace core

template <class T>
struct std::hash<core::Ref<T>> {
  size_t operator()(const core::Ref<T>& ref) const { return std::hash<T*>()(ref.Get()); }
};
