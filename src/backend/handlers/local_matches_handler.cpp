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

// Matches that players play on their own devices.
void AddLocalMatchesHandler(Routes& routes, Services& services) {
  routes.Add("metagame.localMatchesHandler.matchEnded", [&](const Request& request) {
    const protos::MatchEndedArg match = Read(request.parameters);
    CheckReporter(match, request.Asker().id);
    return ToJson(RecordMatch(services, match).payload());
  });
}

}  // namespace backend
