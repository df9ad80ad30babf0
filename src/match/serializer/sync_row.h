#pragma once

#include "match/ecs/pending_component.h"
#include "match/serializer/snapshot_fields.h"

namespace match {

// How one component travels in snapshots. A flag has no fields: it travels as one true.
struct SyncRow {
  std::string_view name;
  uint16_t remote, game, history;  // the component's number in each context; snapshots use `remote`

  void (*visit)(void* component, SnapshotFields& fields) = nullptr;
  // Reads into a fresh instance, which replaces the entity's component.
  void (*read)(ecs::Entity& entity, uint16_t component, SnapshotFields& fields) = nullptr;
  // Replaces the client's component with the one that the server sent. Null if a plain copy will do: set only
  // for components with values that snapshots leave out.
  void (*takeOver)(ecs::Entity& entity, uint16_t component, const void* sent) = nullptr;

  bool IsFlag() const { return !visit; }
};

// The rows of all shared components, ordered by `remote`. The build generates them from the catalogue;
// special_components.cpp adds what the catalogue can't express.
std::span<const SyncRow> SyncRows();

template <class Component>
void VisitAs(void* component, SnapshotFields& fields) {
  VisitFields(*static_cast<Component*>(component), fields);
}

template <class Component>
void ReadAs(ecs::Entity& entity, uint16_t number, SnapshotFields& fields) {
  ecs::PendingComponent<Component> spare(entity, number);
  *spare = Component();
  VisitFields(*spare, fields);
  spare.Replace();
}

template <class Component>
void TakeOverAs(ecs::Entity& entity, uint16_t number, const void* sent) {
  ecs::PendingComponent<Component> spare(entity, number);
  *spare = *static_cast<const Component*>(sent);
  Corrected(*spare, *static_cast<const Component*>(entity.Instance(number)), entity);
  spare.Replace();
}

}  // namespace match
