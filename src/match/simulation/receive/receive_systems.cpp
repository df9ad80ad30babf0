#include "match/simulation/receive/receive_systems.h"

#include "match/simulation/receive/receive_position_system.h"
#include "match/simulation/systems/add_system.h"

namespace match {

void RegisterReceiveSystems(SystemRegistry& registry) {
  AddSystem<ReceivePositionSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<ReceivePositionSystem>(build.Contexts, *build.Config, *build.ReceiveStrategy,
                                                   build.EntityCopy);
  });
}

}  // namespace match
