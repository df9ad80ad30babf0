#include "match/bullseye/bullseye_systems.h"

#include "match/bullseye/bullseye_ball_systems.h"
#include "match/bullseye/bullseye_round_systems.h"
#include "match/bullseye/bullseye_server_systems.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

template <class System>
void AddServerSystem(SystemRegistry& registry, SystemId id) {
  registry.Add(id, [](MatchBuild& build) {
    return std::make_shared<System>(build.Contexts, build.Services.Get<IMinigameServer>());
  });
}

}  // namespace

void RegisterBullseyeSystems(SystemRegistry& registry) {
  AddSystem<BullseyeMachineShotSystem>(registry, "BullseyeMachineShotSystem");
  AddSystem<BullseyeBallHitResultSystem>(registry, "BullseyeBallHitResultSystem");
  AddSystem<BullseyeNoStrokeHitResultSystem>(registry, "BullseyeNoStrokeHitResultSystem");
  AddSystem<BullseyeInboundsUpdateSystem>(registry, "BullseyeInboundsUpdateSystem");

  AddSystem<BullseyeRoundPrepareSystem>(registry, "BullseyeRoundPrepareSystem");
  registry.Add("BullseyeRoundEndingSystem", [](MatchBuild& build) {
    return std::make_shared<BullseyeRoundEndingSystem>(build.Contexts,
                                                       build.Services.Find<IMinigameServer>());
  });
  AddSystem<BullseyeGameEndingSystem>(registry, "BullseyeGameEndingSystem");

  AddServerSystem<BullseyeServerStateSystem>(registry, "BullseyeServerStateSystem");
  AddServerSystem<BullseyeServerRoundPrepareSystem>(registry, "BullseyeServerRoundPrepareSystem");
  AddSystem<BullseyeServerReadyMessageSystem>(registry, "BullseyeServerReadyMessageSystem");
  AddSystem<BullseyeServerInputSystem>(registry, "BullseyeServerInputSystem");
  AddSystem<BullseyeServerRoundStartingSystem>(registry, "BullseyeServerRoundStartingSystem");
  AddSystem<BullseyeServerRoundRunningSystem>(registry, "BullseyeServerRoundRunningSystem");
}

}  // namespace match
