#include "backend/events/grand_tour.h"
#include "backend/handlers/handlers.h"
#include "backend/wallet.h"

namespace backend {

using foundation::TarrowCodes;

static std::string ClaimOf(const json::Value& marker) { return "trophyRoad/" + marker["UID"].Text(); }

// Prizes for reaching certain numbers of trophies.
void AddTrophyRoadHandler(Routes& routes, Services& services) {
  routes.Add("metagame.trophyRoadHandler.getPlayerProgression", [&](const Request& request) {
    const Wallet wallet(request.Asker());
    const int64_t highest = wallet.Balance("maxTrophies");
    const json::Value road = services.documents.Content("trophy_road");
    json::Value markers = json::Array();
    std::pair<int64_t, int64_t> achieved, claimed;  // trophies and id of the highest marker
    for (json::Value marker : road.At("markers").Items()) {
      const bool isClaimed = wallet.HasClaimed(ClaimOf(marker));
      const std::pair its{marker["trophyCount"].Int(), marker["markerID"].Int()};
      if (its.first <= highest) achieved = std::max(achieved, its);
      if (isClaimed) claimed = std::max(claimed, its);
      marker.Set("isClaimed", isClaimed);
      markers.Add(marker);
    }
    json::Value answer = json::Object();
    const bool hasGrandTour = GrandTourSeason::IsOn(services);
    if (hasGrandTour) {
      GrandTour grandTour(request.Asker(), services);
      answer.Set("grandTourCurrent", grandTour.Current());
      if (const json::Value previous = grandTour.Previous(); !previous.IsNull())
        answer.Set("grandTourPrevious", previous);
      json::Value prizes = grandTour.TakePrizes();
      // Games add these prizes to the balances that they show. Only a game that is starting may get them twice,
      // as it loads its balances afterwards.
      if (prizes.IsNull() && request.session.isStarting) prizes = grandTour.GivenPrizes();
      if (!prizes.IsNull()) answer.Set("rewards", std::move(prizes));
    }
    answer.Set("regularTours", json::Object({{"name", road["name"]},
                                             {"id", road["name"]},
                                             {"ongoing", true},
                                             {"separateGrandTour", hasGrandTour},
                                             {"markers", markers},
                                             {"lastMarkerAchieved", achieved.second},
                                             {"lastMarkerClaimed", claimed.second},
                                             {"maxTrophiesAchieved", highest},
                                             {"trophies", wallet.Balance("trophies")}}));
    return answer;
  });

  routes.Add("metagame.trophyRoadHandler.claimMarker", [&](const Request& request) {
    Player& player = request.Asker();
    Wallet wallet(player);
    const json::Value road = services.documents.Content("trophy_road");
    const auto markers = road.At("markers").Items();
    const auto marker = std::ranges::find_if(
        markers, [&](const auto& marker) { return marker["UID"] == request.parameters["id"]; });
    if (marker == markers.end()) throw Refusal(TarrowCodes::NotFound, "there is no such marker");
    if (const char* reason = WhyNotClaim(*marker, wallet.Balance("maxTrophies"), wallet, services.clock))
      throw Refusal(TarrowCodes::Forbidden, reason);
    wallet.Claim(ClaimOf(*marker));
    return json::Object({{"rewards", wallet.Grant(services, PrizesOf(*marker), "trophyRoad")}});
  });

  routes.Add("metagame.trophyRoadHandler.claimGrandTourMarker", [&](const Request& request) {
    Player& player = request.Asker();
    if (!GrandTourSeason::IsOn(services)) throw Refusal(TarrowCodes::NotFound, "no grand tour is running");
    return json::Object(
        {{"rewards",
          GrandTour(player, services).Claim(request.parameters["id"], request.parameters["instanceId"])}});
  });
}

}  // namespace backend
