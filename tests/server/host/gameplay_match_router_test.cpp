/*
 * Drives the router of a game server through whole matches without a network or a back end. Tests
 * create matches, pass messages to the registered handlers, and move time on with
 * router->Update(seconds) and fixed frames. Transport notes what clients are sent, Remote what the
 * back end is told, Replays what is uploaded and Counts what is counted. Sent(), Reports() and
 * Rooms() empty their notes when read, so an expectation covers only what has happened since the
 * last reading. A match has to be created before anyone can join it.
 */
#include "server/host/gameplay_match_router.h"

#include <gtest/gtest.h>

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "foundation/metrics/metrics_reporters.h"
#include "match/assembly/data/match_token.h"
#include "match/netcode/messages/bullseye_messages.h"
#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/equipped_messages.h"
#include "match/netcode/messages/gameplay_features_cheat_message.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/null_message.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/gameplay_content.h"
#include "net/bot_network_connection.h"
#include "protos/bullseye_match_ended_result.pb.h"
#include "protos/create_match_response.pb.h"
#include "protos/match_ended.pb.h"
#include "server/host/gameplay_server.h"
#include "server/host/i_gameplay_match_remote.h"
#include "server/host/replay_uploader.h"

namespace server {
namespace {

using match::GameplayMsg;

// Keeps its state by reference in Transport, so separate objects with the same id act as one
// client. The transport has to outlive them.
struct Connection final : match::INetworkConnection {
  Connection(int32_t id, std::string& sent, std::optional<match::Packet>& last, std::set<int32_t>& inMatch)
      : id(id), sent(sent), last(last), inMatch(inMatch) {}
  int32_t ConnectionId() const override { return id; }
  bool Send(const match::Packet& packet) override {
    // Notes the receiver and the code, so "1:4000 2:4000 " is message 4000 to client 1 and then to
    // client 2.
    sent += std::to_string(id) + ":" + std::to_string(static_cast<int>(packet.Code())) + " ";
    // Kept whole for tests that read the content of a message and not just its code.
    last = packet;
    return true;
  }
  using INetworkConnection::Send;
  void Disconnect() override {}
  void SetInMatch(bool isInMatch) override {
    if (isInMatch)
      inMatch.insert(id);
    else
      inMatch.erase(id);
  }
  void ReportDisconnectedMetrics(const match::MatchTags::Tags&) override {}
  const int32_t id;
  std::string& sent;
  std::optional<match::Packet>& last;
  std::set<int32_t>& inMatch;
};

// A transport without a network. It records what participants are sent.
struct Transport final : match::IServer, match::INetworkConnectionPool {
  match::INetworkConnectionPool& ConnectionPool() override { return *this; }
  void Configure(const match::NetworkingConfig&) override {}
  // Port 1 plays the port that is already taken. Others work, such as the 0 used in SetUp.
  bool Listen(int32_t port) override { return port != 1; }
  void Update() override {}
  void DisconnectAllConnections() override {}
  void Stop() override {}

  // Ids of bots count down from -1. FindConnection goes by the sign to decide which kind of
  // connection to build.
  ConnectionPtr CreateBotConnection() override { return FindConnection(--lastBot); }
  // Builds a connection at each call, so a client counts as connected as soon as a test uses its
  // id. What a bot wants to do later is queued without its delay and waits for LetBotsAct.
  ConnectionPtr FindConnection(int32_t id) override {
    if (id > 0) return std::make_shared<Connection>(id, sent, last, inMatch);
    return std::make_shared<net::BotNetworkConnection>(
        id, this, [this](std::function<void()> act, float) { later.push_back(std::move(act)); });
  }
  std::vector<ConnectionPtr> Connections() const override { return {}; }
  int32_t ConnectionsCount() const override { return 0; }
  void SetupMatchTags(std::function<match::MatchTags(int32_t)>) override {}

  // Writes the message into a packet and reads it back, so its serialisation is tested along the
  // way. The code must have a handler, as the result of Find is dereferenced at once. The packet
  // stays alive until the handler has returned, because the reader works on its body.
  match::HandlerResult Receive(int32_t from, GameplayMsg code, const match::IGameplayMessage& body) {
    const match::Packet packet(code, body);
    match::ByteReader reader(packet.Body());
    return (*handlers.Find(code))({FindConnection(from), reader});
  }
  match::HandlerResult Join(int32_t from, const std::string& matchId, const std::string& token) {
    match::JoinMatchMessage join;
    join.MatchId = matchId;
    join.AccessToken = token;
    return Receive(from, GameplayMsg::JoinMatch, join);
  }
  void Drop(int32_t id) { OnDisconnectedHandler(FindConnection(id)); }
  void LetBotsAct() {
    // The queue is emptied before the acts run, as an act may queue the next one. Those wait for
    // the next call, which also keeps this loop from running on forever.
    for (const auto& act : std::exchange(later, {})) act();
  }
  std::string Sent() { return std::exchange(sent, ""); }

  std::string sent;
  std::optional<match::Packet> last;
  std::set<int32_t> inMatch;
  std::vector<std::function<void()>> later;
  int32_t lastBot = 0;
};

// Answers within the call unless isSlow is set. Then scores and questions about strings stay in
// waiting until the test runs them. MatchEnded heeds only isDown, and reports are noted before the
// answer, so failed attempts show too.
struct Remote final : IGameplayMatchRemote {
  void MatchEnded(const match::MatchData& match, const match::MatchResult& result,
                  const metagame::MetagameConfigCollection&, const std::string&,
                  std::function<void(const protos::MatchEndedResponse&)> success, Failure failure) override {
    // A match that was played out gives "m ended ". One that ended by disconnection gives "m
    // abandoned ", followed by "by ann " if ann forfeited it.
    reports += match.MatchId + (result.IsDisconnection ? " abandoned " : " ended ");
    for (const std::string& id : result.ForfeiterIds) reports += "by " + id + " ";
    // Adds to the sum of earlier matches, which is not reset between reports.
    for (const match::PlayerGameplayProfile* player : {&result.Winner, &result.Loser})
      for (const match::PlayerBooster& booster : player->Boosters) consumed += booster.ConsumedAmount;
    strings.clear();
    for (const match::PlayerGameplayProfile* player : match.Profiles())
      for (const match::PlayerItem& item : player->EquippedItems) strings.push_back(item.Id);
    if (isDown) return failure(std::runtime_error("no back end"));
    success({});
  }
  void MinigameMatchEnded(const std::string& playerId, const std::string&, int32_t score,
                          std::function<void(const protos::BullseyeMatchEndedResult&)> success,
                          Failure) override {
    reports += playerId + " " + std::to_string(score) + " ";
    isSlow ? waiting.push_back([success] { success({}); }) : success({});
  }
  void MatchCancelled(const std::string& matchId, const std::vector<std::string>&, std::function<void()>,
                      Failure) override {
    // Neither callback is called, so a cancelled match has to go without waiting for an answer.
    reports += matchId + " cancelled ";
  }
  void CheckString(const std::string& playerId, const std::string& stringId,
                   std::function<void(bool)> answered) override {
    questions += stringId + " ";
    // Copies both IDs, as the references may be gone by the time a slow answer is given. Ownership
    // is looked up when the answer runs, not when the question is asked.
    const auto answer = [=, this] { answered(owned.contains({playerId, stringId})); };
    isSlow ? void(waiting.push_back(answer)) : answer();
  }
  std::string Reports() { return std::exchange(reports, ""); }

  std::string reports;
  std::set<std::pair<std::string, std::string>> owned;  // strings owned by each player
  std::vector<std::string> strings;                     // the chosen strings of the last match that ended
  std::string questions;                                // the strings that the back end was asked about
  std::vector<std::function<void()>> waiting;           // answers that the test still has to give
  bool isSlow = false;
  int32_t consumed = 0;  // consumed boosters
  bool isDown = false;
};

// Asks for the content at once and notes the file before it throws, so a test can see an upload
// that failed as well as what it would have held.
struct Replays final : IReplayUploader {
  std::string BuildReplayUrl(const std::string& fileName) const override { return fileName; }
  void Upload(const std::string& fileName, std::function<std::vector<uint8_t>()> write) override {
    files += fileName + (write().empty() ? " empty " : " ");
    if (isFull) throw std::runtime_error("no room");
  }
  bool IsIdle() const override { return true; }
  std::string files;
  bool isFull = false;
};

// Sums counts by name and tags together, in a key such as "game_player_disconnected
// matchEnded=False matchType=normalMatch status=success". The same name with other tags gets an
// entry of its own. Gauges and summaries are dropped.
struct Counts final : foundation::IMetricsReporter {
  void ReportCount(std::string_view key, const Tags& tags, double value) override {
    std::string line(key);
    for (const auto& [tag, text] : tags) line += " " + tag + "=" + text;
    counted[line] += value;
  }
  void ReportGauge(std::string_view, const Tags&, double) override {}
  void ReportSummary(std::string_view, const Tags&, double) override {}
  std::map<std::string, double> counted;
};

// Brings down the match it is built into at that match's first step.
struct BrokenSystem final : ecs::IExecuteSystem {
  void Execute() override { throw std::runtime_error("broken"); }
};

// Puts a router on a server with the transport and back end from above. Members are built in the
// order of their declaration, so transport and remote must stay ahead of server, and server ahead
// of router.
class GameplayMatchRouterTest : public ::testing::Test {
 protected:
  // Loaded once for all tests, as loading is repeated work and the content is only read. A test
  // that changes a system must load content of its own.
  static const match::ServerMatchContent& Content() {
    static const auto content = match::ServerMatchContent::Load("content");
    return content;
  }

  void SetUp() override {
    // Frames are static state, so a test must neither inherit them from the one before nor pass
    // them on.
    core::Frame::Reset();
    server->Initialize(0);
    // Makes listeners that write the sign, the room and the match, so creating and then ending
    // match m in room 3 gives "+3m -3m ".
    const auto note = [this](std::string what) {
      return [this, what](int32_t room, const std::string& id) {
        rooms += what + std::to_string(room) + id + " ";
      };
    };
    created = router->OnMatchCreated.Add(note("+"));
    destroyed = router->OnMatchDestroyed.Add(note("-"));
  }
  void TearDown() override {
    // Reporters are static too. Without this, one added by Counted() would stay registered for the
    // tests that follow.
    foundation::MetricsReporters::Terminate();
    router.reset();
    core::Frame::Reset();
  }

  // Describes a match between ann and bob. An access token is the name followed by the match ID,
  // such as "annm" for match m. All matches ask for room 3, even if a test creates two of them.
  match::MatchmakingData Matchmaking(const std::string& id) {
    match::MatchmakingData data;
    data.Match.MatchId = id;
    data.Match.MatchType = "normalMatch";
    data.Match.TourId = "Tour2";
    data.Match.PointsToWinGame = 5;
    data.RoomIndex = 3;
    for (match::PlayerGameplayProfile* player : {&data.Match.P1, &data.Match.P2}) {
      const bool isFirst = player == &data.Match.P1;
      player->PlayerId = isFirst ? "ann" : "bob";
      player->AccessToken = player->PlayerId + id;
      player->Team = isFirst ? match::Team::A : match::Team::B;
      player->AttributesWrapper = Content().Gameplay->Presets.Get("average");
    }
    return data;
  }
  std::string Create(const std::string& id) { return router->ReceivedCreateMatch(Matchmaking(id)).code(); }
  std::string Rooms() { return std::exchange(rooms, ""); }
  // Call this before the actions that are to be counted. The reference points into the registered
  // reporter, so it must not be used after TearDown.
  static std::map<std::string, double>& Counted() {
    const auto counts = std::make_shared<Counts>();
    foundation::MetricsReporters::AddMetricReporter(counts);
    return counts->counted;
  }

  std::string rooms;
  core::Connection created, destroyed;
  std::shared_ptr<Transport> transport = std::make_shared<Transport>();
  std::shared_ptr<Remote> remote = std::make_shared<Remote>();
  std::shared_ptr<GameplayServer> server =
      std::make_shared<GameplayServer>(transport, match::NetworkingConfig(), match::GameplayRemoteConfig());
  std::shared_ptr<GameplayMatchRouter> router = core::Make<GameplayMatchRouter>(
      MatchEnvironment{server, remote, nullptr}, Content(), metagame::MetagameConfigCollection::Offline(),
      GameplayMatchRouter::Settings());
};

TEST_F(GameplayMatchRouterTest, CreatesEachMatchOnceAndSaysHowToConnect) {
  const auto response = router->ReceivedCreateMatch(Matchmaking("m"));
  EXPECT_EQ(response.code(), "DOZ-200");
  EXPECT_EQ(response.disconnecttimeout(), 4000u);
  // Steps of 0.05 s are 20 steps a second, which the loops of later tests rely on.
  EXPECT_EQ(response.fixeddeltatime(), 0.05f);
  EXPECT_EQ(response.connectionapi(), "ReliableUdp");
  logging::Capture log;
  // A second request with the same ID is refused and logged. It raises no event either, so Rooms()
  // holds only one "+3m ".
  EXPECT_EQ(Create("m"), "DOZ-409");
  EXPECT_TRUE(log.Contains("already exists"));
  EXPECT_EQ(router->GetMatchesCount(), 1);
  EXPECT_EQ(Rooms(), "+3m ");
}

TEST_F(GameplayMatchRouterTest, AFailedCreationLeavesNothing) {
  logging::Capture log;
  // Fails in three ways: by the tour, by an empty match ID and by the type of minigame. Two of the
  // attempts used the ID m, and the last line shows that it hasn't stayed taken.
  match::MatchmakingData broken = Matchmaking("m");
  broken.Match.TourId = "TournamentOnIce";
  EXPECT_EQ(router->ReceivedCreateMatch(broken).code(), "DOZ-500");
  EXPECT_EQ(Create(""), "DOZ-500");
  EXPECT_EQ(router->ReceivedCreateMinigameMatch({.MatchId = "m", .MinigameMatchType = "chess"}).code(),
            "DOZ-500");
  EXPECT_EQ(router->GetMatchesCount(), 0);
  EXPECT_EQ(Create("m"), "DOZ-200");
}

TEST_F(GameplayMatchRouterTest, OnlyPlayersWithAValidTokenCanJoin) {
  Create("m");
  logging::Capture log;
  // A wrong token, an empty token and an unknown match all get this same answer, so a client can't
  // tell from it whether a match exists. Only a missing match ID has a text of its own.
  const match::HandlerResult refused(404, "Match not found");
  EXPECT_EQ(transport->Join(1, "m", "wrong"), refused);
  EXPECT_EQ(transport->Join(1, "m", ""), refused);
  EXPECT_EQ(transport->Join(1, "x", "annm"), refused);
  EXPECT_EQ(transport->Join(1, "", "annm").second, "Match ID is null");
  // The four refusals also reach the client as messages, not only the caller as results.
  EXPECT_EQ(transport->Sent(), "1:1020 1:1020 1:1020 1:1020 ");
  EXPECT_EQ(transport->Receive(1, GameplayMsg::PreparingMatch, match::NullMessage()).first, 500);
  // Client 1 hasn't joined anything yet, so there is no match that the message could belong to.
  EXPECT_EQ(transport->Receive(1, GameplayMsg::ReadyForMatch, match::NullMessage()), refused);

  EXPECT_EQ(transport->Join(1, "m", "annm").first, 200);
  EXPECT_EQ(transport->Join(2, "m", "bobm").first, 200);
  EXPECT_EQ(transport->Sent(), "1:4000 2:4000 ");
  match::GameplayFeaturesCheatMessage cheat;
  cheat.MatchId = "m";
  cheat.AccessToken = "annm";
  cheat.CancelMatch = true;
  // The result is 200 although the cheat isn't obeyed, so it proves nothing by itself. What counts
  // is that the match is still there after the next update.
  EXPECT_EQ(transport->Receive(1, GameplayMsg::GameplayFeaturesCheat, cheat).first, 200);
  router->Update(0.1);
  EXPECT_TRUE(router->HasMatch("m"));
}

// Clients show a match server a token that is valid only for this match. Earlier ones show the access token
// itself.
TEST_F(GameplayMatchRouterTest, ATokenIsValidForOneMatchOnly) {
  match::MatchmakingData data = Matchmaking("m");
  // Bob has no access token here. A token made from an empty text must not get anyone into his
  // place.
  data.Match.P2.AccessToken = "";
  router->ReceivedCreateMatch(data);
  const match::MinigameCreateMatchArg minigame{
      .AccessToken = "annm", .MatchId = "mini", .MinigameMatchType = "super_bullseye"};
  router->ReceivedCreateMinigameMatch(minigame);
  logging::Capture log;
  // Matches and minigames must follow the same rule. A token made for another match or from an
  // empty text is refused, while one made for this match and the plain access token are both
  // accepted.
  for (const std::string id : {"m", "mini"}) {
    SCOPED_TRACE(id);
    EXPECT_EQ(transport->Join(1, id, match::MatchToken("annm", "another")).first, 404);
    EXPECT_EQ(transport->Join(1, id, match::MatchToken("", id)).first, 404);
    EXPECT_EQ(transport->Join(1, id, match::MatchToken("annm", id)).first, 200);
    EXPECT_EQ(transport->Join(2, id, "annm").first, 200);
  }
}

TEST_F(GameplayMatchRouterTest, OnlyServersForDevelopmentObeyCheats) {
  for (const bool isDevelopment : {false, true}) {
    // The old router goes first, as the new one is built on the same server and transport.
    router.reset();
    router = core::Make<GameplayMatchRouter>(MatchEnvironment{server, remote, nullptr}, Content(),
                                             metagame::MetagameConfigCollection::Offline(),
                                             GameplayMatchRouter::Settings{.IsDevelopment = isDevelopment});
    Create("m");
    match::GameplayFeaturesCheatMessage cheat;
    cheat.MatchId = "m";
    cheat.AccessToken = "annm";
    cheat.StatsOverride = true;
    cheat.StatsOverrideInfo = "{}";
    EXPECT_EQ(transport->Receive(1, GameplayMsg::GameplayFeaturesCheat, cheat).first,
              200);  // refused before the player has joined
    transport->Join(1, "m", "annm");
    transport->Join(2, "m", "bobm");
    // The last packet sent after these messages has to be the start message, because its body is
    // read as one below.
    for (const int32_t player : {1, 2, 1})
      transport->Receive(player, GameplayMsg::ReadyForMatch, match::NullMessage());
    match::ByteReader start(transport->last->Body());
    // This list is what tells the two servers apart, as both give the same answer to the cheat
    // itself.
    EXPECT_EQ(start.ReadMessage<match::StartGameMessage>().StatsOverrides.size(), isDevelopment ? 1u : 0u);
  }
}

TEST_F(GameplayMatchRouterTest, SpectatorsAreFewAndHaveNoInputs) {
  Create("m");
  transport->Join(1, "m", "annm");
  match::JoinSpectatorMessage watch;
  watch.MatchId = "m";
  logging::Capture log;
  // Clients 2 to 29 are 28 requests, more than enough to take up the places. Client 30 is
  // therefore refused until client 2 drops out.
  for (int32_t id = 2; id < 30; ++id) transport->Receive(id, GameplayMsg::JoinSpectatorMatch, watch);
  transport->Sent();
  EXPECT_EQ(transport->Receive(2, GameplayMsg::JoinSpectatorMatch, watch).first, 403);
  EXPECT_EQ(transport->Sent(), "") << "a spectator can't have all states sent again and again";
  EXPECT_EQ(transport->Receive(30, GameplayMsg::JoinSpectatorMatch, watch).first, 404);
  // Refusing a spectator's input must not add to the log, so the number of lines is compared
  // before and after.
  const size_t logged = log.Lines().size();
  EXPECT_EQ(transport->Receive(2, GameplayMsg::Input, match::NullMessage()).first, 403);
  EXPECT_EQ(log.Lines().size(), logged);
  transport->Drop(2);
  EXPECT_EQ(transport->Receive(30, GameplayMsg::JoinSpectatorMatch, watch).first, 200);
}

TEST_F(GameplayMatchRouterTest, OnlyConnectionsOfAMatchMayStay) {
  Create("m");
  transport->Join(1, "m", "annm");
  transport->Join(2, "m", "annm");  // reconnects before the old connection is known to be dead
  transport->Join(3, "m", "wrong");
  // Client 2 has taken ann's place from client 1, and client 3 never got one.
  EXPECT_EQ(transport->inMatch, std::set<int32_t>{2});
  // Bob never joins, so the match is cancelled after these 16 s. Its remaining connection must
  // then lose its mark as well.
  router->Update(16);
  EXPECT_EQ(transport->inMatch, std::set<int32_t>());
}

TEST_F(GameplayMatchRouterTest, AServerThatIsAboutToEndTakesNoMatches) {
  Create("a");
  router->Close();
  // Closing refuses new matches but leaves the running one alone, so the count stays at 1.
  EXPECT_EQ(Create("b"), "DOZ-503");
  EXPECT_EQ(router->GetMatchesCount(), 1);
}

TEST_F(GameplayMatchRouterTest, JoiningASecondMatchLeavesTheFirst) {
  Create("a");
  Create("b");
  // The tokens are ann or bob plus the match ID: "anna" is ann in match a, and "annb" is ann in
  // match b.
  transport->Join(1, "a", "anna");
  transport->Join(2, "a", "boba");
  transport->Sent();
  logging::Capture log;
  match::JoinSpectatorMessage watch;
  watch.MatchId = "no match";
  // A failed attempt to watch must not take ann out of match a. Only she gets a message, and bob
  // hears that she has left only when she really joins b.
  EXPECT_EQ(transport->Receive(1, GameplayMsg::JoinSpectatorMatch, watch).first, 404);
  EXPECT_EQ(transport->Sent(), "1:1040 ");
  transport->Join(1, "b", "annb");
  EXPECT_EQ(transport->Sent(), "2:5010 ");
  transport->Drop(1);
  transport->Join(3, "b", "bobb");
  EXPECT_EQ(transport->Sent(), "3:4000 ");  // the first match hears nothing of the player any more
}

TEST_F(GameplayMatchRouterTest, AMatchThatNobodyJoinsIsCancelledAndItsRoomFree) {
  Create("m");
  transport->Join(1, "m", "annm");
  // Ann alone isn't enough, so the wait for players goes on. It is not over after 14 s but is
  // after 16 s. Then ann is told, the back end hears of the cancellation and the room is given
  // back.
  router->Update(14);
  EXPECT_EQ(router->GetMatchesCount(), 1);
  router->Update(2);
  EXPECT_EQ(transport->Sent(), "1:4030 ");
  EXPECT_EQ(remote->Reports(), "m cancelled ");
  EXPECT_EQ(Rooms(), "+3m -3m ");
  // A connection can outlast its match, and dropping it then must still work.
  transport->Drop(1);
}

TEST_F(GameplayMatchRouterTest, AnAbandonedMatchIsReportedExactlyOnceAlsoWithoutABackEnd) {
  for (const bool isDown : {false, true}) {
    remote->isDown = isDown;
    Create("m");
    for (const int32_t id : {1, 2}) transport->Join(id, "m", id == 1 ? "annm" : "bobm");
    for (const int32_t id : {1, 2}) transport->Drop(id);
    logging::Capture log;
    // Both players have been away for 19 s here and for 21 s after the next update. The report is
    // due in between.
    router->Update(19);
    EXPECT_EQ(remote->Reports(), "");
    router->Update(2);
    // If the back end fails to take the report, a cancellation follows. The match goes in both
    // cases, and neither report is repeated.
    EXPECT_EQ(remote->Reports(), isDown ? "m abandoned m cancelled " : "m abandoned ");
    EXPECT_EQ(router->GetMatchesCount(), 0);
  }
}

TEST_F(GameplayMatchRouterTest, PlayersPlayWithStringsThatTheyHave) {
  const auto configs = metagame::MetagameConfigCollection::Offline();
  const auto& all = configs.ItemsConfig->GetAllItemsOfType(match::ItemType::STRING);
  const std::string &anns = all.at(0)->Id, &bobs = all.at(1)->Id;
  // Each player owns one string, so bob's is a real item that ann just doesn't have.
  remote->owned = {{"ann", anns}, {"bob", bobs}};
  for (const bool isHonest : {true, false}) {
    Create("m");
    for (const int32_t id : {1, 2}) transport->Join(id, "m", id == 1 ? "annm" : "bobm");
    match::EquippingMessage choice;
    choice.MatchId = "m";
    choice.AccessToken = "annm";
    choice.PlayerId = 1;
    choice.ItemId = isHonest ? anns : bobs;
    transport->Sent();
    logging::Capture log;
    EXPECT_EQ(transport->Receive(1, GameplayMsg::Equipped, choice).first, 200);
    router->Update(5);
    EXPECT_EQ(transport->Sent(), "1:1500 2:1500 ");  // both get the answer, even if the string was refused
    // What a player really got shows only in the report of the ended match, so the match is
    // abandoned to bring that about. A refused string leaves ann with none.
    for (const int32_t id : {1, 2}) transport->Drop(id);
    router->Update(21);
    EXPECT_EQ(remote->strings, isHonest ? std::vector{anns} : std::vector<std::string>());
  }
}

TEST_F(GameplayMatchRouterTest, TheBackEndIsAskedForOneStringAPlayerAtATime) {
  const auto configs = metagame::MetagameConfigCollection::Offline();
  const auto& all = configs.ItemsConfig->GetAllItemsOfType(match::ItemType::STRING);
  for (const auto* item : all) remote->owned.insert({"ann", item->Id});
  // Answers are held back, so ann can choose again while the first question is still open.
  remote->isSlow = true;
  Create("m");
  for (const int32_t id : {1, 2}) transport->Join(id, "m", id == 1 ? "annm" : "bobm");
  const auto choose = [&](size_t index) {
    match::EquippingMessage choice;
    choice.MatchId = "m";
    choice.AccessToken = "annm";
    choice.PlayerId = 1;
    choice.ItemId = all.at(index)->Id;
    transport->Receive(1, GameplayMsg::Equipped, choice);
  };
  for (const size_t index : {0, 1, 2}) choose(index);
  // Only the first choice has been asked about. The second is replaced by the third before its
  // turn comes, so the back end never hears of it.
  EXPECT_EQ(remote->questions, all.at(0)->Id + " ");
  // The list is emptied before the answer runs, because the answer makes the router ask about the
  // latest choice, which puts a new entry into waiting.
  std::exchange(remote->waiting, {}).at(0)();
  EXPECT_EQ(remote->questions, all.at(0)->Id + " " + all.at(2)->Id + " ");
  std::exchange(remote->waiting, {}).at(0)();
  // These 5 s use up the time for choosing. The choice after them must not lead to another
  // question.
  router->Update(5);
  choose(1);  // too late to choose
  EXPECT_TRUE(remote->waiting.empty());
  for (const int32_t id : {1, 2}) transport->Drop(id);
  router->Update(21);
  EXPECT_EQ(remote->strings, std::vector{all.at(2)->Id});
}

TEST_F(GameplayMatchRouterTest, AFailureEndsOneMatchOnly) {
  // The system is replaced in content of its own, as a change to the shared Content() would reach
  // the other tests. isFirst lives inside the factory, so only the first match built gets the
  // broken system, which is match a.
  const auto content = match::ServerMatchContent::Load("content");
  std::const_pointer_cast<match::SystemRegistry>(content.Systems)
      ->Replace("BossModeServeHoldSystem", [isFirst = true](match::MatchBuild&) mutable {
        return std::exchange(isFirst, false) ? std::make_shared<BrokenSystem>() : nullptr;
      });
  const auto replays = std::make_shared<Replays>();
  replays->isFull = true;  // players must hear of the failure anyway
  router.reset();
  router = core::Make<GameplayMatchRouter>(MatchEnvironment{server, remote, replays}, content,
                                           metagame::MetagameConfigCollection::Offline(),
                                           GameplayMatchRouter::Settings());
  // Connections 1 and 2 become ann and bob in match a, 3 and 4 the same in match b. The loop after
  // this one counts back from 4 to 1, so all four are ready before the first step.
  int32_t connection = 0;
  for (const std::string id : {"a", "b"}) {
    Create(id);
    for (const std::string name : {"ann", "bob"}) transport->Join(++connection, id, name + id);
  }
  for (; connection > 0; --connection)
    transport->Receive(connection, GameplayMsg::ReadyForMatch, match::NullMessage());
  transport->Sent();
  logging::Capture log;
  core::Frame::StepFixed();
  // Match b may send messages in the same step, so only the end of the text is compared.
  EXPECT_TRUE(transport->Sent().ends_with("1:4030 2:4030 "));
  EXPECT_EQ(remote->Reports(), "a cancelled ");
  // The replay is written under the name of the failed match and isn't empty. That its upload
  // throws changes nothing for the players or the back end.
  EXPECT_EQ(replays->files, "a_crashed.qvr ");
  EXPECT_TRUE(log.Contains(R"("App":"GameServer")"));
  // Match b has to go on through further steps while a is gone.
  core::Frame::StepFixed(20);
  router->Update(1);
  EXPECT_FALSE(router->HasMatch("a"));
  EXPECT_TRUE(router->HasMatch("b"));
}

TEST_F(GameplayMatchRouterTest, ClubSlamsUseUpTheirDoubledPoints) {
  const auto boosters = metagame::MetagameConfigCollection::Offline().BoostersConfig;
  for (const char* type : {"normalMatch", "clubSlamMatch"}) {
    match::MatchmakingData data = Matchmaking("m");
    data.Match.MatchType = type;
    // Ann brings an entry for each booster that exists, so the test doesn't depend on the ID of
    // the one that is used up.
    for (const auto& [id, booster] : boosters->GetAllBoosters()) data.Match.P1.Boosters.push_back({id, 3, 0});
    router->ReceivedCreateMatch(data);
    for (const int32_t id : {1, 2}) transport->Join(id, "m", id == 1 ? "annm" : "bobm");
    for (const int32_t id : {1, 2}) transport->Drop(id);
    router->Update(21);
    // The sum runs over both matches. It is still 0 after the normal match, and the single booster
    // used in the club slam makes it 1.
    EXPECT_EQ(remote->consumed, type == std::string("normalMatch") ? 0 : 1);
  }
}

TEST_F(GameplayMatchRouterTest, TwoBotsPlayAWholeMatchAndMakeRoom) {
  match::MatchmakingData data = Matchmaking("m");
  const match::ContentReader levels =
      match::ContentReader(json::ParseFile("content/metagame/bots.json"), "bots.json").At("botsPerSkill");
  for (match::PlayerGameplayProfile* player : {&data.Match.P1, &data.Match.P2}) {
    player->BotSkill = "easy";
    // Profiles are matched by number, 1 for P1 and 2 for P2. Both bots play with the settings for
    // "easy" in the content.
    data.BotProfiles.emplace_back(player == &data.Match.P1 ? 1 : 2, levels.At("easy"));
  }
  data.Match.MatchType = "botMatch";
  const auto& counted = Counted();
  EXPECT_EQ(router->ReceivedCreateMatch(data).code(), "DOZ-200");
  server->Update();
  EXPECT_EQ(counted.at("match_server_create.increment"), 1);
  // At 20 steps a second this allows 1200 s, or 24000 steps. The loop ends sooner when the match
  // has gone, and a match that never ends fails the checks below instead of hanging.
  for (int step = 0; step < 20 * 1200 && router->GetMatchesCount() > 0; ++step) {
    // Bots act only when told to, so their acts, the simulation and the router's time move on
    // together, 0.05 s at a time.
    transport->LetBotsAct();
    core::Frame::StepFixed();
    router->Update(0.05);
  }
  EXPECT_EQ(remote->Reports(), "m ended ");
  EXPECT_EQ(Rooms(), "+3m -3m ");
}

TEST_F(GameplayMatchRouterTest, MetricsAreTaggedWithTheTypeOfMatch) {
  const auto& counted = Counted();
  logging::Capture log;
  Create("m");
  transport->Join(1, "m", "wrong");
  transport->Join(1, "m", "annm");
  // The 77 given here comes back as the statusCode of the count.
  transport->OnUnknownMessageTypeErrorHandler(transport->FindConnection(1), match::NetworkingError(77, ""));
  transport->Drop(1);
  server->Update();
  // Events of a connection that is in a match carry these tags. The refused join happened before
  // that, so its entry has neither of them.
  const std::string match = " matchEnded=False matchType=normalMatch ";
  EXPECT_EQ(
      counted,
      (std::map<std::string, double>{
          {"match_server_create.increment", 1},
          {"vessa_game_handlers error=Match not found messageType=JoinMatch statusCode=404", 1},
          {"vessa_game_handlers error=" + match + "messageType=JoinMatch statusCode=200", 1},
          {"vessa_game_handlers error=unknown_message_type" + match + "messageType=unknown statusCode=77", 1},
          {"game_player_disconnected" + match + "status=success", 1}}));
}

TEST_F(GameplayMatchRouterTest, AConnectionWithTooManyRefusalsIsIgnored) {
  const auto& counted = Counted();
  logging::Capture log;
  Create("m");
  for (int i = 0; i < 1000; ++i) transport->Receive(1, GameplayMsg::ReadyForMatch, match::NullMessage());
  server->Update();
  double ignored = 0;
  // Sums over all entries with this code, as different tags would split the count.
  for (const auto& [what, count] : counted)
    if (what.ends_with("statusCode=429")) ignored += count;
  // Of the 1000 messages, the first 20 are refused in the usual way and the other 980 are ignored.
  EXPECT_EQ(ignored, 980);
}

TEST_F(GameplayMatchRouterTest, APlayerWhoLeavesAMatchAgainstABotLosesIt) {
  const auto& counted = Counted();
  match::MatchmakingData data = Matchmaking("m");
  const match::ContentReader levels =
      match::ContentReader(json::ParseFile("content/metagame/bots.json"), "bots.json").At("botsPerSkill");
  // This number and the bot's skill come back as matchCount=2 and bot=easy in the tags checked at
  // the end.
  data.Match.P1.NumberOfMatches = 2;
  data.Match.P2.BotSkill = "easy";
  data.BotProfiles.emplace_back(2, levels.At("easy"));
  data.Match.DisconnectionForfeitAllowed = true;
  router->ReceivedCreateMatch(data);
  transport->Join(1, "m", "annm");
  transport->Receive(1, GameplayMsg::ReadyForMatch, match::NullMessage());
  // Twenty steps of 0.05 s make up one second of play.
  const auto play = [&](int seconds) {
    for (int step = 0; step < seconds * 20; ++step) {
      transport->LetBotsAct();
      core::Frame::StepFixed();
      router->Update(0.05);
    }
  };
  play(5);
  transport->Drop(1);
  // Nothing is reported 19 s after the drop, but the match is lost 21 s after it.
  play(19);
  EXPECT_EQ(remote->Reports(), "");
  play(2);
  EXPECT_EQ(remote->Reports(), "m abandoned by ann ");
  EXPECT_EQ(router->GetMatchesCount(), 1) << "the result waits for the player";
  // The result is kept for some time after the report, and 61 s more are enough for that to run
  // out.
  play(61);
  EXPECT_EQ(router->GetMatchesCount(), 0);
  const std::string tags = " matchEnded=True matchType=normalMatch";
  EXPECT_TRUE(counted.contains("end_match.increment" + tags));
  EXPECT_TRUE(counted.contains("game_server_match_bot bot=easy matchCount=2" + tags + " result=lose"));
}

TEST_F(GameplayMatchRouterTest, AMinigameEndsWithItsScoreWhenThePlayerStaysAway) {
  match::MinigameCreateMatchArg arg{.AccessToken = "key", .MatchId = "m", .PlayerId = "ann"};
  arg.IsContinue = true;
  arg.Score = 40;
  arg.ExtraRounds = {1};
  arg.PremiumMultiplier = 2;
  arg.MinigameMatchType = "super_bullseye";
  // Used five times with the same match ID. This works only because the match before has been
  // removed each time.
  const auto create = [&] { return router->ReceivedCreateMinigameMatch(arg).code(); };
  EXPECT_EQ(create(), "DOZ-200");
  router->Update(200);
  EXPECT_EQ(transport->Join(1, "m", "wrong").first, 404);
  EXPECT_EQ(transport->Join(2, "m", "key").first, 200);
  EXPECT_EQ(transport->Sent(), "1:1020 2:4000 2:5000 ");
  EXPECT_EQ(transport->Receive(2, GameplayMsg::ReadyForMatch, match::NullMessage()).first, 200);
  core::Frame::StepFixed(2);
  EXPECT_EQ(transport->Sent(), "2:2035 ");
  // Time away is 200 s before the join and 99 s after the drop, 299 s together, and nothing is
  // reported yet. Another 2 s bring the report. The 200 s spent connected bring none.
  router->Update(200);
  transport->Drop(2);
  router->Update(99);
  EXPECT_EQ(remote->Reports(), "");
  router->Update(2);
  // The match was created with a score of 40 and nothing has been played since, so 40 is what gets
  // reported.
  EXPECT_EQ(remote->Reports(), "ann 40 ");
  EXPECT_EQ(router->GetMatchesCount(), 0);

  EXPECT_EQ(create(), "DOZ-200");  // the player never gets there, and doesn't pay
  router->Update(301);
  EXPECT_EQ(remote->Reports(), "m cancelled ");
  router->Update(0);
  EXPECT_EQ(router->GetMatchesCount(), 0);

  remote->isSlow = true;  // the player returns before the back end has answered
  EXPECT_EQ(create(), "DOZ-200");
  transport->Join(3, "m", "key");
  transport->Drop(3);
  router->Update(301);
  EXPECT_EQ(remote->Reports(), "ann 40 ");
  // The score has been reported, but the match stays until the answer arrives and still takes the
  // player back.
  EXPECT_EQ(transport->Join(3, "m", "key").first, 200);
  transport->Sent();
  // Gives the answer that was held back. Only now is the player sent the end of the match.
  remote->waiting.at(0)();
  EXPECT_EQ(transport->Sent(), "3:4020 ");
  match::ByteReader end(transport->last->Body());
  match::BullseyeEndMatchMessage result;
  result.Deserialize(end);
  EXPECT_TRUE(result.ForceEndMatch) << "nothing else leads the player to the result";
  // An update without any time is enough to remove the ended match, which frees its ID for the
  // next one.
  router->Update(0);

  remote->isSlow = false;  // the player stays connected, but does nothing
  EXPECT_EQ(create(), "DOZ-200");
  transport->Join(1, "m", "key");
  transport->Sent();
  // One second short of 30 minutes nothing happens to an idle player. Two more seconds end the
  // match, report its score and remove it, all in one update.
  router->Update(30 * 60 - 1);
  EXPECT_EQ(transport->Sent(), "");
  router->Update(2);
  EXPECT_EQ(transport->Sent(), "1:4020 ");
  EXPECT_EQ(remote->Reports(), "ann 40 ");
  EXPECT_EQ(router->GetMatchesCount(), 0);

  EXPECT_EQ(create(), "DOZ-200");
  transport->Join(1, "m", "key");
  transport->Sent();
  // A cancelled minigame sends 4030 instead of the 4020 that comes with a result, and the back end
  // hears of a cancellation, not of a score.
  router->CancelMatchServer("m");
  EXPECT_EQ(transport->Sent(), "1:4030 ");
  EXPECT_EQ(remote->Reports(), "m cancelled ");
}

TEST_F(GameplayMatchRouterTest, APortThatIsTakenIsAnError) {
  // Needs a server of its own, as the one of the fixture has already been initialised with a port
  // that works.
  EXPECT_THROW(GameplayServer(transport, {}, {}).Initialize(1), core::InvalidOperation);
}

}  // namespace
}  // namespace server
