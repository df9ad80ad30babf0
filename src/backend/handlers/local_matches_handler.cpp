#include <google/protobuf/util/json_util.h>

#include "backend/handlers/handlers.h"
#include "backend/match_results.h"
#include "protos/match_ended.pb.h"

namespace backend {

namespace {

using foundation::TarrowCodes;

protos::MatchEndedArg Read(const json::Value& parameters) {
  google::protobuf::util::JsonParseOptions options;
  options.ignore_unknown_fields = true;
  protos::MatchEndedArg match;
  if (!google::protobuf::util::JsonStringToMessage(json::Write(parameters), &match, options).ok())
    throw Refusal(TarrowCodes::BadRequest, "this is no match's result");
  return match;
}

// Players report for themselves and against bots only.
void CheckReporter(const protos::MatchEndedArg& match, const std::string& reporter) {
  int own = 0;
  for (const auto* team : {&match.winnerteam(), &match.loserteam()})
    for (const protos::MatchEndedTeamPlayer& player : *team)
      if (player.publicid() == reporter)
        ++own;
      else if (player.botskill().empty())
        throw Refusal(TarrowCodes::Forbidden, "other players aren't yours to report");
  if (own != 1) throw Refusal(TarrowCodes::Forbidden, "this was not your match");
}

json::Value ToJson(const protos::PurchasePack& pack) {
  return json::Object({{"PackID", pack.packid()},
                       {"Type", pack.type()},
                       {"Metadata", pack.metadata()},
                       {"BuyInfo", json::Object({{"ProductSku", pack.buyinfo().productsku()},
                                                 {"HardCurrency", pack.buyinfo().hardcurrency()},
                                                 {"SoftCurrency", pack.buyinfo().softcurrency()}})},
                       {"Reward", json::Object({{"SoftCurrency", pack.reward().softcurrency()},
                                                {"HardCurrency", pack.reward().hardcurrency()}})}});
}

}  // namespace

// Matches that players play on their own devices.
void AddLocalMatchesHandler(Routes& routes, Services& services) {
  routes.Add("metagame.localMatchesHandler.matchEnded", [&](const Request& request) {
    const protos::MatchEndedArg match = Read(request.parameters);
    CheckReporter(match, request.Asker().id);
    const protos::MatchEndedResponse recorded = RecordMatch(services, match);
    json::Value players = json::Object();
    for (const auto& [id, player] : recorded.payload().players()) {
      json::Value result = json::Object({{"tourId", player.tourid()},
                                         {"trophiesDelta", player.trophiesdelta()},
                                         {"trophies", player.trophies()},
                                         {"softCurrencyDelta", player.softcurrencydelta()},
                                         {"softCurrency", player.softcurrency()},
                                         {"hardCurrency", player.hardcurrency()},
                                         {"forfeited", player.forfeited()}});
      if (const protos::MatchChest& bag = player.matchchest(); player.has_matchchest())
        result.Set("matchChest",
                   json::Object(
                       {{"SubType", bag.subtype()}, {"TourId", bag.tourid()}, {"Position", bag.position()}}));
      if (player.has_doubledefeatpack()) result.Set("doubleDefeatPack", ToJson(player.doubledefeatpack()));
      players.Set(id, result);
    }
    return json::Object({{"Players", players}});
  });
}

}  // namespace backend
