#pragma once

#include "backend/matches/match_players.h"
#include "backend/matches/match_servers.h"
#include "backend/routes.h"
#include "backend/services.h"
#include "backend/turns.h"
#include "cluster/tarrow_cluster.h"
#include "engine/core/object.h"

namespace protos {
class CreateMatchArg;
class CreateMatchResponse;
class CreateMiniGameMatchArg;
}  // namespace protos

namespace backend {

// How one kind of match is asked for, announced and created.
struct MatchKind {
  const char *findRoute, *foundRoute;
  const char *matchType, *method, *botMethod;  // no bot method: people only
};
std::span<const MatchKind> MatchKinds();

// content/metagame/matchmaking.json
struct MatchmakingSettings {
  struct BotSkill {
    int64_t fromTrophies = 0;
    std::string skill;
    struct Look {
      int32_t cardLevel = 0;  // shown to players; 0: usual for so many trophies
    } metadata;
  };
  double secondsUntilBot = 10;
  std::vector<BotSkill> botSkills;  // the last one that a player reaches counts

  static MatchmakingSettings Read(const Documents& documents);
  // Returns the skill of bots for a player's trophies. If its cards are above the match's level cap, returns
  // the skill whose cards come nearest to the cap.
  BotSkill SkillFor(int32_t trophies, int32_t levelCap) const;
};

// Finds opponents for those who want to play, and has a match server create their match. Whoever waits for
// too long plays a bot. While all rooms are taken, the next free one goes to the address with the
// fewest matches, and each fourth one to whoever has waited longest.
class Matchmaker final : public core::Object {
 public:
  Matchmaker(Services& services, cluster::TarrowCluster& cluster)
      : _services(services), _cluster(cluster), _servers(services.rooms, services.clock) {}

  const MatchServers& Servers() const { return _servers; }
  // Logs that players get no match, once a minute at most. Not in the first minute after the start, as match
  // servers come back some seconds after the back end.
  void LogMissingServers();
  // called when a server joins or leaves the cluster
  void OnServer(cluster::ServiceDiscoveryAction action, const cluster::Server& server);
  // Call when a server has cancelled a match. `missing` are the players who didn't join it, if any.
  void OnCancelled(const std::string& matchId, const std::set<std::string>& missing);
  void Update();  // call several times a second

  double Find(const MatchKind& kind, const Request& request);  // returns the seconds that it may take
  void Forget(const std::string& playerId);                    // the player looks for no match any more
  void Leave(const std::string& playerId);                     // the player has disconnected
  void Cancel(const std::string& playerId);                 // like Forget, but refused once there is a match
  const char* StatusOf(const std::string& playerId) const;  // as friends see it: "online", "playing"
  // True if the player gets no match now: the last one still runs, or they keep searching without joining.
  bool MustWait(const std::string& playerId) const;
  void Rematch(const std::string& playerId);  // begins once the opponent wants it, too
  void CancelRematch(const std::string& playerId);

  // What two friends have agreed on.
  struct FriendMatch {
    std::string tourId, region;
    int32_t levelCap = 0;
    bool allowAllStrings = true;
  };
  void Play(const FriendMatch& match, const Session& first, const Session& second);

  // Begins a minigame for one player on a match server. The player's client is told of it as of any other
  // match.
  void Play(protos::CreateMiniGameMatchArg match, const Request& request);

 private:
  // What a rematch needs to know of the match before it.
  struct Pairing {
    Seeker self;
    std::string opponentId;  // empty: a bot
    int32_t rematchCount = 0;
    bool wantsRematch = false;
    bool knowsOfEnd = false;  // was told that there is no rematch; reset if either asks again
  };
  // A player's last match.
  struct Last {
    std::string matchId;
    CurrentMatches::Place place;
    int64_t used = 0;                // when it last mattered
    std::optional<Pairing> pairing;  // none: a minigame, or the player has turned to something else
    bool wasMissed = false;          // there was no match because this player didn't join
    int32_t missed = 0;              // matches that this player has missed in a row
    int64_t pauseUntil = 0;
  };
  Pairing* PairingOf(const std::string& playerId);  // in the last match; may be null
  void ForgetOldMatches();
  void EndMatchesOfLostServers();
  void LogFullServers();

  void CheckEntry(const Seeker& seeker, Player& player) const;
  // Sets the rules of the match that the seeker wants: its court, cards and terms, and so who fits as an
  // opponent.
  void ApplyRulesOfKind(Seeker& seeker, const Request& request) const;
  bool Seek(Seeker seeker);  // false: the player waits
  void GiveRooms();          // to those who are due
  std::vector<Seeker>::iterator NextDue();
  template <class Test>
  std::vector<Seeker>::iterator FirstByTurn(const Test& test);  // of those who wait
  void Begin(Seeker seeker);
  bool MayStillPlay(const Seeker& seeker) const;
  std::optional<Seeker> TakeOpponent(const Seeker& seeker);  // of those who wait
  core::Task<> Start(Seeker first, std::optional<Seeker> second, int32_t rematchCount);
  core::Task<> StartMinigame(std::string playerId, Crowd crowd, std::string region,
                             protos::CreateMiniGameMatchArg match);
  protos::CreateMatchArg Describe(const Seeker& first, const std::optional<Seeker>& second,
                                  int32_t rematchCount) const;
  void Announce(const Pairing& match, const json::Value& message);
  void KeepTermsOf(const Seeker& seeker, const std::string& matchId);
  struct Created;  // a match, and how to reach it
  template <class Match>
  core::Task<std::optional<Created>> CreateOnFreeServer(const char* method, Match& match,
                                                        const std::string& region,
                                                        const std::map<std::string, Crowd>& players);
  template <class Match>
  core::Task<protos::CreateMatchResponse> Create(const std::string& serverId, const char* method,
                                                 const Match& match);
  void Remember(const std::string& matchId, const MatchServers::Room& room,
                const std::map<std::string, Crowd>& players);  // a match that begins
  int64_t MillisecondsUntilBot() const;

  struct TakenRoom {
    std::string serverId;
    std::set<Crowd> crowds;  // of its players
  };

  Services& _services;
  cluster::TarrowCluster& _cluster;
  MatchServers _servers;
  std::vector<Seeker> _waiting;
  std::map<std::string, Last> _last;  // by player
  int64_t _nextForgetting = 0;        // when to remove old entries of `_last` again
  // When to look for lost matches again. Right after the back end's start, servers may not have reported
  // their newest matches yet.
  int64_t _nextLost = _services.clock.Steady() + 10;
  std::map<std::string, Crowd> _beginning;  // whose match is being created
  std::map<std::string, TakenRoom> _taken;  // by match, while it runs
  size_t _given = 0;                        // rooms given to those who searched
  static constexpr int64_t kLogPause = 60;  // seconds until the log repeats why there are no matches
  // When the log may say again that there is no match server, or no free room.
  int64_t _nextMissing = _services.clock.Steady() + kLogPause, _nextFull = 0;
};

}  // namespace backend
