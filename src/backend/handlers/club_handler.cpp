#include "backend/chat.h"
#include "backend/handlers/handlers.h"

namespace backend {

// Players' clubs: "clubId" in the player's file.
void AddClubHandler(Routes& routes, Services& services) {
  routes.Add("metagame.clubHandler.authorizeInChat", [&](const Request& request) {
    const Player& player = request.Asker();
    const json::Value& club = player.data["clubId"];
    if (!club.IsText()) throw Refusal(foundation::TarrowCodes::NotFound, "you are in no club");
    if (!services.chat) throw Refusal(foundation::TarrowCodes::Maintenance, "there is no chat");
    return json::Object({{"password", services.chat->Authorize(player.id, club.Text())}});
  });

  constexpr int64_t week = 7 * 86400;
  routes.Add("metagame.clubHandler.getPlayerClub", [&](const Request&) {
    return json::Object({{"league", json::Object({{"notInLeagues", true},
                                                  {"cycleChanged", false},
                                                  {"earnings", 0},
                                                  {"rank", 0},
                                                  {"cycleStartedAt", services.clock.TextIn(0)},
                                                  {"validUntil", services.clock.TextIn(week)}})}});
  });
  routes.Add("metagame.clubHandler.getClubCompetitionStatus", [&](const Request&) {
    const std::string end = services.clock.TextIn(week);
    return json::Object(
        {{"currentCompetitionEndTime", end}, {"currentCompetitionRewardEligibilityTime", end}});
  });
  routes.Add("metagame.clubSlamHandler.getClubSlamStatusForPlayer", [&](const Request&) {
    return json::Object({{"cycleInformation", json::Object({{"division", "beginner"},
                                                            {"status", "nocycle"},
                                                            {"startTime", services.clock.TextIn(0)},
                                                            {"endTime", services.clock.TextIn(week)}})}});
  });
}

}  // namespace backend
