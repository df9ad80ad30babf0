#pragma once

#include "match/ecs/entity.h"
#include "match/ecs/slab.h"

namespace ecs {

// A component instance from the entity's pool, to be filled and then passed to the entity with Add or
// Replace. Otherwise it returns to the pool.
template <class Component>
class PendingComponent {
  static_assert(std::is_copy_assignable_v<Component>, "entities are copied for simulations that look ahead");

 public:
  PendingComponent(Entity& entity, uint32_t component)
      : _entity(entity),
        _component(component),
        _instance(static_cast<Component*>(entity.TakeInstance(component, kInstanceType<Component>))) {}
  ~PendingComponent() {
    if (_instance) _entity.GiveBack(_component, _instance);
  }
  PendingComponent(const PendingComponent&) = delete;
  PendingComponent& operator=(const PendingComponent&) = delete;

  Component& operator*() const { return *_instance; }
  Component* operator->() const { return _instance; }

  void Add() {
    _entity.AddComponent(_component, _instance);
    _instance = nullptr;
  }
  void Replace() {
    _entity.ReplaceComponent(_component, _instance);
    _instance = nullptr;
  }

 private:
  Entity& _entity;
  const uint32_t _component;
  Component* _instance;
};

}  // namespace ecs
