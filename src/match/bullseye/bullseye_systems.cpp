#include "match/bullseye/bullseye_systems.h"

#include "match/bullseye/bullseye_ball_systems.h"
#include "match/bullseye/bullseye_result.h"
#include "match/bullseye/bullseye_round_systems.h"
#include "match/bullseye/bullseye_server_systems.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

template <class System>
void AddServerSystem(SystemRegistry& registry) {
  AddSystem<System>(registry, [](MatchBuild& build) {
    return std::make_shared<System>(build.Contexts, build.Services.Get<IMinigameServer>());
  });
}

}  // namespace

void RegisterBullseyeSystems(SystemRegistry& registry) {
  AddSystem<BullseyeMachineShotSystem>(registry);
  AddSystem<BullseyeBallHitResultSystem>(registry);
  AddSystem<BullseyeNoStrokeHitResultSystem>(registry);
  AddSystem<BullseyeInboundsUpdateSystem>(registry);

  AddSystem<BullseyeRoundPrepareSystem>(registry);
  AddSystem<BullseyeRoundEndingSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BullseyeRoundEndingSystem>(build.Contexts,
                                                       build.Services.Find<IMinigameServer>());
  });
  AddSystem<BullseyeGameEndingSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BullseyeGameEndingSystem>(build.Contexts, build.Services.Find<IBullseyeResult>());
  });

  AddServerSystem<BullseyeServerStateSystem>(registry);
  AddServerSystem<BullseyeServerRoundPrepareSystem>(registry);
  AddSystem<BullseyeServerReadyMessageSystem>(registry);
  AddSystem<BullseyeServerInputSystem>(registry);
  AddSystem<BullseyeServerRoundStartingSystem>(registry);
  AddSystem<BullseyeServerRoundRunningSystem>(registry);
}

}  // namespace match
