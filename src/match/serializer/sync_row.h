#pragma once

#include "match/model/game_components_lookup.h"
#include "match/model/history_components_lookup.h"
#include "match/model/remote_state_components_lookup.h"
#include "match/serializer/snapshot_fields.h"

namespace ecs {
class Entity;
}

namespace match {

// How one component travels in snapshots. A flag has no fields: it travels as one true.
struct SyncRow {
  std::string_view name;
  uint16_t remote, game, history;  // its number in each context; on the wire it goes by the remote state's

  void (*visit)(void* component, SnapshotFields& fields) = nullptr;
  // Reads into a fresh instance, which replaces the entity's component.
  void (*read)(ecs::Entity& entity, uint16_t component, SnapshotFields& fields) = nullptr;
  // Takes over a component where a plain copy would lose what only the target knows.
  void (*takeOver)(ecs::Entity& target, uint16_t component, const ecs::Entity& source,
                   uint16_t sourceComponent) = nullptr;

  bool IsFlag() const { return !visit; }
};

std::span<const SyncRow> BallRows();
std::span<const SyncRow> PlayerRows();
std::span<const SyncRow> SkillRows();
std::span<const SyncRow> SignatureMoveRows();

}  // namespace match
