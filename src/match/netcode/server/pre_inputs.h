#pragma once

#include "match/model/input_kinds.h"

namespace match {

// Creates the entity in which the server keeps a player's input until it is approved. The input may have just
// arrived, or come from a replay.
template <class Component>
InputEntity& CreatePreInput(InputContext& context, const Component& input) {
  InputEntity& entity = context.CreateEntity();
  decltype(KindOf(input))::AddPreInput(entity, input);
  return entity;
}

// Lets the server simulate the player up to the tick and send their state, without any action.
inline void CreateIdentityInput(InputContext& context, int32_t simulationTick, int32_t ownerId) {
  InputEntity& entity = context.CreateEntity();
  entity.AddPreIdentityInput(simulationTick, ownerId);
  entity.isApproved(true);
}

// Lets the server send the state of the match to a player who has come back.
inline void CreateResyncInput(InputContext& context, int32_t ownerId) {
  InputEntity& entity = context.CreateEntity();
  entity.AddPreResyncInput(ownerId);
  entity.isApproved(true);
}

}  // namespace match
