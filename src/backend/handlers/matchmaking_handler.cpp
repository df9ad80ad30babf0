#include "backend/handlers/handlers.h"
#include "backend/matches/matchmaker.h"

namespace backend {

// Players look for opponents. The match itself comes as a push, once a server has created it.
void AddMatchmakingHandler(Routes& routes, Services& services, Matchmaker& matchmaker) {
  for (const MatchKind& kind : MatchKinds())
    routes.Add(kind.findRoute, [&](const Request& request) {
      return json::Object({{"estimatedTime", matchmaker.Find(kind, request)}});
    });

  const std::pair<const char*, void (Matchmaker::*)(const std::string&)> others[] = {
      {"metagame.matchmakingHandler.cancelMatchmaking", &Matchmaker::Cancel},
      {"metagame.matchmakingHandler.rematch", &Matchmaker::Rematch},
      {"metagame.matchmakingHandler.cancelRematch", &Matchmaker::CancelRematch}};
  for (const auto& [route, action] : others)
    routes.Add(route, [&matchmaker, action = action](const Request& request) {
      (matchmaker.*action)(request.Asker().id);
      return json::Object();
    });

  routes.Add("metagame.matchInfoHandler.getMatchInfo", [&](const Request& request) {
    return json::Object({{"match", services.matches.Of(request.Asker().id)}});
  });

  routes.Add("metagame.matchHandler.matchHistory", [](const Request& request) {
    const json::Value& history = request.Asker().data["matchHistory"];
    return json::Object({{"matchHistory", history.IsArray() ? history : json::Array()}});
  });

  routes.Add("metagame.matchmakingHandler.getRoomsForPing", [&](const Request&) {
    json::Value regions = json::Object();
    for (const auto& [region, hosts] : matchmaker.Servers().HostsByRegion()) {
      json::Value list = json::Array();
      // Clients ping host names only, not addresses.
      for (const std::string& host : hosts) list.Add(host == "127.0.0.1" ? "localhost" : host);
      regions.Set(region, list);
    }
    if (regions.Size() == 0) matchmaker.LogMissingServers();  // games look for no match without a region
    return json::Object({{"ips", regions}});
  });
}

}  // namespace backend
