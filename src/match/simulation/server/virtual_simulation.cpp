/*
 * Copies an entity into a separate world, steps that world and serializes the copy, so the source
 * entity itself isn't stepped.
 */
#include "match/simulation/server/virtual_simulation.h"

#include "match/model/game_context.h"
#include "match/serializer/entity_network_serializer.h"

namespace match {

// Although const, this changes the one world it holds, so calls on the same object must not
// overlap.
void VirtualSimulation::Write(const GameEntity& entity, int32_t simulationTicks, float timeScaleFactor,
                              INetworkWriter& writer) const {
  _world.Clear();
  GameContext& game = _world.Contexts->game;
  game.SetTimeScale(timeScaleFactor);
  GameEntity& copy = game.CreateEntity();
  _entityCopy->CopyEntity(entity, copy);
  copy.isClockable(true);
  for (int32_t i = 0; i < simulationTicks; ++i) _world.Step();
  EntityNetworkSerializer::Serialize(copy, writer);
  _world.Clear();
}

}  // namespace match
