#include "backend/handlers/handlers.h"
#include "backend/minigames.h"

namespace backend {

static Minigame Asked(Services& services, const Request& request) {
  return Minigame(services, request.Asker(), request.parameters.At("gameType").Text());
}

// Minigames that clients play by themselves, and report.
void AddMinigameHandler(Routes& routes, Services& services) {
  const std::string handler = "metagame.miniGameHandler.";
  routes.Add(handler + "getMinigameTemplate",
             [&](const Request& request) { return Asked(services, request).Template(); });
  routes.Add(handler + "startMatch", [&](const Request& request) {
    const json::Value isContinue = request.parameters["isContinue"];
    if (isContinue.IsBool() && isContinue.Bool())
      throw Refusal(foundation::TarrowCodes::Forbidden, "matches can't be prolonged");
    return Asked(services, request).Start();
  });
  routes.Add(handler + "trackProgress", [&](const Request& request) {
    Asked(services, request).Track(request.parameters);
    return json::Object();
  });
  routes.Add(handler + "rejoinMatch",
             [&](const Request& request) { return Asked(services, request).Rejoin(); });
  routes.Add(handler + "finishMatch",
             [&](const Request& request) { return Asked(services, request).Finish(request.parameters); });
  routes.Add(handler + "claimMilestoneRewards", [&](const Request& request) {
    const auto points = static_cast<int32_t>(request.parameters.At("milestoneXP").Int());
    return json::Object({{"rewards", Asked(services, request).ClaimUpTo(points)}});
  });

  // The academy opens once its prizes stand in a document.
  routes.Add("metagame.gachaHandler.getAndPreparePlayerGacha", [](const Request&) {
    return json::Object({{"response", nullptr}});
  });
}

}  // namespace backend
