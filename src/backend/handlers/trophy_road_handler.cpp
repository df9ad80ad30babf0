#include "backend/handlers/handlers.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "metagame/model/seasons/trophy_road.h"

namespace backend {

using foundation::TarrowCodes;

static std::string ClaimOf(const json::Value& marker) { return "trophyRoad/" + marker["UID"].Text(); }

// Prizes at so many trophies. No grand tour is running.
void AddTrophyRoadHandler(Routes& routes, Services& services) {
  routes.Add("metagame.trophyRoadHandler.getPlayerProgression", [&](const Request& request) {
    const Wallet wallet(request.Asker());
    const int64_t highest = wallet.Balance("maxTrophies");
    const json::Value road = services.documents.Content("trophy_road");
    json::Value markers = json::Array();
    std::pair<int64_t, int64_t> achieved, claimed;  // trophies and marker: the furthest
    for (json::Value marker : road.At("markers").Items()) {
      const bool isClaimed = wallet.HasClaimed(ClaimOf(marker));
      const std::pair its{marker["trophyCount"].Int(), marker["markerID"].Int()};
      if (its.first <= highest) achieved = std::max(achieved, its);
      if (isClaimed) claimed = std::max(claimed, its);
      marker.Set("isClaimed", isClaimed);
      markers.Add(marker);
    }
    return json::Object({{"regularTours", json::Object({{"name", road["name"]},
                                                        {"id", road["name"]},
                                                        {"ongoing", true},
                                                        {"markers", markers},
                                                        {"lastMarkerAchieved", achieved.second},
                                                        {"lastMarkerClaimed", claimed.second},
                                                        {"maxTrophiesAchieved", highest},
                                                        {"trophies", wallet.Balance("trophies")}})}});
  });

  routes.Add("metagame.trophyRoadHandler.claimMarker", [&](const Request& request) {
    Player& player = request.Asker();
    Wallet wallet(player);
    const json::Value road = services.documents.Content("trophy_road");
    const auto markers = road.At("markers").Items();
    const auto marker = std::ranges::find_if(
        markers, [&](const auto& marker) { return marker["UID"] == request.parameters["id"]; });
    if (marker == markers.end()) throw Refusal(TarrowCodes::NotFound, "there is no such marker");
    if ((*marker)["trophyCount"].Int() > wallet.Balance("maxTrophies"))
      throw Refusal(TarrowCodes::Forbidden, "not enough trophies");
    wallet.Claim(ClaimOf(*marker));
    const auto prizes = json::Read<metagame::PrizesSpec>((*marker)["rewards"], json::Lenient, "trophy_road");
    json::Value rewards = json::Array();
    for (const auto& [id, quantity] : prizes.GetRewardAndMaxAmountValuePairs())
      rewards.Add(json::Object({{"id", id}, {"quantity", quantity}}));
    return json::Object({{"rewards", wallet.Grant(services, rewards, "trophyRoad")}});
  });

  routes.Add("metagame.trophyRoadHandler.claimGrandTourMarker", [](const Request& request) -> json::Value {
    request.Asker();
    throw Refusal(TarrowCodes::NotFound, "no grand tour is running");
  });
}

}  // namespace backend
