#include "backend/clubs/cheers.h"
#include "backend/clubs/clubs.h"
#include "backend/handlers/handlers.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;

// Returns the open requests in a player's club, including the player's own. Reads only the documents of
// members who may have one: every game asks for this list at its start.
static std::vector<CheerRequest> OpenRequestsInClub(const Player& player, Services& services) {
  std::vector<CheerRequest> requests;
  if (const auto club = Clubs(services).Of(player))
    for (const metagame::ClubMember& entry : club->Members) {
      const auto summary = services.players.Summary(entry.Id);
      if (!summary || !CheerRequest::MayBeOpen(services, *summary)) continue;
      if (Player* const member = services.players.Find(entry.Id))
        if (auto request = CheerRequest::Of(services, *member)) requests.push_back(std::move(*request));
    }
  return requests;
}

// Members of a club cheer each other's bags on.
void AddCheerHandler(Routes& routes, Services& services) {
  routes.Add("metagame.clubChestCheerUpHandler.getRequests", [&](const Request& request) {
    json::Value requests = json::Array();
    for (const CheerRequest& open : OpenRequestsInClub(request.Asker(), services))
      requests.Add(open.ToJson(request.Asker().id));
    return json::Object({{"requests", requests}});
  });

  routes.Add("metagame.clubChestCheerUpHandler.createRequest", [&](const Request& request) {
    const auto slot = request.parameters.Int("slot");
    return json::Object({{"requestId", CheerRequest::Create(services, request.Asker(), slot).Id()}});
  });

  routes.Add("metagame.clubChestCheerUpHandler.sendCheerUp", [&](const Request& request) {
    Player& player = request.Asker();
    const std::string id = request.parameters.Text("requestId");
    for (CheerRequest& open : OpenRequestsInClub(player, services))
      if (open.Id() == id && open.CanBeCheeredBy(player))
        return json::Object({{"softCurrencyDelta", open.Cheer(player)}});
    throw Refusal(TarrowCodes::ExpiredCheerUpRequest, "this bag needs no cheers any more");
  });

  routes.Add("metagame.clubChestCheerUpHandler.sendCheerUpToAll", [&](const Request& request) {
    Player& player = request.Asker();
    int64_t coins = 0;
    for (CheerRequest& open : OpenRequestsInClub(player, services))
      if (open.CanBeCheeredBy(player)) coins += open.Cheer(player);
    return json::Object({{"softCurrencyDelta", coins}});
  });
}

}  // namespace backend
