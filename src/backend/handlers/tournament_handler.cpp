#include "backend/events/tournaments.h"
#include "backend/handlers/handlers.h"
#include "engine/core/fields.h"

namespace backend {

void AddTournamentHandler(Routes& routes, Services& services) {
  const std::string handler = "metagame.eventsHandler.";
  routes.Add(handler + "getPlayerTournament",
             [&](const Request& request) { return Tournaments(services, request.Asker()).Answer(); });
  routes.Add(handler + "tournamentSignUp", [&](const Request& request) {
    Tournaments tournaments(services, request.Asker());
    tournaments.SignUp(request.parameters.Text("league"), request.parameters["forceGems"] == true,
                       request.parameters["metadata"]);
    return tournaments.Answer();
  });
  routes.Add(handler + "getCurrentTournamentBracket", [&](const Request& request) {
    const std::string bracket = json::ToText(request.parameters["bracketId"]);
    return json::Object({{"bracket", Tournaments(services, request.Asker()).Bracket(bracket)}});
  });
  routes.Add(handler + "getTournamentScoreCard", [&](const Request& request) {
    const std::string player = request.parameters.Text("playerPublicID");
    return json::Object({{"scoresByRound", Tournaments(services, request.Asker()).ScoreCard(player)}});
  });
  routes.Add(handler + "claimTournamentReward", [&](const Request& request) {
    const auto round = static_cast<metagame::TournamentRoundType>(request.parameters.Int("round"));
    return Tournaments(services, request.Asker()).Claim(round);
  });
  routes.Add(handler + "expireTournamentTryAgain", [&](const Request& request) {
    Tournaments(services, request.Asker()).ExpireTryAgain();
    return json::Object();
  });
}

}  // namespace backend
