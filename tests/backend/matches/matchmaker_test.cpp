#include "backend/matches/matchmaker.h"

#include <gtest/gtest.h>

#include "backend/backend.h"
#include "backend/clubs/club_contest.h"
#include "backend/clubs/clubs.h"
#include "backend/events/bullseye.h"
#include "backend/events/event_calendar.h"
#include "backend/events/tournaments.h"
#include "backend/friends.h"
#include "backend/matches/match_results.h"
#include "backend/player_client.h"
#include "backend/wallet.h"
#include "cluster/brokers.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "foundation/values/string_extensions.h"
#include "metagame/model/metagame_config_collection.h"
#include "protos/create_match.pb.h"
#include "protos/create_match_response.pb.h"
#include "protos/match_cancelled.pb.h"
#include "protos/match_ended.pb.h"
#include "protos/simple_response.pb.h"

namespace backend {
namespace {

// A match server's remote that accepts or refuses all matches.
class GameRemote final : public cluster::BaseRemote {
 public:
  GameRemote() {
    Serve<&GameRemote::CreateMatch>("createMatch");
    Serve<&GameRemote::CreateMatch>("createBotMatch");
    Serve<&GameRemote::CreateMatch>("createFriendMatch");
    Serve<&GameRemote::CreateMatch>("createTournamentBotMatch");
    Serve<&GameRemote::CreateMatch>("createClubSlamMatch");
    Serve<&GameRemote::CreateMatch>("createClubSlamBotMatch");
    Serve<&GameRemote::CreateMinigame>("createMiniGameMatch");
  }
  core::Task<protos::CreateMatchResponse> CreateMinigame(protos::CreateMiniGameMatchArg) {
    protos::CreateMatchResponse response;
    response.set_code("DOZ-200");
    co_return response;
  }
  core::Task<protos::CreateMatchResponse> CreateMatch(protos::CreateMatchArg arg) {
    protos::CreateMatchResponse response;
    if (hangs) {
      ++unanswered;
      co_await wakes.GetTask();
    }
    response.set_code(isBroken ? "DOZ-500" : "DOZ-200");
    response.set_fixeddeltatime(0.05f);
    if (!isBroken) matches.push_back(std::move(arg));
    co_return response;
  }
  std::vector<protos::CreateMatchArg> matches;
  bool isBroken = false, hangs = false;
  int unanswered = 0;
  core::CompletionSource<> wakes;
};

struct MatchServer {
  MatchServer(const std::string& id, const char* host, const cluster::Brokers& brokers) {
    cluster.RegisterRemote(remote, "gameRemote", [](std::string method) { return method; });
    const json::Value metadata = json::Object({{"host", host}, {"port", 3000}});
    cluster.Initialize(brokers.Nats(), brokers.Discovery(), {id, "game", json::Write(metadata)},
                       cluster::NativeLogLevel::Critical, nullptr);
  }
  std::shared_ptr<GameRemote> remote = std::make_shared<GameRemote>();
  cluster::TarrowCluster cluster;
};

class MatchmakerTest : public ::testing::Test {
 protected:
  MatchmakerTest() {
    for (const char* kept : {"game.db", "match_servers.json", "current_matches.json"})
      std::filesystem::remove(_folder / kept);
    core::ReplaceFile(_folder / "controls.json", R"({"newPlayer": "seasoned_player"})");
    Start("content/metagame");
  }
  void Start(const std::filesystem::path& content) {
    _backend.reset();
    Options options;
    options.data = _folder;
    options.content = content;
    options.discovery = _brokers.Discovery();
    options.nats = _nats;
    _backend = std::make_unique<Backend>(options);
  }

  // Reports the state of the server's rooms as the server does to the room scheduler.
  void Report(const std::string& serverId, const char* maxMatches, std::initializer_list<const char*> taken,
              const char* reached = nullptr) {
    json::Value metadata =
        json::Object({{"max_matches", maxMatches}, {"tarrow_server_id", serverId}, {"region", "us"}});
    if (reached) metadata.Set("reached", reached);
    for (const char* room : taken) metadata.Set(room, "occupied");
    _backend->GetServices().rooms.Report(serverId,
                                         json::Object({{"status", "ready"}, {"metadata", metadata}}));
  }
  void LeaveFirstMatchesBehind(std::initializer_list<const PlayerClient*> players) {
    for (const PlayerClient* player : players)
      _backend->GetServices().players.Find(player->id)->data.Set("numberOfWins", 3);
  }
  void End(const json::Value& found) { _backend->GetServices().matches.End(json::ToText(found["matchId"])); }
  void WaitForServers(PlayerClient& asker, size_t count) {
    EXPECT_TRUE(Until([&] {
      const json::Value answer = asker.Ask("metagame.matchmakingHandler.getRoomsForPing");
      const json::Value& hosts = answer["payload"]["ips"]["us"];
      return hosts.IsArray() && hosts.Items().size() == count;
    }));
  }

  const std::filesystem::path _folder = core::Folders::Data() / "matchmaker_test";
  const cluster::Brokers _brokers{_folder / "brokers"};
  cluster::NatsConfig _nats = _brokers.Nats();
  std::unique_ptr<Backend> _backend;
};

TEST_F(MatchmakerTest, SpreadsMatchesByFreeRoomsAndSendsBothPlayersThere) {
  MatchServer first("g1", "127.0.0.1", _brokers), second("g2", "127.0.0.2", _brokers);
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "2", {"0"});
  Report("g2", "2", {});
  WaitForServers(ann, 2);

  std::vector<std::string> hosts;
  for (int i = 0; i < 3; ++i) {
    ann.Find();
    bob.Find();
    const json::Value found = ann.Next();
    EXPECT_EQ(found, bob.Next());
    hosts.push_back(found["ip"].Text());
    End(found);
  }
  EXPECT_EQ(hosts, (std::vector<std::string>{"127.0.0.2", "127.0.0.1", "127.0.0.2"}));
  ASSERT_EQ(first.remote->matches.size(), 1u);
  EXPECT_EQ(first.remote->matches[0].roomindex(), 1);
  EXPECT_EQ(first.remote->matches[0].teama(0).publicid(), ann.id);
  EXPECT_NE(first.remote->matches[0].teama(0).accesstoken(), "");

  // Both players have their own lineup.
  const json::Value deck = _backend->GetServices().players.Find(ann.id)->data["inventory"]["decks"][0];
  ASSERT_EQ(first.remote->matches[0].teama(0).items_size(), 8);
  EXPECT_EQ(deck["character"], first.remote->matches[0].teama(0).items(0).id());
  EXPECT_EQ(deck["racquet"], first.remote->matches[0].teama(0).items(1).id());
}

// Games ask for regions first. Without any, they never ask for a match.
TEST_F(MatchmakerTest, OperatorsReadThatThereIsNoMatchServer) {
  PlayerClient ann(_backend->Port());
  const logging::Capture log;
  const auto isLogged = [&] {
    ann.Ask("metagame.matchmakingHandler.getRoomsForPing");
    return log.Contains("there is no match server");
  };
  EXPECT_FALSE(isLogged()) << "match servers come back after the back end";
  _backend->GetServices().clock.Move(60);
  EXPECT_TRUE(isLogged());
}

// This happens if a server's host name is mistyped. Such a server always has the most free rooms.
TEST_F(MatchmakerTest, AnUnreachableServerGetsOneMatchInTenMinutes) {
  MatchServer wrong("g1", "127.0.0.1", _brokers), right("g2", "127.0.0.2", _brokers);
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "8", {}, "no");
  Report("g2", "8", {"0"}, "yes");
  WaitForServers(ann, 2);
  std::string hosts;
  const auto play = [&] {
    ann.Find();
    bob.Find();
    const json::Value found = ann.Next();
    EXPECT_EQ(found, bob.Next());
    hosts += found["code"] == "DOZ-200" ? found["ip"].Text().back() : '-';
    End(found);
  };
  for (int i = 0; i < 3; ++i) play();
  _backend->GetServices().clock.Move(600);
  Report("g1", "8", {}, "no");
  Report("g2", "8", {"0"}, "yes");
  for (int i = 0; i < 2; ++i) play();
  Report("g2", "1", {"0"}, "yes");
  play();  // better on the unreachable server than nowhere
  EXPECT_EQ(hosts, "122121");
}

TEST_F(MatchmakerTest, AServerThatHangsIsLeftAloneForAWhile) {
  _nats.requestTimeoutMs = 2000;
  Start("content/metagame");
  MatchServer hanging("g1", "127.0.0.1", _brokers), sound("g2", "127.0.0.2", _brokers);
  hanging.remote->hangs = true;
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "8", {});
  Report("g2", "2", {});
  WaitForServers(ann, 2);
  logging::Capture log;
  const auto next = [&] {
    ann.Find();
    bob.Find();
    const json::Value found = ann.NextMatch();
    EXPECT_EQ(bob.NextMatch(), found);
    End(found);
    return found["ip"];
  };
  EXPECT_EQ(next(), "127.0.0.2");
  EXPECT_EQ(next(), "127.0.0.2");
  EXPECT_EQ(hanging.remote->unanswered, 1);
  hanging.remote->hangs = false;
  hanging.remote->wakes.Complete();
  ann.Find();  // both rooms of `sound` stay reserved for 10 seconds after they were given to a match
  bob.Find();
  _backend->GetServices().clock.Move(11);
  _backend->Update();
  const json::Value found = ann.NextMatch();
  EXPECT_EQ(found["ip"], "127.0.0.2");
  EXPECT_EQ(bob.NextMatch(), found);
  End(found);
  _backend->GetServices().clock.Move(31);
  EXPECT_EQ(next(), "127.0.0.1");
}

// A dead server stays in the cluster for a while. Like one that is still starting, it answers no calls.
TEST_F(MatchmakerTest, ADeadServerEndsOnlyTheFirstSearch) {
  cluster::TarrowCluster dead;
  dead.Initialize(_brokers.Nats(), _brokers.Discovery(),
                  {"g1", "game", R"({"host": "127.0.0.1", "port": 3000})"}, cluster::NativeLogLevel::Critical,
                  nullptr);
  MatchServer full("g2", "127.0.0.2", _brokers);
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "8", {});
  Report("g2", "1", {"0"});
  WaitForServers(ann, 2);
  const auto find = [&] {
    for (PlayerClient* player : {&ann, &bob}) player->Find();
  };
  find();
  EXPECT_FALSE(ann.Next().Contains("matchId"));
  EXPECT_FALSE(bob.Next().Contains("matchId"));
  find();
  EXPECT_EQ(ann.Ask("metagame.matchmakingHandler.cancelMatchmaking")["code"], "DOZ-200");
  EXPECT_TRUE(ann.heard.empty());  // the second search was still waiting for a room
  ann.Find();
  Report("g2", "1", {});
  _backend->Update();
  EXPECT_EQ(ann.Next()["ip"], "127.0.0.2");
}

// Otherwise the two could climb without playing. One given-up match doesn't separate them, because it may
// just be a lost connection.
TEST_F(MatchmakerTest, TwoPlayersDontMeetForAnHourAfterTwoForfeits) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  PlayerClient ann(_backend->Port()), bob(_backend->Port()), cal(_backend->Port());
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  const auto giveUp = [&](const PlayerClient* loser) {  // null: both leave, and the server picks a winner
    ann.Find();
    bob.Find();
    protos::MatchEndedArg result;
    result.set_matchid(ann.NextMatch()["matchId"].Text());
    EXPECT_EQ(bob.NextMatch()["matchId"], result.matchid());
    if (loser) result.add_forfeiterpublicids(loser->id);
    result.set_isdisconnection(true);
    RecordMatch(_backend->GetServices(), result);
  };
  giveUp(&ann);
  giveUp(nullptr);
  ann.Find();
  bob.Find();
  cal.Find();
  const json::Value found = ann.NextMatch();
  EXPECT_EQ(cal.NextMatch(), found);
  End(found);
  _backend->GetServices().clock.Move(9);
  _backend->Update();
  const json::Value withBot = bob.NextMatch();
  EXPECT_EQ(withBot["teamB"][0]["publicId"], std::string(foundation::kEmptyUuid));
  End(withBot);
  _backend->GetServices().clock.Move(3600);
  Report("g1", "8", {});
  giveUp(&ann);
}

// After a long stop or a crash the matches are over, and their players must not be led back into them.
TEST(CurrentMatchesTest, MatchesAreKeptForFiveMinutesWhileTheBackEndIsAway) {
  const std::filesystem::path file = core::Folders::Data() / "current_matches_test.json";
  const Controls controls("");
  const json::Value match = json::Object({{"matchId", "m1"}});
  const auto end = [&] {
    const Clock clock(controls);
    CurrentMatches matches(clock, file);
    matches.Enter("ann", match, /*allowsAllStrings=*/false);
    matches.Enter("bob");  // their match is still being created
  };
  const struct {
    int64_t secondsAway;  // below 0: the machine's clock was set back
    bool isKept;
  } cases[] = {{0, true}, {290, true}, {301, false}, {-3600, false}};
  for (const auto& [secondsAway, isKept] : cases) {
    end();
    Clock clock(controls);
    clock.Move(secondsAway);
    std::optional<CurrentMatches> matches(std::in_place, clock, file);
    EXPECT_FALSE(std::filesystem::exists(file));
    EXPECT_EQ(matches->Of("ann"), isKept ? match : json::Object()) << secondsAway;
    EXPECT_EQ(matches->AllowsAllStrings("ann"), !isKept);
    EXPECT_EQ(matches->Runs("m1"), isKept);
    EXPECT_FALSE(matches->Plays("bob"));
    matches.reset();  // another restart doesn't prolong them
    clock.Move(301 - secondsAway);
    EXPECT_FALSE(CurrentMatches(clock, file).Runs("m1"));
  }
  const logging::Capture log;
  for (const char* damaged : {"", "[1]", R"({"ann": 1})", R"({"ann": {"match": 1, "until": 9e18}})"}) {
    core::ReplaceFile(file, damaged);
    const Clock clock(controls);
    EXPECT_FALSE(CurrentMatches(clock, file).Plays("ann")) << damaged;
  }
}

// A server that has just started says that nobody has reached it yet, as an unreachable one does.
TEST(MatchServersTest, AServerThatWasStartedAgainTakesItsRegionsMatchesAtOnce) {
  const Controls controls("");
  const Clock clock(controls);
  Rooms rooms(clock);
  MatchServers servers(rooms, clock);
  const auto start = [&](const char* id, const char* region, const char* reached) {
    const cluster::Server server{id, "game", R"({"host": "127.0.0.1", "port": 3000})"};
    servers.OnServer(cluster::ServiceDiscoveryAction::ServerRemoved, server);
    servers.OnServer(cluster::ServiceDiscoveryAction::ServerAdded, server);
    const json::Value metadata = json::Object(
        {{"max_matches", "8"}, {"tarrow_server_id", id}, {"region", region}, {"reached", reached}});
    rooms.Report(id, json::Object({{"status", "ready"}, {"metadata", metadata}}));
  };
  start("g1", "eu", "yes");
  start("g2", "us", "yes");
  EXPECT_EQ(servers.Reserve("eu").value().serverId, "g1");
  start("g1", "eu", "no");
  EXPECT_EQ(servers.Reserve("eu").value().serverId, "g1");
}

// While all servers are full, players wait. Otherwise their search fails, unless a server has a room.
TEST(MatchServersTest, SilentServersCountOnlyIfNoOtherAnswers) {
  const Controls controls("");
  const Clock clock(controls);
  const struct {
    const char* servers;  // r has a free room, f is full; R and F lately didn't answer
    bool areFull;
  } cases[] = {{"", false}, {"r", false},  {"f", true},  {"fr", false}, {"R", false},
               {"F", true}, {"FR", false}, {"Rf", true}, {"Fr", false}};
  for (const auto& [states, areFull] : cases) {
    Rooms rooms(clock);
    MatchServers servers(rooms, clock);
    for (const char state : std::string_view(states)) {
      const std::string id(1, state);
      servers.OnServer(cluster::ServiceDiscoveryAction::ServerAdded,
                       {id, "game", R"({"host": "127.0.0.1", "port": 3000})"});
      json::Value metadata = json::Object({{"max_matches", "1"}, {"tarrow_server_id", id}});
      if (std::tolower(state) == 'f') metadata.Set("0", "occupied");
      rooms.Report(id, json::Object({{"status", "ready"}, {"metadata", metadata}}));
      if (std::isupper(state)) servers.OnNoAnswer(id);
    }
    EXPECT_EQ(servers.AreFull(), areFull) << states;
  }
}

// Calls the matchmaker directly, so that players can come from any address.
struct DirectMatchmakerTest : MatchmakerTest {
  DirectMatchmakerTest() {
    _backend.reset();
    _services.push = [this](const std::string& playerId, const std::string& route, const json::Value& found) {
      if (route.ends_with("atchFound")) _found.emplace_back(playerId, found);
    };
    _cluster.Initialize(_brokers.Nats(), _brokers.Discovery(), {"metagame", "metagame"},
                        cluster::NativeLogLevel::Critical,
                        [this](cluster::ServiceDiscoveryAction action, const cluster::Server& server) {
                          _matchmaker->OnServer(action, server);
                        });
  }
  void Report(int rooms, int taken) {
    json::Value metadata = json::Object({{"max_matches", std::to_string(rooms)}, {"tarrow_server_id", "g1"}});
    for (int i = 0; i < taken; ++i) metadata.Set(std::to_string(i), "occupied");
    // A server that was full reports "occupied" until many rooms are free.
    _services.rooms.Report(
        "g1", json::Object({{"status", taken == 0 ? "ready" : "occupied"}, {"metadata", metadata}}));
  }
  Session Join(uint32_t address, const char* name) {
    Session session;
    session.address = address;
    session.playerId = _services.Change([&] {
      Player& player = _services.players.Create().player;
      player.data.Set("name", name);
      player.data.Set("numberOfWins", 3);
      return player.id;
    });
    return session;
  }
  double Search(uint32_t address, const char* name) { return Search(Join(address, name)); }
  double Search(Session session, const char* tour = "Tour1", const char* code = "",
                const MatchKind& kind = MatchKinds().front()) {
    const json::Value parameters = json::Object({{"tour", tour}, {"matchCode", code}});
    return _services.Change([&] {
      return _matchmaker->Find(kind, {session, _services.players.Find(session.playerId), parameters});
    });
  }
  // Reports how a match ended. The first player has won; a match with one player was against a bot.
  void Finish(const std::vector<std::string>& players, EndedMatchKind kind, bool isGivenUp = false) {
    protos::MatchEndedArg result;
    result.set_matchid(std::to_string(++_finished));
    result.set_isdisconnection(isGivenUp);
    result.add_winnerteam()->set_publicid(players.front());
    result.mutable_winnerteam(0)->set_tourid("Tour1");
    for (const std::string& player : players)
      _services.matches.Enter(player, json::Object({{"matchId", result.matchid()}}));
    RecordMatch(_services, result, kind);
  }
  // Returns the names of all players who have got a match. The order in which the cluster creates matches
  // varies.
  std::string Playing(size_t count) {
    EXPECT_TRUE(Until([&] { return _found.size() >= count; }));
    std::string names;
    for (const auto& [id, found] : _found) names += _services.players.Find(id)->data["name"].Text();
    std::ranges::sort(names);
    return names;
  }

  MatchServer _server{"g1", "127.0.0.1", _brokers};
  Services _services{_folder, "content/metagame", "default"};
  cluster::TarrowCluster _cluster;
  const std::shared_ptr<Matchmaker> _matchmaker = core::Make<Matchmaker>(_services, _cluster);
  std::vector<std::pair<std::string, json::Value>> _found;
  int _finished = 0;  // matches
};

TEST_F(DirectMatchmakerTest, AddressesWithTheFewestMatchesComeFirst) {
  const auto isRefused = [&] {
    const bool isRefused = _found.back().second["code"] == "DOZ-503";
    _found.clear();
    return isRefused;
  };
  const logging::Capture log;
  EXPECT_EQ(Search(1, "-"), 8);
  _services.clock.Move(61);
  _matchmaker->Update();
  EXPECT_EQ(Playing(1), "-");
  EXPECT_TRUE(isRefused());  // there is no match server
  EXPECT_TRUE(log.Contains("there is no match server"));

  Report(3, 0);
  ASSERT_TRUE(Until([&] { return !_matchmaker->Servers().HostsByRegion().empty(); }));
  size_t playing = 0;
  for (const auto& [first, second] : {std::pair("a", "b"), {"c", "d"}, {"e", "f"}, {"g", "h"}}) {
    Search(1, first);
    Search(1, second);
    Playing(playing =
                std::min<size_t>(playing + 2, 6));  // matches that begin together are found in any order
  }
  EXPECT_EQ(Playing(6), "abcdef");  // nobody else is waiting
  const std::string first = _found[0].second["matchId"].Text();
  for (const auto& [address, name] : {std::pair(2, "x"), {3, "y"}, {2, "z"}})
    EXPECT_EQ(Search(address, name), 0) << "nobody knows when a room is free";
  _services.clock.Move(11);
  Report(3, 3);
  _matchmaker->Update();
  EXPECT_EQ(Playing(6), "abcdef");
  EXPECT_TRUE(log.Contains("MAX_NUMBER_OF_MATCHES"));
  _services.matches.End(first);
  Report(3, 2);
  _matchmaker->Update();
  EXPECT_EQ(Playing(8), "abcdefxy");
  Report(4, 3);
  _matchmaker->Update();
  EXPECT_EQ(Playing(10), "abcdefgxyz");

  // "h" shares an address with most others and would wait without end, so each fourth room goes to whoever
  // has waited longest.
  for (const auto& [address, name] : {std::pair(6, "p"), {7, "q"}, {8, "r"}, {9, "s"}}) Search(address, name);
  Report(5, 4);
  _matchmaker->Update();
  EXPECT_EQ(Playing(12), "abcdefgpqxyz");
  Report(6, 5);
  _matchmaker->Update();
  EXPECT_EQ(Playing(14), "abcdefghpqrxyz");

  _matchmaker->Play({"Tour2"}, Join(4, "-"), Join(5, "-"));
  EXPECT_EQ(Playing(16), "--abcdefghpqrxyz");
  EXPECT_TRUE(isRefused());
}

// Otherwise accomplices could always meet, and beginners would meet players far above them.
TEST_F(DirectMatchmakerTest, InATourOnlyStrengthDecidesWhoMeets) {
  Report(8, 0);
  ASSERT_TRUE(Until([&] { return !_matchmaker->Servers().HostsByRegion().empty(); }));
  const auto search = [&](const char* name, int32_t trophies, const char* code = "") {
    const Session session = Join(1, name);
    _services.players.Find(session.playerId)
        ->data.Set("balances",
                   json::Object({{"softCurrency", 1000}, {"trophies", trophies}, {"maxTrophies", trophies}}));
    Search(session, "Tour2", code);
  };
  search("a", 1200);
  search("b", 150, "ours");
  search("c", 450);
  EXPECT_EQ(Playing(2), "bc");
  search("d", 1000);
  EXPECT_EQ(Playing(4), "abcd");
}

// One member's win would be the other's defeat. Helpers from other clubs could give up on all courts daily.
TEST_F(DirectMatchmakerTest, InTheSlamNobodyMeetsTheirOwnClubOrTheSameOpponentAgain) {
  Report(8, 0);
  ASSERT_TRUE(Until([&] { return !_matchmaker->Servers().HostsByRegion().empty(); }));
  const int64_t now = _services.clock.Now();
  _services.clock.Move(ContestWeek::Next(ContestKind::Slam, now + 2 * ContestWeek::kSeconds).start + 60 -
                       now);
  Report(8, 0);
  const auto join = [&](const char* name, const char* clubId) {
    const Session session = Join(1, name);
    return _services.Change([&] {
      metagame::Club club = Clubs(_services).Find(clubId).value_or(metagame::Club());
      club.Id = club.Name = clubId;
      club.Division = "beginner";
      Clubs(_services).Join(club, *_services.players.Find(session.playerId));
      return session;
    });
  };
  const Session ann = join("a", "Aces"), bob = join("b", "Aces"), cal = join("c", "Lobs");
  for (const Session& player : {ann, bob, cal}) Search(player, "TourClubSlamClay", "", MatchKinds()[3]);
  EXPECT_EQ(Playing(2), "ac");
  protos::MatchEndedArg result;
  result.set_matchid(_found[0].second["matchId"].Text());
  RecordMatch(_services, result, EndedMatchKind::ClubSlam);
  for (const Session& player : {ann, cal, bob}) Search(player, "TourClubSlamGrass", "", MatchKinds()[3]);
  EXPECT_EQ(Playing(4), "abcc");
}

// Otherwise one of them could let the other win all day.
TEST_F(DirectMatchmakerTest, TheSameTwoPlayersMeetOnlySoOftenInMatchesThatPay) {
  Report(8, 0);
  ASSERT_TRUE(Until([&] { return !_matchmaker->Servers().HostsByRegion().empty(); }));
  const Session ann = Join(1, "a"), bob = Join(2, "b");
  const auto play = [&](int times, EndedMatchKind kind) {
    for (int i = 0; i < times; ++i) Finish({ann.playerId, bob.playerId}, kind);
  };
  const auto mayMeet = [&](bool inTournament) {
    return !_services.matches.MayBeHelpedToWin(bob.playerId, ann.playerId, inTournament);
  };
  play(30, EndedMatchKind::AmongFriends);
  play(10, EndedMatchKind::Blitz);
  play(9, EndedMatchKind::Tour);
  EXPECT_TRUE(mayMeet(true));
  play(1, EndedMatchKind::ClubSlam);
  EXPECT_FALSE(mayMeet(true));
  EXPECT_TRUE(mayMeet(false));
  play(1, EndedMatchKind::Tour);
  Search(ann);
  Search(bob);
  Search(3, "c");
  EXPECT_EQ(Playing(2), "ac");
  _services.clock.Move(86'400);
  EXPECT_TRUE(mayMeet(false));
  EXPECT_FALSE(mayMeet(true));
  play(1, EndedMatchKind::Tour);  // old meetings are forgotten now
  EXPECT_FALSE(mayMeet(true));
  _services.clock.Move(86'400);
  EXPECT_TRUE(mayMeet(true));
}

// Otherwise a player's other accounts could take turns to give up. Opponents of strong players often give up,
// too, so matches that a player plays to the end make up for such wins.
TEST_F(DirectMatchmakerTest, APlayerWithTooManyForfeitWinsMeetsOnlyBots) {
  Report(8, 0);
  ASSERT_TRUE(Until([&] { return !_matchmaker->Servers().HostsByRegion().empty(); }));
  const Session ann = Join(1, "a");
  const auto win = [&](int times, EndedMatchKind kind) {
    for (int i = 0; i < times; ++i)
      Finish({ann.playerId, "loser " + std::to_string(i)}, kind, /*isGivenUp=*/true);
  };
  const auto mayMeet = [&](bool inTournament) {
    const bool may = !_services.matches.MayBeHelpedToWin(ann.playerId, "b", inTournament);
    EXPECT_EQ(may, !_services.matches.MayBeHelpedToWin("b", ann.playerId, inTournament));
    return may;
  };
  win(20, EndedMatchKind::AmongFriends);
  win(19, EndedMatchKind::Tour);
  win(1, EndedMatchKind::Tournament);
  EXPECT_TRUE(mayMeet(false));
  EXPECT_TRUE(mayMeet(true));
  win(1, EndedMatchKind::Tour);
  win(1, EndedMatchKind::ClubSlam);
  EXPECT_FALSE(mayMeet(true));
  Search(ann);
  Search(2, "b");
  Search(3, "c");
  EXPECT_EQ(Playing(2), "bc");
  Finish({ann.playerId}, EndedMatchKind::Tour);  // against a bot
  EXPECT_TRUE(mayMeet(false));
  EXPECT_FALSE(mayMeet(true));
  win(1, EndedMatchKind::Tour);
  EXPECT_FALSE(mayMeet(false));
  _services.clock.Move(86'400);
  EXPECT_TRUE(mayMeet(false));
  EXPECT_FALSE(mayMeet(true));
  _services.clock.Move(86'400);
  EXPECT_TRUE(mayMeet(true));
}

// A player loses the connection while the match is being created, comes back and presses Play again.
TEST_F(DirectMatchmakerTest, AnAbandonedSearchDoesntHarmTheNextOne) {
  Report(8, 0);
  ASSERT_TRUE(Until([&] { return !_matchmaker->Servers().HostsByRegion().empty(); }));
  GameRemote& server = *_server.remote;
  const Session ann = Join(1, "a");
  _services.players.Find(ann.playerId)
      ->data.Set("balances", json::Object({{"softCurrency", 1000}, {"trophies", 300}, {"maxTrophies", 300}}));
  const auto searchTwice = [&](const char* secondTour) {
    _found.clear();
    server.wakes = {};
    server.hangs = true;
    const int before = server.unanswered;
    Search(ann);
    Search(2, "b");
    ASSERT_TRUE(Until([&] { return server.unanswered > before; }));
    _matchmaker->Leave(ann.playerId);
    Search(ann, secondTour);
    server.hangs = false;
    server.wakes.Complete();
  };
  const auto meet = [&](const char* name) {
    _matchmaker->Update();
    _found.clear();
    Search(3, name);
  };
  const auto end = [&] { _services.matches.End(_found.at(0).second["matchId"].Text()); };
  logging::Capture log;

  server.isBroken = true;
  searchTwice("Tour1");
  EXPECT_EQ(Playing(1), "b");  // "b" hears that the match failed, "a" is searching again
  server.isBroken = false;
  meet("c");
  EXPECT_EQ(Playing(2), "ac");
  end();

  searchTwice("Tour1");
  EXPECT_EQ(Playing(2), "ab");
  end();
  meet("d");
  Search(3, "e");
  EXPECT_EQ(Playing(2), "de");

  searchTwice("Tour2");  // the match found was for another court than the new search
  EXPECT_EQ(Playing(1), "b");
}

// However many players wait, each update takes only a moment, as others need the main thread, too.
TEST_F(DirectMatchmakerTest, EachUpdateTakesOnlyAMoment) {
  Report(1, 1);
  ASSERT_TRUE(Until([&] { return !_matchmaker->Servers().HostsByRegion().empty(); }));
  const json::Value mistake = json::Object({{"maxTrophies", "many"}});
  for (const char* name : {"a", "b", "c"}) {
    const Session session = Join(1, name);
    Search(session);
    _services.players.Find(session.playerId)->data.Set("balances", mistake);
  }
  logging::Capture log;
  int served = 0;
  _services.push = [&](const auto&, const auto&, const auto&) {
    ++served;
    _services.clock.Move(1);
  };
  Report(1, 0);
  for (const int expected : {1, 2, 3, 3}) {
    _matchmaker->Update();
    EXPECT_EQ(served, expected);
  }
}

TEST_F(MatchmakerTest, OpponentsSeeTheTitleAndTheBadgeThatSomebodyWears) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "2", {});
  WaitForServers(ann, 1);
  ann.Ask("metagame.titlesHandler.unequipTitle");
  for (const auto& [vip, isShown] : {std::pair(&ann, false), std::pair(&bob, true)}) {
    json::Value& account = _backend->GetServices().players.Find(vip->id)->data;
    account.Set("vipTier", 2);
    account.Set("vip", json::Object({{"isVIP", true}, {"enabled", isShown}}));
  }
  ann.Find();
  bob.Find();
  const json::Value found = ann.Next();
  EXPECT_EQ(found["teamA"][0]["vipTier"], 0);
  EXPECT_EQ(found["teamB"][0]["vipTier"], 2);
  EXPECT_FALSE(found["teamA"][0].Contains("equippedTitle"));
  EXPECT_EQ(found["teamB"][0]["equippedTitle"]["localizationKey"], "player_title_ace");
}

TEST_F(MatchmakerTest, OperatorsKeepSignatureMovesOutAndChooseFirstOpponents) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  const std::filesystem::path content = _folder / "content";
  std::filesystem::remove_all(content);
  std::filesystem::copy("content/metagame", content, std::filesystem::copy_options::recursive);
  constexpr const char *playersOwn = "53172691-7421-4652-81ea-b91be4bd8fe5",
                       *other = "769722e0-5795-4a8e-8ae3-0ef6a259a185";
  std::vector<bool> haveMoves;
  for (const bool enabled : {true, false}) {
    json::Value remote = json::ParseFile(content / "remote_config.json");
    remote.Set("SignatureMovesConfiguration", json::Object({{"Enabled", enabled}}));
    const json::Value pool = json::Array({playersOwn, other, "unknown"});
    remote.Set("ForcedBotMatches", json::Object({{"Quantity", 1000}, {"CharacterPool", pool}}));
    core::ReplaceFile(content / "remote_config.json", json::Write(remote));
    Start(content);
    PlayerClient ann(_backend->Port()), bob(_backend->Port());
    Report("g1", "2", {});
    WaitForServers(ann, 1);
    ann.Find();
    bob.Find();
    const std::string move = ann.Next()["teamA"][0]["signatureMove"]["id"].Text();
    haveMoves.push_back(!foundation::IsEmptyUuid(move));
  }
  EXPECT_EQ(haveMoves, (std::vector{true, false}));
  for (const protos::CreateMatchArg& match : server.remote->matches)
    EXPECT_EQ(match.teamb(0).items(0).id(), other);
}

TEST_F(MatchmakerTest, ASlamOfFootballHasGoals) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  const std::filesystem::path content = _folder / "content";
  std::filesystem::remove_all(content);
  std::filesystem::copy("content/metagame", content, std::filesystem::copy_options::recursive);
  json::Value economy = json::ParseFile(content / "economy.json"), rules = economy["clubSlam"];
  rules.Set("pointsPerGoal", 2);
  economy.Set("clubSlam", rules);
  core::ReplaceFile(content / "economy.json", json::Write(economy));
  Start(content);
  PlayerClient ann(_backend->Port());
  Services& services = _backend->GetServices();
  services.clock.Move(ContestWeek::Next(ContestKind::Slam, services.clock.Now()).start + 60 -
                      services.clock.Now());
  services.Change([&] {
    metagame::Club club;
    club.Id = "club";
    club.Name = "Net Rushers";
    club.Division = "beginner";
    Clubs(services).Join(club, *services.players.Find(ann.id));
    return true;
  });
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  const auto find = [&](const char* court) {
    return ann.Ask("metagame.clubSlamHandler.findClubSlamMatch", json::Object({{"tour", court}}))["code"];
  };
  EXPECT_EQ(find("TourClubSlamClay"), "DOZ-403");
  EXPECT_EQ(find("TourClubSlamFootball2"), "DOZ-200");
  services.clock.Move(11);
  _backend->Update();
  EXPECT_TRUE(Until([&] {
    return services.matches.Of(ann.id)["footballGameplay"]["goalScoreMultiplier"] == json::Value(2);
  }));
  EXPECT_TRUE(server.remote->matches.at(0).footballgameplay().isfootballgameplay());
}

TEST_F(MatchmakerTest, ServersGetNoMatchOnceTheyAreToldToEnd) {
  MatchServer first("g1", "127.0.0.1", _brokers), second("g2", "127.0.0.2", _brokers);
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "2000000000", {});  // a nonsensical number of rooms
  Report("g2", "2", {});
  WaitForServers(ann, 2);
  _backend->GetServices().rooms.Terminate("g1");  // the server hears it with its next ping
  ann.Find();
  bob.Find();
  EXPECT_EQ(ann.Next()["ip"], "127.0.0.2");
}

TEST_F(MatchmakerTest, APlayerWhoFindsNoOpponentPlaysABot) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  core::ReplaceFile(_folder / "controls.json", "{}");
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  LeaveFirstMatchesBehind({&ann, &bob});
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  bob.Find();
  bob.Ask("metagame.matchmakingHandler.cancelMatchmaking");
  // The back end may learn late that one of Ann's earlier connections has ended.
  PlayerClient former(_backend->Port());
  former.Ask("metagame.playerHandler.authenticate", json::Object({{"accessToken", ann.accessToken}}));
  ann.Find();
  former.client.Disconnect();
  EXPECT_TRUE(Until([&] { return _backend->GetServices().sessionsOf(ann.id).size() == 1; }));
  _backend->Update();
  _backend->GetServices().clock.Move(9);
  _backend->Update();
  const json::Value found = ann.Next();
  EXPECT_EQ(found["teamB"].Items()[0]["botSkill"], "supereasy");
  EXPECT_EQ(found["teamA"].Items()[0]["swipeAssistConfig"]["maxIterations"], 6);
  const json::Value& bot = found["teamB"].Items()[0];
  const Population& population = _backend->GetServices().population;
  bool isMember = false;  // of the club shown with the bot
  for (int32_t number = 1; number <= Population::kClubs && !isMember; ++number) {
    if (population.ClubSummaryAt(number).Name != bot["club"]["name"].Text()) continue;
    const metagame::Club club = population.ClubAt(number);
    isMember = std::ranges::any_of(club.Members, [&](const metagame::ClubMember& member) {
      return member.Name == bot["name"].Text() && member.Trophies == bot["trophies"].Int();
    });
  }
  EXPECT_TRUE(isMember) << json::Write(bot);
  EXPECT_TRUE(found["teamB"].Items()[0]["swipeAssistConfig"].IsNull());
  Report("g1", "8", {"0"});
  ann.Ask("metagame.matchmakingHandler.rematch");
  ann.Ask("metagame.matchmakingHandler.rematch");
  _backend->Update();
  EXPECT_EQ(server.remote->matches.size(), 1u) << "nobody takes one room after the other";
  End(found);
  _backend->Update();
  EXPECT_EQ(ann.Next()["rematchCount"], 1);
  EXPECT_EQ(server.remote->matches.size(), 2u);
}

TEST_F(MatchmakerTest, RefusalsComeAtTheSearchAndWhenTheMatchIsMade) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  Players& players = _backend->GetServices().players;
  const auto find = [](PlayerClient& player, const char* tour, const char* route = "matchmakingHandler") {
    return player.Ask(
        "metagame." + std::string(route) + ".find" + (*route == 'm' ? "" : "ClubSlam") + "Match",
        json::Object({{"tour", tour}}))["code"];
  };
  const auto hasCoins = [&](const PlayerClient& player, int64_t coins) {
    players.Find(player.id)->data.Set(
        "balances", json::Object({{"softCurrency", coins}, {"trophies", 310}, {"maxTrophies", 310}}));
  };
  const struct {
    int64_t coins;
    const char *tour, *code;
  } cases[] = {{5000, "Tour4", "DOZ-403"},  // needs 1000 trophies
               {5000, "TourClubSlamHard1", "DOZ-403"},
               {5000, "Tour99", "DOZ-403"},
               {5000, "Practice1", "DOZ-403"},  // no screen offers this tour
               {399, "Tour3", "DOZ-422"},
               {400, "Tour3", "DOZ-200"},
               {0, "Tour1", "DOZ-200"}};  // players with too few coins for the first tour pay what they have
  for (const auto& [coins, tour, code] : cases) {
    hasCoins(ann, coins);
    EXPECT_EQ(find(ann, tour), code) << coins << " " << tour;
  }
  EXPECT_EQ(find(ann, "Tour1", "clubSlamHandler"), "DOZ-400");

  // Ann spends her coins while waiting. Bob keeps waiting, and then plays a bot.
  hasCoins(ann, 400);
  hasCoins(bob, 400);
  find(ann, "Tour3");
  hasCoins(ann, 0);
  find(bob, "Tour3");
  EXPECT_EQ(ann.Next()["code"], "DOZ-422");
  _backend->GetServices().clock.Move(9);
  _backend->Update();
  EXPECT_EQ(bob.Next()["code"], "DOZ-200");
  EXPECT_EQ(server.remote->matches.size(), 1u);
  hasCoins(bob, 0);
  EXPECT_EQ(bob.Ask("metagame.matchmakingHandler.rematch")["code"], "DOZ-422");
}

// Operators edit players' documents while the back end runs.
TEST_F(MatchmakerTest, ABrokenPlayerFileStopsNobodyElse) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  LeaveFirstMatchesBehind({&ann, &bob});
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  const auto search = [&](PlayerClient& player) {
    EXPECT_EQ(player.Ask("metagame.matchmakingHandler.findMatch", json::Object({{"tour", "Tour1"}}))["code"],
              "DOZ-200");
  };
  const auto waitForBots = [&] {
    _backend->GetServices().clock.Move(9);
    _backend->Update();
  };
  json::Value& file = _backend->GetServices().players.Find(ann.id)->data;
  const json::Value sound = file["balances"], mistake = json::Object({{"maxTrophies", "many"}});
  logging::Capture log;

  search(ann);
  file.Set("balances", mistake);
  waitForBots();
  EXPECT_EQ(ann.Next()["code"], "DOZ-500");

  file.Set("balances", sound);
  search(ann);
  file.Set("balances", mistake);
  search(bob);
  EXPECT_EQ(ann.Next()["code"], "DOZ-500");
  waitForBots();
  EXPECT_EQ(bob.Next()["code"], "DOZ-200");
}

TEST_F(MatchmakerTest, FirstMatchesAreAgainstBotsAndDontWait) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  core::ReplaceFile(_folder / "controls.json", "{}");
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  const auto isBot = [&](const json::Value& found) {
    End(found);
    return found["teamB"][0]["publicId"] == std::string(foundation::kEmptyUuid);
  };
  ann.Find();
  bob.Find();
  EXPECT_TRUE(isBot(ann.Next()));
  EXPECT_TRUE(isBot(bob.Next()));

  LeaveFirstMatchesBehind({&ann, &bob});
  ann.Find();
  bob.Find();
  EXPECT_FALSE(isBot(ann.Next()));

  // Players who return after a long time try their welcome gift against a bot.
  _backend->GetServices().players.Find(ann.id)->data.Set("reengagement", json::Object({{"meetsBot", true}}));
  bob.Next();
  ann.Find();
  EXPECT_TRUE(isBot(ann.Next()));
  ann.Find();
  bob.Find();
  EXPECT_FALSE(isBot(ann.Next()));
}

TEST_F(MatchmakerTest, BotsHaveCardsAsStrongAsTheyPlayAndAreSomebodyElseEachTime) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  core::ReplaceFile(_folder / "controls.json", "{}");
  PlayerClient ann(_backend->Port());
  Report("g1", "20", {});
  WaitForServers(ann, 1);
  const auto meet = [&](int64_t trophies, const char* tour = "Tour1") {
    _backend->GetServices().players.Find(ann.id)->data.Set(
        "balances",
        json::Object({{"softCurrency", 5000}, {"trophies", trophies}, {"maxTrophies", trophies}}));
    ann.Ask("metagame.matchmakingHandler.findMatch", json::Object({{"tour", tour}}));
    const json::Value found = ann.Next();
    End(found);
    return found["teamB"][0];
  };
  std::set<std::string> names;  // names of a beginner's opponents
  for (int i = 0; i < 12; ++i) names.insert(meet(0)["name"].Text());
  EXPECT_GE(names.size(), 10);
  const metagame::ItemConfigCollection& cards = *_backend->GetServices().documents.Configs().ItemsConfig;
  const auto expectLevel = [&](const json::Value& bot, int32_t level) {
    for (const json::Value& card : bot["items"].Items()) {
      const metagame::ItemConfig& config = cards.GetItemConfig(card["id"].Text());
      if (config.IsString()) continue;
      EXPECT_EQ(config.GetDisplayLevel(static_cast<int32_t>(card["level"].Int())), level) << json::Write(bot);
    }
  };
  for (const auto& [trophies, tour, level] : {std::tuple(20, "Tour1", 1), {350, "Tour3", 5}})
    expectLevel(meet(trophies, tour), level);

  // Players who try their welcome gift meet a bot they can beat, also in the rematch.
  LeaveFirstMatchesBehind({&ann});
  _backend->GetServices().players.Find(ann.id)->data.Set("reengagement", json::Object({{"meetsBot", true}}));
  expectLevel(meet(350, "Tour3"), 1);
  ann.Ask("metagame.matchmakingHandler.rematch");
  expectLevel(ann.Next()["teamB"][0], 1);

  const auto settings = MatchmakingSettings::Read(_backend->GetServices().documents);
  for (const auto& [trophies, cap, level] : {std::tuple(2000, 0, 8), {2000, 6, 6}, {350, 10, 5}, {0, 6, 1}})
    EXPECT_EQ(settings.SkillFor(trophies, cap).metadata.cardLevel, level) << trophies << " " << cap;
}

TEST_F(MatchmakerTest, NobodyLeavesAMatchThatIsBeingCreated) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  const auto cancel = [&] { return ann.Ask("metagame.matchmakingHandler.cancelMatchmaking")["code"]; };
  const auto current = [&] { return ann.Ask("metagame.matchInfoHandler.getMatchInfo")["payload"]["match"]; };
  ann.Find();
  EXPECT_EQ(cancel(), "DOZ-200");
  ann.Find();
  bob.Find();
  EXPECT_EQ(cancel(), "DOZ-400");
  const json::Value found = ann.Next();
  EXPECT_EQ(current(), found);
  EXPECT_EQ(found["teamA"].Items()[0]["isTryAgain"], false);
  EXPECT_EQ(cancel(), "DOZ-400");

  protos::MatchEndedArg result;
  result.set_matchid(found["matchId"].Text());
  RecordMatch(_backend->GetServices(), result);
  EXPECT_EQ(current(), json::Object());
  EXPECT_EQ(cancel(), "DOZ-200");
}

// Either the back end didn't answer when the match ended, so the players were sent home without a result, or
// they had left the match.
TEST_F(MatchmakerTest, PlayersHearOfAResultThatTheyMissed) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  std::set<std::string> told;  // in any order, as each has a connection of their own
  for (auto& [player, name] : {std::pair(&ann, "ann"), std::pair(&bob, "bob")})
    player->client.OnRoute("metagame.onLateMatchResult",
                           [&told, name](const std::string&) { told.insert(name); });
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  const struct {
    bool isRepeated, isDisconnection;
    const PlayerClient* forfeiter;
    std::set<std::string> told;
  } cases[] = {{false, false, nullptr, {}},
               {true, false, nullptr, {"ann", "bob"}},
               {false, true, &bob, {"bob"}},
               {false, true, nullptr, {"ann", "bob"}}};
  for (const auto& [isRepeated, isDisconnection, forfeiter, expected] : cases) {
    ann.Find();
    bob.Find();
    protos::MatchEndedArg result;
    result.set_matchid(ann.NextMatch()["matchId"].Text());
    result.add_winnerteam()->set_publicid(ann.id);
    result.add_loserteam()->set_publicid(bob.id);
    result.set_isrepeated(isRepeated);
    result.set_isdisconnection(isDisconnection);
    if (forfeiter) result.add_forfeiterpublicids(forfeiter->id);
    RecordMatch(_backend->GetServices(), result, EndedMatchKind::AmongFriends);
    for (PlayerClient* player : {&ann, &bob})  // the answers come after any push
      player->Ask("metagame.matchInfoHandler.getMatchInfo");
    EXPECT_EQ(std::exchange(told, {}), expected);
  }
}

// If the match's server has ended meanwhile, its room is free, or has another match.
TEST_F(MatchmakerTest, PlayersReturnToTheirMatchAfterARestartWhileItsServerRuns) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  for (const bool isRoomGivenAgain : {true, false}) {
    json::Value found;
    const auto begin = [&] {
      PlayerClient ann(_backend->Port()), bob(_backend->Port());
      Report("g1", "8", {});
      WaitForServers(ann, 1);
      ann.Find();
      bob.Find();
      found = ann.NextMatch();
      return ann.id;
    };
    const std::string id = begin();
    Report("g1", "8", {"0", "1"});
    Start("content/metagame");
    Services& services = _backend->GetServices();
    EXPECT_EQ(services.matches.Of(id), found);
    if (isRoomGivenAgain) {
      begin();
    } else {
      const auto wait = [&] {
        services.clock.Move(11);
        _backend->Update();
      };
      wait();
      EXPECT_TRUE(services.matches.Plays(id));
      Report("g1", "8", {});
      wait();
    }
    EXPECT_FALSE(services.matches.Plays(id)) << isRoomGivenAgain;
  }
}

TEST_F(MatchmakerTest, ABullseyeRunOutlivesTheBackEndButNotItsServer) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  std::string id;
  {
    PlayerClient ann(_backend->Port());
    id = ann.id;
    Report("g1", "8", {});
    WaitForServers(ann, 1);
    ann.Ask("metagame.miniGameHandler.playMatch", json::Object({{"gameType", "super_bullseye"}}));
    EXPECT_TRUE(Until([&] { return _backend->GetServices().matches.Plays(id); }));
  }
  Report("g1", "8", {"0"});
  Start("content/metagame");
  const auto playsLater = [&] {
    _backend->GetServices().clock.Move(11);
    _backend->Update();
    return _backend->GetServices().matches.Plays(id);
  };
  EXPECT_TRUE(playsLater());
  Report("g1", "8", {});  // the server was started again, too
  EXPECT_FALSE(playsLater()) << "the player would be led into the lost run";
}

// Settings that remote_config.json leaves out have their defaults, as in the game.
TEST_F(MatchmakerTest, MatchesNeedNoSetting) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  const std::filesystem::path content = _folder / "content";
  std::filesystem::remove_all(content);
  std::filesystem::copy("content/metagame", content, std::filesystem::copy_options::recursive);
  core::ReplaceFile(content / "remote_config.json", "{}");
  Start(content);
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  ann.Find();
  bob.Find();
  protos::MatchEndedArg result;
  result.set_matchid(ann.NextMatch()["matchId"].Text());
  result.add_winnerteam()->set_publicid(ann.id);
  result.add_loserteam()->set_publicid(bob.id);
  for (auto* member : {result.mutable_winnerteam(0), result.mutable_loserteam(0)})
    member->set_tourid("Tour1");
  EXPECT_GT(RecordMatch(_backend->GetServices(), result).payload().players().at(ann.id).softcurrencydelta(),
            0);
}

// No matter whose search begins the match, each player's swipe assistance follows the documents that their
// game has loaded.
TEST_F(MatchmakerTest, SwipeAssistanceFollowsEachPlayersOwnDocuments) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  const std::filesystem::path content = _folder / "content";
  std::filesystem::remove_all(content);
  std::filesystem::copy("content/metagame", content, std::filesystem::copy_options::recursive);
  const auto help = [&](int32_t iterations) {
    const json::Value segment = json::Object({{"MaxAccountTrophies", 1'000'000},
                                              {"Enabled", true},
                                              {"MaxIterations", iterations},
                                              {"ReduceMultiplier", 0.5}});
    json::Value settings = json::ParseFile(content / "remote_config.json");
    settings.Set("SwipeAssistConfiguration", json::Object({{"Segments", json::Array({segment})}}));
    core::ReplaceFile(content / "remote_config.json", json::Write(settings));
  };
  help(4);
  Start(content);
  PlayerClient ann(_backend->Port());
  help(7);
  PlayerClient bob(_backend->Port());
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  LeaveFirstMatchesBehind({&ann, &bob});
  ann.Find();
  bob.Find();
  ann.NextMatch();
  const protos::CreateMatchArg& match = server.remote->matches.at(0);
  EXPECT_EQ(match.teama(0).swipeassistconfig().maxiterations(), 4);
  EXPECT_EQ(match.teamb(0).swipeassistconfig().maxiterations(), 7);
}

TEST_F(MatchmakerTest, AToursMatchCostsAndBringsWhatItDidAtTheSearchAlsoOverARestart) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  const std::filesystem::path content = _folder / "content";
  std::filesystem::remove_all(content);
  std::filesystem::copy("content/metagame", content, std::filesystem::copy_options::recursive);
  Start(content);
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  LeaveFirstMatchesBehind({&ann, &bob});
  ann.Find();
  bob.Find();
  const std::string match = ann.NextMatch()["matchId"].Text();
  const std::string id = server.remote->matches.back().tourid();
  const metagame::TourConfig promised =
      _backend->GetServices().documents.Configs().TourConfig->GetTourById(id);
  json::Value tours = json::ParseFile(content / "tours.json"), changed = json::Array();
  for (json::Value tour : tours["tours"].Items()) {
    tour.Set("registrationFee", json::Object({{"value", 7}}));
    tour.Set("winner", json::Object({{"softCurrency", 2000}, {"trophy", 99}}));
    changed.Add(tour);
  }
  tours.Set("tours", changed);
  core::ReplaceFile(content / "tours.json", json::Write(tours));
  Start(content);

  protos::MatchEndedArg result;
  result.set_matchid(match);
  for (auto* member : {result.add_winnerteam(), result.add_loserteam()}) member->set_tourid(id);
  result.mutable_winnerteam(0)->set_publicid(ann.id);
  result.mutable_loserteam(0)->set_publicid(bob.id);
  const auto players = RecordMatch(_backend->GetServices(), result).payload().players();
  EXPECT_EQ(players.at(ann.id).softcurrencydelta(), promised.Prize);
  EXPECT_EQ(players.at(bob.id).softcurrencydelta(), -promised.EntryFee);
  EXPECT_EQ(_backend->GetServices().players.Find(ann.id)->data["matchTerms"], json::Object());
}

TEST_F(MatchmakerTest, AMatchEndsWithItsServer) {
  std::optional<MatchServer> server;
  server.emplace("g1", "127.0.0.1", _brokers);
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  ann.Find();
  bob.Find();
  ann.Next();
  const auto current = [&](PlayerClient& player) {
    return player.Ask("metagame.matchInfoHandler.getMatchInfo")["payload"]["match"];
  };
  EXPECT_NE(current(ann), json::Object());
  server.reset();
  EXPECT_TRUE(Until([&] { return current(ann) == json::Object(); }));
  EXPECT_EQ(current(bob), json::Object());
}

TEST_F(MatchmakerTest, PlayersWhoMissTheirMatchesHaveToPause) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  Services& services = _backend->GetServices();
  const auto play = [&] {
    Report("g1", "8", {});  // otherwise the server counts as gone
    ann.Find();
    bob.Find();
    const json::Value found = ann.NextMatch();
    EXPECT_EQ(found["matchId"], bob.NextMatch()["matchId"]);
    return found["matchId"].Text();
  };
  const auto cancel = [&](const std::string& matchId, bool wereMissing = true) {
    protos::MatchCancelledArg match;
    match.set_matchid(matchId);
    if (wereMissing)
      for (const PlayerClient* player : {&ann, &bob}) match.add_missingpublicids(player->id);
    core::RunUntilEnded(server.cluster.Rpc<protos::SimpleResponse>(
        "metagame", cluster::Route("matchmakingRemote", "matchCancelled"), match));
    services.clock.Move(11);  // until the match's room counts as free
  };
  const auto waits = [&](int64_t seconds) {
    const json::Value search =
        ann.Ask("metagame.matchmakingHandler.findMatch", json::Object({{"tour", "Tour1"}}));
    EXPECT_GT(search["payload"]["estimatedTime"].Real(), double(seconds) / 2);
    bob.Find();
    services.clock.Move(seconds - 11 - 5);
    _backend->Update();
    EXPECT_FALSE(services.matches.Plays(ann.id));
    services.clock.Move(10);
    Report("g1", "8", {});
    _backend->Update();
    const std::string matchId = ann.NextMatch()["matchId"].Text();
    bob.NextMatch();
    return matchId;
  };
  for (int i = 0; i < 3; ++i) {
    const std::string matchId = play();
    Report("g1", "8", {}, "no");  // the server may be unreachable, so the players aren't blamed
    cancel(matchId);
  }
  cancel(play());
  services.matches.End(play());  // the players did join this match
  services.clock.Move(11);
  cancel(play());
  cancel(play());
  cancel(waits(60));
  cancel(waits(120), false);  // nobody was missing, as the match had begun
  play();
}

TEST_F(MatchmakerTest, NobodyPlaysTwoMatchesOfATournamentAtOnce) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  core::ReplaceFile(_folder / "controls.json", "{}");
  PlayerClient ann(_backend->Port());
  Services& services = _backend->GetServices();
  services.clock.Move(FindEvent(services, "tournament", 1).start + 3600 - services.clock.Now());
  services.Change([&] {
    Player& player = *services.players.Find(ann.id);
    Wallet(player).Add("maxTrophies", 400);
    Tournaments(services, player).SignUp("rookie", false, {});
    return 0;
  });
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  const auto find = [&] { return ann.Ask("metagame.eventsHandler.findTournamentMatch")["code"]; };
  const auto play = [&] {
    EXPECT_EQ(find(), "DOZ-200");
    services.clock.Move(11);
    _backend->Update();
    EXPECT_TRUE(Until([&] { return services.matches.Of(ann.id)["matchType"] == "tournamentMatch"; }));
    Report("g1", "8", {"0"});
    services.clock.Move(11);
  };
  play();
  EXPECT_EQ(find(), "DOZ-403");
  ann.Find();  // searching for another kind of match doesn't end the running one
  EXPECT_EQ(find(), "DOZ-403");
  protos::MatchEndedArg result;
  result.set_matchid(server.remote->matches.at(0).matchid());
  RecordMatch(services, result, EndedMatchKind::Tournament);
  Report("g1", "8", {});
  play();
  EXPECT_EQ(find(), "DOZ-403");
  Report("g1", "8", {});  // the server has restarted, so the match is gone
  EXPECT_EQ(find(), "DOZ-200");
}

TEST_F(MatchmakerTest, ABullseyeRunGoesOnOnceARoomIsFreeAndNoMatchIsRepeated) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  PlayerClient ann(_backend->Port());
  Services& services = _backend->GetServices();
  services.Change([&] {
    Wallet wallet(*services.players.Find(ann.id));
    for (const char* amount : {"trophies", "maxTrophies", "hardCurrency"}) wallet.Add(amount, 1000);
    return true;
  });
  Report("g1", "1", {});
  WaitForServers(ann, 1);
  std::vector<json::Value> found;
  ann.client.OnRoute("metagame.eventsHandler.bullseyeMatchFound",
                     [&](const std::string& text) { found.push_back(json::Parse(text)); });
  const auto ask = [&](const char* route) {
    const json::Value what = json::Object({{"gameType", "super_bullseye"}, {"extraRounds", 1}});
    return ann.Ask(std::string("metagame.miniGameHandler.") + route, what)["code"];
  };
  const auto next = [&] {
    EXPECT_TRUE(Until([&] { return !found.empty(); }));
    return std::exchange(found, {}).at(0);
  };
  EXPECT_EQ(ask("playMatch"), "DOZ-200");
  const std::string first = next()["matchId"].Text();
  services.Change(
      [&] { return Bullseye(services, *services.players.Find(ann.id)).EndMatch(first, 190).rewardIndex; });
  services.matches.End(first);
  EXPECT_EQ(ask("continueMatch"), "DOZ-200");
  EXPECT_EQ(next()["code"], "DOZ-503") << "the room isn't free yet";
  services.clock.Move(11);
  EXPECT_EQ(ask("continueMatch"), "DOZ-200");
  EXPECT_EQ(next()["code"], "DOZ-200");
  Report("g1", "1", {"0"});
  ann.Find();  // leaves the match, which still runs
  EXPECT_EQ(ask("continueMatch"), "DOZ-403");
  EXPECT_EQ(ann.Ask("metagame.matchmakingHandler.rematch")["code"], "DOZ-404");
}

TEST_F(MatchmakerTest, FriendsPlayOnceBothHaveJoined) {
  MatchServer server("g1", "127.0.0.1", _brokers);
  PlayerClient ann(_backend->Port());
  auto bob = std::make_unique<PlayerClient>(_backend->Port());
  Report("g1", "8", {});
  WaitForServers(ann, 1);
  const auto challenge = [&](PlayerClient& from, const PlayerClient& to, int64_t levelCap = 5,
                             const char* tour = "Tour2") {
    return from.Ask("metagame.friendsHandler.createFriendMatch", json::Object({{"friendPublicId", to.id},
                                                                               {"levelCap", levelCap},
                                                                               {"tourId", tour},
                                                                               {"allowAllStrings", false}}));
  };
  const auto join = [](PlayerClient& player, const json::Value& request) {
    return player.Ask("metagame.friendsHandler.friendMatchJoin",
                      json::Object({{"matchId", request["payload"]["friendMatchId"]}}))["code"];
  };
  EXPECT_EQ(challenge(ann, *bob)["code"], "DOZ-404");  // the two aren't friends yet
  Players& players = _backend->GetServices().players;
  FriendsOf(*players.Find(ann.id)).Add(bob->id);
  FriendsOf(*players.Find(bob->id)).Add(ann.id);
  for (const int64_t level : {-1, 0, 1000}) EXPECT_EQ(challenge(ann, *bob, level)["code"], "DOZ-400");
  EXPECT_EQ(challenge(ann, *bob, 5, "Practice1")["code"], "DOZ-400");
  challenge(*bob, ann);
  ann.Next();
  challenge(ann, *bob);  // replaces Bob's challenge
  const json::Value request = bob->Next();
  EXPECT_EQ(bob->Ask("metagame.playerHandler.getPlayer")["payload"]["player"]["friendMatches"],
            json::Array({request["payload"]}));
  EXPECT_EQ(join(*bob, request), "DOZ-200");
  const json::Value found = bob->Next();
  EXPECT_EQ(found["matchType"], "friendMatch");
  EXPECT_EQ(found, ann.Next());
  EXPECT_EQ(join(*bob, request), "DOZ-404");
  EXPECT_EQ(ann.Ask("metagame.friendsHandler.cancelFriendMatch",
                    json::Object({{"matchId", request["payload"]["friendMatchId"]}}))["code"],
            "DOZ-400");  // too late: Bob has joined and would wait for Ann

  // A challenge ends with the friendship.
  challenge(ann, *bob);
  const json::Value last = bob->Next();
  ann.Ask("metagame.friendsHandler.removeFriend", json::Object({{"friendPublicId", bob->id}}));
  EXPECT_EQ(join(*bob, last), "DOZ-404");
  RecordMatch(_backend->GetServices(), [&] {
    protos::MatchEndedArg result;
    result.set_matchid(found["matchId"].Text());
    return result;
  }());
  EXPECT_EQ(ann.Ask("metagame.matchmakingHandler.rematch")["code"], "DOZ-404");
  FriendsOf(*players.Find(ann.id)).Add(bob->id);
  FriendsOf(*players.Find(bob->id)).Add(ann.id);

  // Players who disconnect must join again, and hear that their friend has joined.
  challenge(*bob, ann);
  const json::Value second = ann.Next();
  const std::string id = bob->id, token = bob->accessToken;
  bob = std::make_unique<PlayerClient>(_backend->Port());
  ASSERT_TRUE(Until([&] { return _backend->GetServices().sessionsOf(id).empty(); }));
  bob->Ask("metagame.playerHandler.authenticate", json::Object({{"accessToken", token}}));
  EXPECT_EQ(join(ann, second), "DOZ-200");
  const json::Value joined = bob->Next()["payload"];
  EXPECT_EQ(joined["friendMatchId"], second["payload"]["friendMatchId"]);
  EXPECT_EQ(joined["joined"], json::Array({ann.id}));
  EXPECT_EQ(join(*bob, second), "DOZ-200");
  const json::Value again = ann.NextMatch();
  EXPECT_EQ(bob->NextMatch(), again);
  EXPECT_EQ(server.remote->matches.size(), 2u);
  End(again);

  // Bob's game starts while he waits for a match: on another device, or again on the same one, whose former
  // connection is still open.
  const std::string another =
      _backend->GetServices().Change([&] { return players.OfferToken(*players.Find(id)); });
  const auto startGame = [&](const std::string& itsToken) {
    challenge(*bob, ann);
    const json::Value open = ann.Next();
    PlayerClient game(_backend->Port());
    game.Ask("metagame.playerHandler.authenticate", json::Object({{"accessToken", itsToken}}));
    game.Ask("metagame.friendsHandler.cancelFriendMatch",
             json::Object({{"matchId", open["payload"]["friendMatchId"]}, {"unlessAwaited", true}}));
    return join(ann, open);
  };
  EXPECT_EQ(startGame(token), "DOZ-404");
  EXPECT_EQ(startGame(another), "DOZ-200");
  EXPECT_EQ(ann.NextMatch(), bob->NextMatch());
}

TEST_F(MatchmakerTest, RematchNeedsBothAndAServerThatWorks) {
  MatchServer broken("g1", "127.0.0.1", _brokers), sound("g2", "127.0.0.2", _brokers);
  broken.remote->isBroken = true;
  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  Report("g1", "20", {});
  Report("g2", "8", {});
  WaitForServers(ann, 2);
  logging::Capture log;
  ann.Find();
  bob.Find();
  const json::Value first = ann.Next();
  EXPECT_EQ(first["ip"], "127.0.0.2");
  bob.Next();
  const auto ask = [](PlayerClient& player) {
    return player.Ask("metagame.matchmakingHandler.rematch")["code"];
  };
  EXPECT_EQ(ask(ann), "DOZ-403");  // the match still runs
  End(first);
  ann.Ask("metagame.matchmakingHandler.rematch");
  ASSERT_TRUE(Until([&] { return !bob.heard.empty(); }));
  EXPECT_EQ(bob.heard[0].first, "rematchAccepted");
  bob.Next();
  bob.Ask("metagame.matchmakingHandler.rematch");
  EXPECT_EQ(bob.Next()["rematchCount"], 1);
  const json::Value rematch = ann.Next();
  EXPECT_EQ(rematch["rematchCount"], 1);

  // Bob asks again, and Ann leaves without an answer.
  End(rematch);
  ann.heard.clear();
  bob.heard.clear();
  bob.Ask("metagame.matchmakingHandler.rematch");
  ASSERT_TRUE(Until([&] { return !ann.heard.empty(); }));
  ann.Ask("metagame.matchmakingHandler.cancelRematch");
  ASSERT_TRUE(Until([&] { return !bob.heard.empty(); }));
  EXPECT_EQ(bob.heard[0].first, "rematchCancelled");

  // Searching for another opponent withdraws the rematch.
  ask(bob);
  ASSERT_TRUE(Until([&] { return ann.heard.size() == 2; }));
  bob.Find();
  ASSERT_TRUE(Until([&] { return ann.heard.size() == 3; }));
  EXPECT_EQ(ann.heard[2].first, "rematchCancelled");
  ann.heard.clear();

  // The second rematch is the last one.
  ask(ann);
  ask(bob);
  const json::Value second = ann.NextMatch();
  EXPECT_EQ(second["rematchCount"], 2);
  EXPECT_EQ(bob.NextMatch(), second);
  End(second);
  EXPECT_EQ(ask(ann), "DOZ-403");

  // No rematch is possible after somebody has forfeited or left.
  const auto play = [&](bool isForfeited) {
    ann.Find();
    bob.Find();
    protos::MatchEndedArg result;
    result.set_matchid(ann.NextMatch()["matchId"].Text());
    bob.NextMatch();
    if (isForfeited) result.add_forfeiterpublicids(bob.id);
    RecordMatch(_backend->GetServices(), result);
  };
  play(/*isForfeited=*/true);
  EXPECT_EQ(ask(ann), "DOZ-403");
  play(/*isForfeited=*/false);
  bob.heard.clear();
  EXPECT_EQ(ask(ann), "DOZ-200");
  ann.client.Disconnect();
  ASSERT_TRUE(Until([&] { return bob.heard.size() == 2; }));
  EXPECT_EQ(bob.heard[1].first, "rematchCancelled");
  EXPECT_EQ(ask(bob), "DOZ-404");

  // However often Ann comes back and leaves, Bob hears nothing more.
  for (int i = 0; i < 3; ++i) {
    net::TarrowClient again;
    again.Connect("127.0.0.1", _backend->Port(), "");
    ASSERT_TRUE(Until([&] { return again.State() == net::TarrowClientState::Connected; }));
    again.Request("metagame.playerHandler.authenticate",
                  json::Write(json::Object({{"accessToken", ann.accessToken}})), -1, nullptr, nullptr);
    ASSERT_TRUE(Until([&] { return !_backend->GetServices().sessionsOf(ann.id).empty(); }));
    again.Disconnect();
    ASSERT_TRUE(Until([&] { return _backend->GetServices().sessionsOf(ann.id).empty(); }));
  }
  bob.Ask("metagame.playerHandler.getPlayer");
  EXPECT_EQ(bob.heard.size(), 2u);
}

}  // namespace
}  // namespace backend
