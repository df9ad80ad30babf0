#include "backend/events/boss_mode.h"
#include "backend/handlers/handlers.h"

namespace backend {

// Matches against giants, which clients play by themselves. What they report of them besides is for analytics.
void AddBossModeHandler(Routes& routes, Services& services) {
  const std::string handler = "metagame.bossModeHandler.";
  routes.Add(handler + "startMatch", [&](const Request& request) {
    BossMode(services, request.Asker()).StartMatch();
    return json::Object();
  });
  routes.Add(handler + "consumeEnergyDrink", [&](const Request& request) {
    BossMode(services, request.Asker()).UseEnergyDrink();
    return json::Object();
  });
  routes.Add(handler + "completeStage", [&](const Request& request) {
    const auto stage = static_cast<int32_t>(request.parameters.Int("stage"));
    return json::Object({{"hasPendingReward", BossMode(services, request.Asker()).CompleteStage(stage)}});
  });
  routes.Add(handler + "claimReward", [&](const Request& request) {
    return json::Object({{"rewards", BossMode(services, request.Asker()).ClaimReward()}});
  });
}

}  // namespace backend
