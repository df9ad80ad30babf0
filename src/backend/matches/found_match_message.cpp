#include "backend/matches/found_match_message.h"

#include "foundation/network/tarrow_codes.h"
#include "match/model/match_type.h"
#include "protos/create_match.pb.h"
#include "protos/create_match_response.pb.h"

namespace backend {

static json::Value ToJson(const protos::TeamPlayer& player, const FoundPlayer& found) {
  json::Value items = json::Array();
  for (const protos::TeamPlayerItem& item : player.items())
    items.Add(json::Object({{"id", item.id()}, {"level", item.level()}}));
  json::Value boosters = json::Array();
  for (const protos::TeamPlayerBooster& booster : player.boosters())
    boosters.Add(json::Object({{"id", booster.id()}, {"amountAvailable", booster.amountavailable()}}));
  const protos::TeamPlayerSignatureMove& move = player.signaturemove();
  json::Value assist;
  if (player.has_swipeassistconfig())
    assist = json::Object({{"maxIterations", player.swipeassistconfig().maxiterations()},
                           {"reduceMultiplier", player.swipeassistconfig().reducemultiplier()}});
  json::Value entry =
      json::Object({{"publicId", player.publicid()},
                    {"name", player.name()},
                    {"totalMatches", player.numberofmatches()},
                    {"tourId", player.tourid()},
                    {"trophies", player.trophies()},
                    {"hardCurrency", 0},
                    {"consumablePackId", ""},
                    {"botSkill", player.botskill()},
                    {"maxTrophies", player.maxtrophies()},
                    {"skinId", player.skinid()},
                    {"mu", static_cast<int64_t>(player.mu())},
                    {"sigma", static_cast<int64_t>(player.sigma())},
                    {"vipTier", found.vipTier},
                    {"items", items},
                    {"boosters", boosters},
                    {"signatureMove", json::Object({{"id", move.id()}, {"level", move.level()}})},
                    {"swipeAssistConfig", assist},
                    {"isTryAgain", found.isTryAgain}});
  if (!found.title.IsNull()) entry.Set("equippedTitle", found.title);
  if (player.has_club())
    entry.Set("club", json::Object({{"name", player.club().name()},
                                    {"badge", player.club().badge()},
                                    {"division", player.club().division()}}));
  return entry;
}

// Tells clients how to reach the match's server.
static json::Value ServerMessage(const std::string& matchId, const protos::CreateMatchResponse& created,
                                 const MatchServerAddress& server) {
  const json::Value connection =
      json::Object({{"pingTimeout", created.pingtimeout()},
                    {"resendTimeout", created.resendtimeout()},
                    {"ackDelay", created.ackdelay()},
                    {"allCostTimeout", created.allcosttimeout()},
                    {"maxConnectionAttempt", created.maxconnectionattempt()},
                    {"maxCombinedReliableMessageSize", created.maxcombinedreliablemessagesize()},
                    {"maxSentMessageQueueSize", created.maxsentmessagequeuesize()},
                    {"minUpdateTimeout", created.minupdatetimeout()},
                    {"disconnectTimeout", created.disconnecttimeout()},
                    {"connectionAPI", created.connectionapi()}});
  const json::Value gameplay = json::Object({{"maxTTL", created.maxttl()},
                                             {"fixedDeltaTime", created.fixeddeltatime()},
                                             {"generalLatencyTolerance", created.generallatencytolerance()},
                                             {"receiveLatencyTolerance", created.receivelatencytolerance()},
                                             {"strokeTimeTolerance", created.stroketimetolerance()},
                                             {"minStrokeTime", created.minstroketime()}});
  return json::Object({{"code", foundation::TarrowCodes::OK},
                       {"msg", ""},
                       {"ip", server.host},
                       {"port", server.port},
                       {"region", server.region},
                       {"protocolConfig", connection},
                       {"gameplayConfig", gameplay},
                       {"matchId", matchId}});
}

json::Value FoundMatchMessage(const protos::CreateMatchArg& match, const protos::CreateMatchResponse& created,
                              const MatchServerAddress& server, const std::array<FoundPlayer, 2>& players) {
  json::Value message = ServerMessage(match.matchid(), created, server);
  message.Set("slowdownFactor", match.slowdownfactor());
  message.Set("teamA", json::Array({ToJson(match.teama(0), players[0])}));
  message.Set("teamB", json::Array({ToJson(match.teamb(0), players[1])}));
  message.Set("matchType", match.type());
  message.Set("tourId", match.tourid());
  message.Set("rematchCount", match.rematchcount());
  message.Set("matchQuality", 0);
  message.Set("localMatchOnly", false);
  if (match.has_footballgameplay())
    message.Set("footballGameplay",
                json::Object({{"isFootballGameplay", match.footballgameplay().isfootballgameplay()},
                              {"goalScoreMultiplier", match.footballgameplay().goalscoremultiplier()}}));
  return message;
}

json::Value FoundMatchMessage(const protos::CreateMiniGameMatchArg& match,
                              const protos::CreateMatchResponse& created, const MatchServerAddress& server) {
  json::Value message = ServerMessage(match.matchid(), created, server);
  message.Set("matchType", match::MatchType::MatchTypeMiniGame);
  message.Set("teamA", json::Array());  // clients know their own player
  return message;
}

}  // namespace backend
