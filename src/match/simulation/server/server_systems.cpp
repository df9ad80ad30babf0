#include "match/simulation/server/server_systems.h"

#include "match/simulation/server/ball_virtual_simulation_system.h"
#include "match/simulation/server/input_state_recorder.h"
#include "match/simulation/server/player_virtual_simulation_system.h"
#include "match/simulation/server/remove_delay_stroke_tolerance_system.h"
#include "match/simulation/server/server_input_systems.h"
#include "match/simulation/server/server_simulation_system.h"
#include "match/simulation/server/server_stroke_delay_systems.h"
#include "match/simulation/systems/add_system.h"

namespace match {

void RegisterServerSystems(SystemRegistry& registry) {
  AddSystem<ServerSimulationSystem>(registry, [&registry](MatchBuild& build) {
    return std::make_shared<ServerSimulationSystem>(build.Contexts,
                                                    registry.MakeFeature("ServerSimulationSystems", build),
                                                    build.Services.Find<IInputStateRecorder>());
  });
  AddSystem<ServerPlayerInputCreatorSystem>(registry);
  AddSystem<ServerBallInputCreatorSystem>(registry);
  AddSystem<ServerInputCleanupSystem>(registry);
  AddSystem<ServerPlayerStrokeDelayCreateSystem>(registry);
  AddSystem<ServerPlayerStrokeDelayCancelSystem>(registry);
  AddSystem<RemoveDelayStrokeToleranceSystem>(registry);

  const auto simulation = [&registry](const MatchBuild& build, SystemId systems) {
    return VirtualSimulation(*ReceiveStrategyWrapper::Create(registry, build, systems), build.EntityCopy);
  };
  AddSystem<BallVirtualSimulationSystem>(registry, [simulation](MatchBuild& build) {
    return std::make_shared<BallVirtualSimulationSystem>(build.Contexts,
                                                         simulation(build, "ServerBallSimulationSystems"));
  });
  AddSystem<PlayerVirtualSimulationSystem>(registry, [simulation](MatchBuild& build) {
    return std::make_shared<PlayerVirtualSimulationSystem>(
        build.Contexts, simulation(build, "ServerPlayerSimulationSystems"));
  });
}

}  // namespace match
