#pragma once

#include "engine/core/enumeration.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

ENUM(ClientMatchKind, int32_t, Tour, BossMode, Replay, Bullseye, FreeKick, PopABarrel, Practice)

// What a client runs in each fixed step, in each frame, late in the frame, and after the camera was placed.
struct ClientSystemLists {
  std::vector<SystemId> Fixed, Update, LateUpdate, LateUpdatePostCamera;
};
const ClientSystemLists& ClientSystemListsOf(ClientMatchKind kind);

void RegisterClientFeatures(SystemRegistry& registry);

}  // namespace match
