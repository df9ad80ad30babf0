#pragma once

#include "match/ecs/entity.h"

namespace ecs {

// One component of an entity, for code that works with every context that has this component. Base of the
// generated I<Name>Entity. Small: pass it by value.
class ComponentView {
 public:
  ComponentView(ecs::Entity& entity, uint32_t component) : _entity(&entity), _component(component) {}

  ecs::Entity& Entity() const { return *_entity; }
  uint32_t Component() const { return _component; }

 protected:
  bool Has() const { return _entity->Has(_component); }
  void SetFlag(bool value) const { _entity->SetFlag(_component, value); }
  void Remove() const { _entity->RemoveComponent(_component); }
  void* Present() const { return _entity->Instance(_component); }

 private:
  ecs::Entity* _entity;
  uint32_t _component;
};

}  // namespace ecs
