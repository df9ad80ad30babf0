#pragma once

#include "engine/core/life.h"

namespace core {

// Base of everything a Ref may name or an Event may call: scene objects, behaviours, screens, services.
class Object {
 public:
  Object() : _life(Life::Begin()) {}
  virtual ~Object() { _life.End(); }
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  Life GetLife() const { return _life; }
  bool IsAlive() const { return _life.IsAlive(); }

  // From now on every Ref to this reads null and no event calls it; the memory stays until its owner frees
  // it.
  void EndLife() { _life.End(); }

 private:
  Life _life;
};

// Objects whose last owner has released them while their own code may still be running. Emptied at the end of
// each frame.
class Graveyard {
 public:
  static void Bury(Object* object);
  static void Empty();
};

// Creates a shared object whose own callbacks may drop the last pointer to it. Refs to it read null at once,
// but its memory stays until the end of the frame.
template <class T, class... Args>
std::shared_ptr<T> Make(Args&&... args) {
  return std::shared_ptr<T>(new T(std::forward<Args>(args)...), [](T* object) { Graveyard::Bury(object); });
}

template <class T>
Life LifeOf(const T& target) {
  if constexpr (std::is_base_of_v<Object, T>)
    return target.GetLife();
  else
    return dynamic_cast<const Object&>(target).GetLife();
}

}  // namespace core
