/*
 * Connects the match server with the back end in both directions. Incoming calls are turned into
 * matchmaking or minigame data and handed to the handler, within Guarded, which answers with an
 * error response when an exception is thrown. In the other direction, results and cancellations go
 * to ResultReports, while the check of a racket string is a direct call. The constructor names the
 * methods that can be called, but StartListening must run before the back end can reach them.
 */
#include "server/remote/gameplay_match_remote.h"

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "foundation/network/tarrow_codes.h"
#include "match/model/match_type.h"
#include "protos/bullseye_match_ended.pb.h"
#include "protos/bullseye_match_ended_result.pb.h"
#include "protos/create_match.pb.h"
#include "protos/create_match_response.pb.h"
#include "protos/match_ended.pb.h"
#include "protos/simple_response.pb.h"
#include "protos/string_choice.pb.h"
#include "server/remote/match_ended_report.h"

namespace server {

using namespace match::MatchType;

namespace {

// Gives the route on which the result of a match is reported. The type is normalized before it is
// compared, so variants of a type share its route. Create also uses this as a check, so a type
// added here is both accepted and reported.
const char* RouteOf(std::string_view matchType) {
  const std::pair<std::string_view, const char*> routes[] = {
      {MatchTypeNormal, "metagame.matchmakingRemote.matchEnded"},
      {MatchTypeClubSlam, "metagame.eventsRemote.clubSlamMatchEnded"},
      {MatchTypeTournament, "metagame.eventsRemote.tournamentMatchEnded"},
      {MatchTypeBlitz, "metagame.eventsRemote.blitzMatchEnded"},
      {MatchTypeFriend, "metagame.matchmakingRemote.friendMatchEnded"},
      {MatchTypePartyMatch, "metagame.matchmakingRemote.partyMatchEnded"},
  };
  for (const auto& [type, route] : routes)
    if (GetNormalizedMatchType(matchType) == type) return route;
  throw core::OutOfRange("nobody pays for matches of type " + std::string(matchType));
}

}  // namespace

// The results get the member _cluster, because the parameter has been moved from by then. This
// needs _cluster to stay declared before _results, as members are initialized in the order of
// their declaration.
GameplayMatchRemote::GameplayMatchRemote(Cluster cluster, Configs configs, std::filesystem::path folder)
    : _cluster(std::move(cluster)),
      _serverMatchmakingDataFactory(std::move(configs)),
      _results(_cluster, std::move(folder)) {
  // Calls with and without bots share a method, as the players' data says who is a bot.
  for (const char* name : {"CreateMatch", "CreateBotMatch"}) Serve<&GameplayMatchRemote::CreateMatch>(name);
  for (const char* name : {"CreateTournamentMatch", "CreateTournamentBotMatch"})
    Serve<&GameplayMatchRemote::CreateTournamentMatch>(name);
  for (const char* name : {"CreateBlitzMatch", "CreateBlitzBotMatch"})
    Serve<&GameplayMatchRemote::CreateBlitzMatch>(name);
  for (const char* name : {"CreateClubSlamMatch", "CreateClubSlamBotMatch"})
    Serve<&GameplayMatchRemote::CreateClubSlamMatch>(name);
  // These three have no second name for bots.
  Serve<&GameplayMatchRemote::CreateFriendMatch>("CreateFriendMatch");
  Serve<&GameplayMatchRemote::CreatePartyMatch>("CreatePartyMatch");
  Serve<&GameplayMatchRemote::CreateMiniGameMatch>("CreateMiniGameMatch");
}

// Static, because the registration takes the shared pointer itself and not just a reference to the
// object.
bool GameplayMatchRemote::StartListening(const std::shared_ptr<GameplayMatchRemote>& remote,
                                         core::Ref<IGameplayMatchRemoteHandler> handler) {
  // Set before registering, so that a call which comes in at once already finds its handler.
  remote->_handler = handler;
  try {
    remote->_cluster->RegisterRemote(remote, "gameRemote", [](std::string method) {
      // Registers the methods with a small first letter: CreateMatch becomes createMatch. The
      // names given to Serve must not be empty.
      method[0] = static_cast<char>(std::tolower(method[0]));
      return method;
    });
    return true;
  } catch (const std::exception& error) {
    logging::Error(error, "Failed to register tarrow server remotes!");
    return false;
  }
}

using Answer = GameplayMatchRemote::Answer;
using protos::CreateMatchArg;

// The type of a match follows from the method that was called, not from the argument. Each of
// these methods only adds its type, and Create does the rest.
Answer GameplayMatchRemote::CreateMatch(CreateMatchArg arg) { return Create(arg, MatchTypeNormal); }
Answer GameplayMatchRemote::CreateTournamentMatch(CreateMatchArg arg) {
  return Create(arg, MatchTypeTournament);
}
Answer GameplayMatchRemote::CreateBlitzMatch(CreateMatchArg arg) { return Create(arg, MatchTypeBlitz); }
Answer GameplayMatchRemote::CreateFriendMatch(CreateMatchArg arg) { return Create(arg, MatchTypeFriend); }
Answer GameplayMatchRemote::CreatePartyMatch(CreateMatchArg arg) { return Create(arg, MatchTypePartyMatch); }
Answer GameplayMatchRemote::CreateClubSlamMatch(CreateMatchArg arg) { return Create(arg, MatchTypeClubSlam); }

Answer GameplayMatchRemote::Create(const CreateMatchArg& arg, std::string_view matchType) {
  // Capturing by reference is fine here, as Guarded calls the function before it returns and
  // doesn't keep it. The data is built inside it, too, so that an exception from the factory also
  // becomes a response.
  const auto create = [&] {
    RouteOf(matchType);  // throws if results of this type have no route, as players would never get them
    return _handler->ReceivedCreateMatch(_serverMatchmakingDataFactory.CreateMatchmakingData(arg, matchType));
  };
  return Guarded(arg.matchid(), create);
}

// Takes another way than the other matches: it copies the fields itself instead of using the
// factory, and needs no RouteOf, as MinigameMatchEnded reports without a match type. There is one
// team with one player, of whose items only the ids are kept.
Answer GameplayMatchRemote::CreateMiniGameMatch(protos::CreateMiniGameMatchArg arg) {
  match::MinigameCreateMatchArg minigame;
  minigame.AccessToken = arg.team().accesstoken();
  minigame.MatchId = arg.matchid();
  minigame.RoomIndex = arg.roomindex();
  minigame.PlayerId = arg.team().privateid();
  for (const protos::TeamPlayerItem& item : arg.team().items()) minigame.PlayerDeck.push_back(item.id());
  minigame.IsContinue = arg.iscontinue();
  minigame.Score = arg.score();
  minigame.ExtraRounds.assign(arg.extrarounds().begin(), arg.extrarounds().end());
  minigame.RoundStart = arg.roundstart();
  minigame.PremiumMultiplier = arg.premiummultiplier();
  minigame.MinigameMatchType = arg.gametype();
  const auto create = [&] { return _handler->ReceivedCreateMinigameMatch(minigame); };
  return Guarded(minigame.MatchId, create);
}

Answer GameplayMatchRemote::Guarded(const std::string& matchId,
                                    const std::function<protos::CreateMatchResponse()>& create) {
  protos::CreateMatchResponse response;
  try {
    // If this throws, the response is still the empty one, and the handler below fills in code and
    // message.
    response = create();
  } catch (const std::exception& error) {
    logging::Error(error, "Match {matchId} could not be created", {matchId});
    response.set_code(std::string(foundation::TarrowCodes::Internal));
    response.set_msg(error.what());
  }
  const double now = core::Time::Real();
  // Looks at the code and not at the exception, so an Internal that the handler returns itself
  // counts as well. While the callback is null, the time isn't moved on, so one that is set later
  // can be called at the next error.
  if (response.code() == foundation::TarrowCodes::Internal && now >= _nextNeed && NeedsMetagameConfig) {
    // Errors at 100, 104 and 110 seconds lead to calls at 100 and 110. The time is set before the
    // call, so an error during the callback can't trigger it again.
    _nextNeed = now + 10;
    NeedsMetagameConfig();
  }
  // The work is already done at this point; the task only carries the finished response.
  return Answer::Completed(std::move(response));
}

// Builds the report with the configuration that the caller passes, not with the factory's, which
// UpdateMetagameConfig may have replaced during the match. If the report can't be built, nothing
// is sent, and `failure` is called before this method returns.
void GameplayMatchRemote::MatchEnded(const match::MatchData& match, const match::MatchResult& result,
                                     const metagame::MetagameConfigCollection& configs,
                                     const std::string& replayUrl,
                                     std::function<void(const protos::MatchEndedResponse&)> success,
                                     Failure failure) {
  protos::MatchEndedArg report;
  try {
    report = MakeMatchEndedReport(match, result, replayUrl, configs);
  } catch (const std::exception& error) {
    logging::Error(error, "The result of match {matchId} can't be reported", {result.MatchId});
    if (failure) failure(error);
    return;
  }
  _results.Send(RouteOf(match.MatchType), report, std::move(success), std::move(failure));
}

void GameplayMatchRemote::MinigameMatchEnded(
    const std::string& playerId, const std::string& matchId, int32_t score,
    std::function<void(const protos::BullseyeMatchEndedResult&)> success, Failure failure) {
  // The report has only these three fields; unlike in MatchEnded, no configuration is needed to
  // make it.
  protos::BullseyeMatchEndedArg report;
  report.set_playerid(playerId);
  report.set_matchid(matchId);
  report.set_score(score);
  _results.SendMinigame(report, std::move(success), std::move(failure));
}

void GameplayMatchRemote::MatchCancelled(const std::string& matchId, const std::vector<std::string>& missing,
                                         std::function<void()> success, Failure failure) {
  _results.SendCancelled(matchId, missing, std::move(success), std::move(failure));
}

// While the back end is away, every racket string is allowed, because a match can't wait for the answer.
void GameplayMatchRemote::CheckString(const std::string& playerId, const std::string& stringId,
                                      std::function<void(bool)> answered) {
  protos::StringChoiceArg choice;
  choice.set_playerid(playerId);
  choice.set_stringid(stringId);
  const auto route = cluster::Route::FromString("metagame.matchmakingRemote.stringChosen");
  _cluster
      ->RPC<protos::SimpleResponse>(
          route, choice,
          [answered](const protos::SimpleResponse& answer) {
            // Only an explicit Forbidden rejects the string. Other error codes in an answer count
            // as allowed, just like a call that fails.
            answered(answer.code() != foundation::TarrowCodes::Forbidden);
          },
          [answered](const std::exception&) { answered(true); })
      .Forget();
}

}  // namespace server
