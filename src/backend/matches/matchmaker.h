#pragma once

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
class TeamPlayer;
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
      int32_t cardLevel = 0;  // that players see; 0: as somebody with so many trophies
    } metadata;
  };
  double secondsUntilBot = 10;
  std::vector<BotSkill> botSkills;  // the last one that a player reaches counts

  static MatchmakingSettings Read(const Documents& documents);
  // Where cards are capped, whose cards come nearest to that.
  BotSkill SkillFor(int32_t trophies, int32_t levelCap) const;
};

// Finds opponents for those who want to play, and has a match server create their match. Whoever waits for
// too long plays a bot. While all rooms are taken, the next one goes to whose address plays in the fewest.
class Matchmaker final : public core::Object {
 public:
  Matchmaker(Services& services, cluster::TarrowCluster& cluster)
      : _services(services), _cluster(cluster), _servers(services.rooms, services.clock) {}

  const MatchServers& Servers() const { return _servers; }
  void OnServer(cluster::ServiceDiscoveryAction action, const cluster::Server& server);  // of the cluster
  // By its server, for want of those who are missing, if any are.
  void OnCancelled(const std::string& matchId, const std::set<std::string>& missing);
  void Update();  // several times a second

  double Find(const MatchKind& kind, const Request& request);  // the seconds that it may take
  void Forget(const std::string& playerId);                    // he doesn't look for a match any more
  void Leave(const std::string& playerId);                     // he has gone
  void Cancel(const std::string& playerId);                    // the same, but refused once he has one
  const char* StatusOf(const std::string& playerId) const;     // as his friends see it: "online", "playing"
  // He gets no match now: his last one still runs, or he lets one after the other be made and joins none.
  bool MustWait(const std::string& playerId) const;
  void Rematch(const std::string& playerId);  // once the opponent wants it, too
  void CancelRematch(const std::string& playerId);

  // What two friends have agreed on.
  struct FriendMatch {
    std::string tourId, region;
    int32_t levelCap = 0;
    bool allowAllStrings = true;
  };
  void Play(const FriendMatch& match, const Session& first, const Session& second);

  // A minigame that runs on a match server, for one player. Where, he hears like others hear of their match.
  void Play(protos::CreateMiniGameMatchArg match, const Request& request);

 private:
  struct Seeker {
    const MatchKind* kind = nullptr;
    std::string playerId, accessToken;
    Crowd crowd;
    std::string tour, region, code;  // who has the same code plays together
    int64_t since = 0;               // in milliseconds, by the steady time
    bool isTryAgain = false;         // of a tournament's match
    int32_t levelCap = 0;            // of cards, as players see them; 0: none
    int32_t pointsPerGoal = 0;       // above 0 they play football
    bool allowAllStrings = true;     // else all play with the simplest
    std::string character;           // with whom he plays; empty: as in his active deck
    int32_t rematchCount = 0;
    bool wantsBot = false;   // the same as before
    bool isWelcome = false;  // tries the present that welcomed him back: he shall win
    bool isBusy = false;     // his last match still runs
    bool isDue = false;      // for the next free room
    bool takesBot = false;   // rather than wait longer for people
    json::Value terms;       // what a tour's match costs and brings: see KeepTerms
  };
  struct Last {
    Seeker self;
    std::string opponentId;  // empty: a bot
    int32_t rematchCount = 0;
    bool wantsRematch = false;
    bool knowsOfEnd = false;  // that there is no rematch, unless one of the two asks again
  };

  struct RunningMatch {
    std::string id;
    MatchServers::Room room;
    bool wasMissed = false;  // there was no match for want of him
    int32_t missed = 0;      // in a row, with this one
    int64_t pauseUntil = 0;
  };

  void CheckEntry(const Seeker& seeker, Player& player) const;
  bool Seek(Seeker seeker);  // false: he waits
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
  template <class Match>
  core::Task<protos::CreateMatchResponse> Create(const std::string& serverId, const char* method,
                                                 const Match& match);
  void Remember(const std::string& matchId, const MatchServers::Room& room,
                const std::map<std::string, Crowd>& players);  // a match that begins
  protos::TeamPlayer Describe(const Seeker& seeker) const;
  void Equip(protos::TeamPlayer& player, const Seeker& seeker,
             Player& account) const;  // with what he plays with
  protos::TeamPlayer MakeBot(const Seeker& seeker, const protos::TeamPlayer& opponent) const;
  void AddCard(protos::TeamPlayer& player, const Seeker& seeker, const std::string& id, int32_t level) const;
  int64_t MillisecondsUntilBot() const;

  struct TakenRoom {
    std::string serverId;
    std::set<Crowd> crowds;  // of its players
  };

  Services& _services;
  cluster::TarrowCluster& _cluster;
  MatchServers _servers;
  std::vector<Seeker> _waiting;
  std::map<std::string, Last> _last;                 // matches by player
  std::map<std::string, RunningMatch> _lastMatches;  // by player
  std::map<std::string, Crowd> _beginning;           // whose match is being created
  std::map<std::string, TakenRoom> _taken;           // by match, of those that run
};

}  // namespace backend
