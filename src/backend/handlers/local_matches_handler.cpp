#include <google/protobuf/util/json_util.h>

#include "backend/handlers/handlers.h"
#include "backend/matches/match_results.h"
#include "backend/matches/own_match.h"
#include "metagame/model/matches/metagame_matches_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "protos/match_ended.pb.h"

namespace backend {

namespace {

using foundation::TarrowCodes;

// Throws a Refusal unless the player was sent into this match and it can have ended as reported by now. The
// rewards are those of the tour to which the player was sent, whatever the report says.
void CheckMatch(protos::MatchEndedArg& match, const std::string& reporter, Services& services) {
  const json::Value found = services.matches.Of(reporter);
  if (found["localMatchOnly"] != json::Value(true) || found["matchId"] != json::Value(match.matchid()))
    throw Refusal(TarrowCodes::NotFound, "there is no such match on your device");
  const std::string& tour = found.At("tourId").Text();
  const int32_t full = services.documents.Configs().MatchesConfig->GetPointsToWinMatch("botMatch", tour);
  const int32_t winner = match.winnerpoints(), loser = match.loserpoints();
  const bool hasGivenUp = match.forfeiterpublicids_size() == 1 && match.forfeiterpublicids(0) == reporter &&
                          match.loserteam(0).publicid() == reporter;
  if (loser < 0 || loser >= full || winner < 0 || winner > full || (winner != full && !hasGivenUp) ||
      services.matches.SecondsInMatch(reporter) < (winner + loser) * kLeastSecondsPerPoint) {
    services.matches.End(match.matchid(), /*wasForfeited=*/false);  // or the next login leads back into it
    throw Refusal(TarrowCodes::Forbidden, "no match can have ended like that");
  }
  for (auto* team : {match.mutable_winnerteam(), match.mutable_loserteam()})
    for (protos::MatchEndedTeamPlayer& player : *team) player.set_tourid(tour);
}

json::Value ToJson(const protos::MatchEndedResponsePayload& payload) {
  google::protobuf::util::JsonPrintOptions options;
  options.always_print_primitive_fields = true;  // balances of 0, too
  options.preserve_proto_field_names = true;
  std::string text;
  if (!google::protobuf::util::MessageToJsonString(payload, &text, options).ok())
    throw core::InvalidOperation("the result of a match can't be written");
  return json::Parse(text);
}

}  // namespace

// Matches that players play on their own devices: those that were announced to them as "localMatchOnly".
void AddLocalMatchesHandler(Routes& routes, Services& services) {
  routes.Add("metagame.localMatchesHandler.matchEnded", [&](const Request& request) {
    protos::MatchEndedArg match = ReadOwnMatch(request.parameters, request.Asker().id);
    // Clients that missed the answer report again, but nothing is given twice.
    if (!HasRecorded(*request.player, match.matchid())) CheckMatch(match, request.player->id, services);
    return ToJson(RecordMatch(services, match).payload());
  });
}

}  // namespace backend
