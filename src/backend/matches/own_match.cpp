#include "backend/matches/own_match.h"

#include <google/protobuf/util/json_util.h>

#include "backend/refusal.h"
#include "protos/match_ended.pb.h"

namespace backend {

using foundation::TarrowCodes;

protos::MatchEndedArg ReadOwnMatch(const json::Value& sent, const std::string& reporter) {
  google::protobuf::util::JsonParseOptions options;
  options.ignore_unknown_fields = true;
  protos::MatchEndedArg match;
  if (!google::protobuf::util::JsonStringToMessage(json::Write(CheckKeepable(sent)), &match, options).ok())
    throw Refusal(TarrowCodes::BadRequest, "this is no match's result");
  constexpr int most = 100;  // cards or boosters, which take more space once they are stored
  int own = 0;
  for (const auto* team : {&match.winnerteam(), &match.loserteam()})
    for (const protos::MatchEndedTeamPlayer& player : *team)
      if (player.items_size() > most || player.boosters_size() > most)
        throw Refusal(TarrowCodes::BadRequest, "nobody plays with so much");
      else if (player.publicid() == reporter)
        ++own;
      else if (player.botskill().empty())
        throw Refusal(TarrowCodes::Forbidden, "other players aren't yours to report");
  if (own != 1 || match.winnerteam_size() != 1 || match.loserteam_size() != 1)
    throw Refusal(TarrowCodes::Forbidden, "this was not your match");
  return match;
}

}  // namespace backend
