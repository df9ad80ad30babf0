#pragma once

#include "match/model/input_kinds.h"

namespace match {

// A player's input as the server keeps it until it is approved, whether it has just arrived or comes from a
// replay.
template <class Component>
InputEntity& CreatePreInput(InputContext& context, const Component& input) {
  InputEntity& entity = context.CreateEntity();
  decltype(KindOf(input))::AddPreInput(entity, input);
  return entity;
}

// Takes the player to the tick and tells them their state, without doing anything.
inline void CreateIdentityInput(InputContext& context, int32_t simulationTick, int32_t ownerId) {
  InputEntity& entity = context.CreateEntity();
  entity.AddPreIdentityInput(simulationTick, ownerId);
  entity.isApproved(true);
}

// Tells a player who has come back all of his state.
inline void CreateResyncInput(InputContext& context, int32_t ownerId) {
  InputEntity& entity = context.CreateEntity();
  entity.AddPreResyncInput(ownerId);
  entity.isApproved(true);
}

}  // namespace match
