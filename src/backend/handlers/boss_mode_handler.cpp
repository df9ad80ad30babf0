#include "backend/events/boss_mode.h"
#include "backend/handlers/handlers.h"
#include "backend/matches/match_history.h"
#include "backend/matches/own_match.h"
#include "protos/match_ended.pb.h"

namespace backend {

// Matches against giants, which clients play by themselves.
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
  // Only "result" goes into the match history, the rest is for analytics. There is no "result" if the game
  // was closed during the match.
  routes.Add(handler + "matchFinished", [&](const Request& request) {
    if (const json::Value played = request.parameters["result"]; played.IsObject())
      RememberMatch(services, ReadOwnMatch(played, request.Asker().id), EndedMatchKind::BossMode, {});
    return json::Object();
  });
  routes.Add(handler + "claimReward", [&](const Request& request) {
    return json::Object({{"rewards", BossMode(services, request.Asker()).ClaimReward()}});
  });
}

}  // namespace backend
