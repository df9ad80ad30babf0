#include "app/server/server_delegate.h"
#include "backend/backend.h"
#include "backend/services.h"
#include "cluster/brokers.h"
#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "engine/http/http_client.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "match/assembly/client/client_match.h"
#include "match/assembly/factory/recorded_match.h"
#include "match/assembly/matchmaking/matchmaking_data.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/input_message.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/match_ended_message.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/netcode/replay/replay_serializer.h"
#include "match/rules/input/person.h"
#include "net/game_client_factory.h"
#include "net/udp_relay.h"
#include "protos/create_match.pb.h"
#include "protos/create_match_response.pb.h"
#include "protos/metagame.pb.h"

namespace app {
namespace {

using namespace std::chrono_literals;

using server::ServerDefines;

protos::CreateMatchArg MatchOfTwo(const std::string& id) {
  protos::CreateMatchArg arg;
  arg.set_matchid(id);
  arg.set_slowdownfactor(1);
  for (const char* name : {"ann", "bob"}) {
    protos::TeamPlayer& player = name == std::string("ann") ? *arg.add_teama() : *arg.add_teamb();
    player.set_publicid(name);
    player.set_name(name);
    player.set_accesstoken("token of " + std::string(name));
    player.set_tourid("Tour1");
    for (const char* item : {"33cdfa58-11a7-472b-a409-c3ce53375b81", "53172691-7421-4652-81ea-b91be4bd8fe5",
                             "37f7510d-42fc-473c-b90d-60f4cf59480b", "291dfd81-73e7-4a1a-964a-3c664fb196da",
                             "ced469b0-0361-4a11-8bf7-8dda88d436f6", "531a64c0-1890-4063-bdbb-2782d5f40271",
                             "62a070aa-ec70-417b-a97c-9a024ce2d09b", "1d15278b-5da0-4a3c-b7a2-9cf44a65af43"})
      player.add_items()->set_id(item);
  }
  return arg;
}

// A player on another device: joins, plays with swipes and receives the result.
class Player {
 public:
  Player(const protos::CreateMatchArg& match, std::string name, int32_t port,
         const match::NetworkingConfig& network = {})
      : _name(std::move(name)),
        _matchmaking(
            server::ServerMatchmakingDataFactory(Configs()).CreateMatchmakingData(match, "normalMatch")),
        _client(core::Make<match::GameplayClient>(
            match::ConnectionInfo{"127.0.0.1", port, "", match.matchid()},
            net::GameClientFactory(network).CreateConnectionClient(match::ConnectionAPI::ReliableUdp))) {
    _client->OnMatchEnded([this](const match::MatchEndedMessage& message) { result = message; });
    _client->Connect(
        "token of " + _name, nullptr, [this](const match::PrepareMatchMessage& message) { Prepare(message); },
        [](const match::GameplayErrorMessage& error) { ADD_FAILURE() << error.Message; }, false);
  }

  std::string Score() const {  // as this player sees it
    using S = match::GameStateMatcher;
    const auto& score = _match->Contexts().gameState.GetGroup(S::Score).Single().score();
    return std::to_string(score.ScoreTeamA) + ":" + std::to_string(score.ScoreTeamB);
  }
  match::GameplayClient& Client() const { return *_client; }
  int32_t Tick() const { return _match ? Own().clock().Tick : 0; }
  void Forfeit() {
    _client->SendInputs(match::InputMessage({match::ForfeitInputComponent(Tick() + 1, _id)}));
  }

  std::optional<match::MatchEndedMessage> result;

 private:
  static const metagame::MetagameConfigCollection& Configs() {
    static const auto configs = metagame::MetagameConfigCollection::Offline();
    return configs;
  }
  static const match::ClientMatchContent& Content() {
    static const match::ClientMatchContent content(match::ServerMatchContent::Load("content"));
    return content;
  }

  const match::GameEntity& Own() const { return _match->Contexts().game.GetEntitiesWithPlayer(_id).Single(); }

  void Prepare(const match::PrepareMatchMessage& message) {
    match::ClientMatch::Settings settings{
        .Match = match::MatchDataFactory::CreateMatchData(_matchmaking, message, *Configs().MatchesConfig),
        .PublicId = _name,
        .Client = _client,
        .Terrain = Configs().TourConfig->GetTerrainTypeByTourId("Tour1")};
    _id = message.GameIds.at(_name);
    settings.Services.Provide<match::ISwipeSource>(_fingers);
    settings.Services.Provide<match::ICourtView>(std::make_shared<match::testing::FakeCourtView>(_id == 2));
    _match = core::Make<match::ClientMatch>(Content(), std::move(settings));
    _fingers->person.emplace(_match->Contexts(), _id, 1);
    _client->OnMatchStarted([this](const match::StartGameMessage&) { _match->Loop().Start(); });
    _client->SendReadyForMatch();
  }

  // The match needs its swipes' source before the person who swipes can be made.
  struct Fingers final : match::ISwipeSource {
    std::vector<match::RawInput> Consume() override { return person->Consume(); }
    std::optional<match::testing::Person> person;
  };

  const std::string _name;
  const match::MatchmakingData _matchmaking;
  int32_t _id = 0;
  const std::shared_ptr<Fingers> _fingers = std::make_shared<Fingers>();
  std::shared_ptr<match::GameplayClient> _client;
  std::shared_ptr<match::ClientMatch> _match;
};

// The command that runs the real server program as member g1 of the cluster.
std::vector<std::string> ServerProgram(const cluster::Brokers& brokers,
                                       const std::vector<std::string>& settings = {}) {
  std::vector<std::string> command = {
      "env",
      "RUDARA_SERVER_ID=g1",
      "RUDARA_SERVER_PORT=0",
      "RUDARA_DATA=" + core::Folders::Data().string(),
      "RUDARA_TARROW_CLUSTER_SD_ETCD_ENDPOINTS=" + brokers.Discovery().endpoints,
      "RUDARA_TARROW_CLUSTER_RPC_SERVER_NATS_CONNECT=" + brokers.Nats().endpoint};
  command.insert(command.end(), settings.begin(), settings.end());
  command.push_back(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "rudara-server");
  return command;
}

class MatchServerTest : public core::EngineTest {
 protected:
  static bool Until(const std::function<bool()>& holds) {
    return core::testing::Until(holds, core::Frame::Run, std::chrono::milliseconds(5));
  }
  // Steps all matches, with a pause after each step.
  static bool Play(const std::function<bool()>& until, std::chrono::microseconds pause) {
    return core::testing::Until(
        until, [] { core::Frame::StepFixed(); }, pause);
  }
};

TEST_F(MatchServerTest, TwoPeoplePlayAWholeMatchOverTheNetwork) {
  ServerDefines defines = ServerDefines::Load([](const std::string&) { return std::nullopt; });
  defines.listenPort = 0;
  const auto server = core::Make<ServerDelegate>(defines, ServerDelegate::Mode::Standalone);
  const protos::CreateMatchArg arg = MatchOfTwo("m1");
  ASSERT_EQ(server->LocalRemote()->ForceCreateMatch(arg)->code(), "DOZ-200");
  {
    Player ann(arg, "ann", server->Port()), bob(arg, "bob", server->Port());
    ASSERT_TRUE(Play([&] { return ann.result && bob.result; }, 200us));  // the time that a packet takes
    const int16_t scores[] = {ann.result->Result.at("ann").Score, ann.result->Result.at("bob").Score};
    EXPECT_EQ(std::max(scores[0], scores[1]), 5);
    EXPECT_EQ(bob.result->Result.at("bob").Score, scores[1]);
    EXPECT_EQ(server->Router()->GetMatchesCount(), 1);
  }
  EXPECT_TRUE(Play([&] { return server->Router()->GetMatchesCount() == 0; }, 1ms));
  EXPECT_EQ(json::Write(server->MapState()->GetMapState()), R"({"0":"ready"})");
  server->End();
}

TEST_F(MatchServerTest, TheServersOwnTimingHoldsForItsMatches) {
  constexpr const char* preference = "stroke_time_tolerance";
  core::Preferences::SetFloat(preference, 0.75f);
  ServerDefines defines = ServerDefines::Load([](const std::string&) { return std::nullopt; });
  defines.listenPort = 0;
  const auto server = core::Make<ServerDelegate>(defines, ServerDelegate::Mode::Standalone);
  core::Preferences::Delete(preference);
  EXPECT_EQ(server->LocalRemote()->ForceCreateMatch(MatchOfTwo("m1"))->stroketimetolerance(), 0.75f);
  server->End();
}

TEST_F(MatchServerTest, AMatchmakersRefusalIsInTheLog) {
  ServerDefines defines = ServerDefines::Load([](const std::string&) { return std::nullopt; });
  defines.listenPort = 0;
  defines.matchmakerUrl = "http://127.0.0.1:1";
  const auto server = core::Make<ServerDelegate>(defines, ServerDelegate::Mode::Standalone);
  const logging::Capture log;
  core::RunUntilEnded(server->RegisterIntoMatchmaker());
  EXPECT_TRUE(log.Contains("error when registering into matchmaker"));
  server->End();
}

// A second of the match takes some 20 ms here, so the network is sped up as much. In the match's time,
// datagrams take 100 ms each way, give or take 40, and some are lost, repeated or overtaken.
TEST_F(MatchServerTest, ABadNetworkChangesNoResult) {
  ServerDefines defines = ServerDefines::Load([](const std::string&) { return std::nullopt; });
  defines.listenPort = 0;
  defines.captureReplaySnapshots = true;
  const auto server = core::Make<ServerDelegate>(defines, ServerDelegate::Mode::Standalone);
  const protos::CreateMatchArg arg = MatchOfTwo("bad_network");
  ASSERT_EQ(server->LocalRemote()->ForceCreateMatch(arg)->code(), "DOZ-200");
  const net::testing::UdpRelay::Quality quality{
      .Delay = 2000us, .Jitter = 800us, .LossPercent = 5, .DuplicatePercent = 5, .LatePercent = 10};
  net::testing::UdpRelay first(server->Port(), quality, 1), second(server->Port(), quality, 2);
  Player ann(arg, "ann", first.Port()), bob(arg, "bob", second.Port());
  ASSERT_TRUE(Play([&] { return ann.result && bob.result; }, 1ms));
  core::Frame::StepFixed(10);  // lets the last states arrive
  const std::string score = ann.Score();
  EXPECT_EQ(bob.Score(), score);
  server->End();

  const std::string file = core::ReadFile(core::Folders::Data() / "replays" / "bad_network.qvr").value();
  const auto replay = match::ReplaySerializer::Parse(
      {reinterpret_cast<const uint8_t*>(file.data()), file.size()}, std::nullopt);
  ASSERT_TRUE(replay);
  const match::ReplayOutcome& outcome = replay->RecordedOutcome;
  EXPECT_EQ(std::to_string(outcome.scoreTeamA) + ":" + std::to_string(outcome.scoreTeamB), score);
  const match::testing::Watched watched = match::testing::Watch(std::make_shared<match::Replay>(*replay));
  EXPECT_EQ(watched.Stats.WrongRallies, 0);
  // Unlike the recorded outcome, the result leaves out points beyond those that a win takes.
  EXPECT_EQ(watched.Scores.at(match::Team::A),
            std::min(outcome.scoreTeamA, replay->MatchData.PointsToWinGame));
  std::set<std::tuple<size_t, int32_t, int32_t>> inputs;
  for (const match::Replay::Input& input : replay->Inputs)
    std::visit(
        [&]<class Input>(const Input& made) {
          if constexpr (requires { made.OwnerId; }) {
            EXPECT_TRUE(inputs.emplace(input.message.index(), made.OwnerId, made.SimulationTick).second);
          }
        },
        input.message);
  EXPECT_GE(inputs.size(), 15u);  // five points with a serve each
}

// Everything runs four times as fast here: the network is gone for six seconds of the match's time, and the
// server notices it after four.
TEST_F(MatchServerTest, PlayersComeBackAfterLosingTheNetwork) {
  ServerDefines defines = ServerDefines::Load([](const std::string&) { return std::nullopt; });
  defines.listenPort = 0;
  defines.pingTimeout = 125;
  defines.disconnectTimeout = 1000;
  const auto server = core::Make<ServerDelegate>(defines, ServerDelegate::Mode::Standalone);
  const protos::CreateMatchArg arg = MatchOfTwo("blackout");
  ASSERT_EQ(server->LocalRemote()->ForceCreateMatch(arg)->code(), "DOZ-200");
  net::testing::UdpRelay relay(server->Port(), {}, 1);
  Player ann(arg, "ann", relay.Port(), defines.Networking()), bob(arg, "bob", server->Port());
  const auto play = [&](int steps, const std::function<bool()>& until = nullptr) {
    while (steps-- > 0 && !(until && until())) {
      core::Frame::StepFixed();
      std::this_thread::sleep_for(12ms);
    }
  };
  play(400, [&] { return ann.Tick() > 5 && bob.Tick() > 5; });
  bool hasLeft = false, isBack = false;
  bob.Client().OnLeftMatch([&](const match::LeftMatchMessage&) { hasLeft = true; });
  const core::Connection back = ann.Client().OnReconnectedHandler.Add([&] { isBack = true; });

  relay.SetBlackout(true);
  play(120);
  EXPECT_TRUE(hasLeft);
  relay.SetBlackout(false);
  play(330, [&] { return isBack; });
  EXPECT_TRUE(isBack);
  play(400);  // longer than the server waits for missing players
  EXPECT_FALSE(ann.result || bob.result);
  play(100, [&] { return ann.Score() == bob.Score(); });
  EXPECT_EQ(ann.Score(), bob.Score());

  // The server has ended. Both clients give up looking for it.
  int cancelled = 0;
  for (const Player* player : {&ann, &bob}) player->Client().OnMatchCancelled([&] { ++cancelled; });
  server->End();
  EXPECT_TRUE(Until([&] { return cancelled == 2; }));
}

TEST_F(MatchServerTest, TheProgramTakesMatchesFromTheBackEndAndReportsThem) {
  foundation::EngineMainThreadDispatcher::Initialize();
  const auto folder = core::Folders::Data();
  const cluster::Brokers brokers(folder / "brokers");
  backend::Options options{.data = folder / "backend", .content = core::Folders::Content() / "metagame"};
  options.discovery = brokers.Discovery();
  options.nats = brokers.Nats();
  backend::Backend backend(options);
  core::Environment::Set("objectStorage", {"127.0.0.1", backend.ObjectStoragePort()});
  const std::string scheduler = "http://127.0.0.1:" + std::to_string(backend.RoomSchedulerPort());

  int32_t port = 0;
  std::string host;
  cluster::TarrowCluster tool;
  tool.Initialize(brokers.Nats(), brokers.Discovery(), {"t1", "tool"}, cluster::NativeLogLevel::Critical,
                  [&](cluster::ServiceDiscoveryAction, const cluster::Server& server) {
                    if (server.id != "g1") return;
                    const json::Value metadata = json::Parse(server.metadata);
                    port = static_cast<int32_t>(metadata["port"].Int());
                    host = metadata["host"].Text();
                  });
  cluster::ChildProcess program(
      ServerProgram(brokers, {"CONDUVO_URL=" + scheduler, "RUDARA_SERVER_HOST=g1.example"}),
      folder / "server.log");
  const auto rooms = [&] { return backend.GetServices().rooms.All(); };
  ASSERT_TRUE(Until([&] { return port > 0 && rooms().contains("g1"); }));
  EXPECT_EQ(host, "g1.example");

  const protos::CreateMatchArg arg = MatchOfTwo("m1");
  const auto created = tool.Rpc<protos::CreateMatchResponse>("g1", {"gameRemote", "createMatch"}, arg);
  ASSERT_TRUE(Until([&] { return created.IsEnded(); }));
  EXPECT_EQ(created.Get().code(), "DOZ-200");
  {
    Player ann(arg, "ann", port), bob(arg, "bob", port);
    ASSERT_TRUE(Until([&] { return ann.Tick() > 5 && bob.Tick() > 5; }));
    bob.Forfeit();
    ASSERT_TRUE(Until([&] { return ann.result && bob.result; }));
    EXPECT_TRUE(ann.result->Result.at("bob").Forfeited);
    EXPECT_EQ(rooms()["g1"].metadata["0"], json::Value("occupied"));
  }
  EXPECT_TRUE(Until([&] { return rooms()["g1"].metadata["0"] == json::Value("ready"); }));
  program.Stop();  // waits until the replay is stored, and signs the server off
  EXPECT_FALSE(rooms().contains("g1"));
  const auto replay =
      http::Send({"http://rudara-replays-staging.localhost:" + std::to_string(backend.ObjectStoragePort()) +
                  "/courtfall/replay/m1.qvr"});
  ASSERT_TRUE(Until([&] { return replay.IsEnded(); }));
  EXPECT_EQ(replay.Get().status, 200);
}

TEST_F(MatchServerTest, AGameThatReturnsBeforeTheBackEndIsThereGetsItsAnswerLater) {
  foundation::EngineMainThreadDispatcher::Initialize();
  const auto folder = core::Folders::Data();
  const cluster::Brokers brokers(folder / "brokers");
  const auto port = static_cast<int32_t>(cluster::FreePort());
  cluster::ChildProcess program(ServerProgram(brokers, {"RUDARA_SERVER_PORT=" + std::to_string(port)}),
                                folder / "server.log");
  std::optional<match::GameplayErrorMessage> answer;
  bool isConnected = false;
  const auto game = core::Make<match::GameplayClient>(
      match::ConnectionInfo{"127.0.0.1", port, "", "m1"},
      net::GameClientFactory({}).CreateConnectionClient(match::ConnectionAPI::ReliableUdp));
  const std::function<void()> join = [&] {
    game->Connect(
        "token", [&] { isConnected = true; }, nullptr,
        [&](const match::GameplayErrorMessage& error) {
          if (error.Code == 404)
            answer = error;
          else
            join();  // the program is still starting
        },
        false);
  };
  join();
  ASSERT_TRUE(Until([&] { return isConnected; }));
  for (int i = 0; i < 50; ++i) {  // time for the message to arrive
    core::Frame::Run();
    std::this_thread::sleep_for(5ms);
  }
  EXPECT_FALSE(answer);

  backend::Options options{.data = folder / "backend", .content = core::Folders::Content() / "metagame"};
  options.discovery = brokers.Discovery();
  options.nats = brokers.Nats();
  const backend::Backend backend(options);
  EXPECT_TRUE(Until([&] { return answer.has_value(); }));
  program.Stop();
  EXPECT_EQ(core::ReadFile(folder / "server.log").value().find("Unknown message type"), std::string::npos);
}

// The crashed server's name stays in the cluster for a while. If the new one were taken for it, players would
// wait for the end of matches that are gone.
TEST_F(MatchServerTest, AProgramThatCrashedAndIsBackAtOnceIsKnownAsAnotherOne) {
  const auto folder = core::Folders::Data();
  const cluster::Brokers brokers(folder / "brokers");
  std::string events;
  cluster::TarrowCluster tool;
  tool.Initialize(brokers.Nats(), brokers.Discovery(), {"t1", "tool"}, cluster::NativeLogLevel::Critical,
                  [&](cluster::ServiceDiscoveryAction action, const cluster::Server&) {
                    events += action == cluster::ServiceDiscoveryAction::ServerAdded ? '+' : '-';
                  });
  const std::vector<std::string> command =
      ServerProgram(brokers, {"RUDARA_SERVER_PORT=" + std::to_string(cluster::FreePort())});
  cluster::ChildProcess program(command, folder / "server.log");
  ASSERT_TRUE(Until([&] { return events == "+"; }));
  program.Kill();
  program = cluster::ChildProcess(command, folder / "server.log");
  EXPECT_TRUE(Until([&] { return events == "+-+"; })) << events;
}

TEST_F(MatchServerTest, TheProgramAloneTakesMatchesFromItsInput) {
  const auto folder = core::Folders::Data();
  core::ReplaceFile(
      folder / "matches",
      R"({"matchId": "m1", "teamA": [{"publicId": "ann", "accessToken": "a", "tourId": "Tour1"}], )"
      R"("teamB": [{"publicId": "bot", "botSkill": "easy"}]})");
  const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "rudara-server";
  cluster::ChildProcess server({"env", "RUDARA_SERVER_PORT=0", "RUDARA_DATA=" + folder.string(), "sh", "-c",
                                "exec \"$0\" --standalone <\"$RUDARA_DATA/matches\"", program},
                               folder / "server.log");
  const auto log = [&] { return core::ReadFile(folder / "server.log").value(); };
  EXPECT_TRUE(Until([&] { return log().find(R"("code":"DOZ-200")") != std::string::npos; })) << log();
  EXPECT_EQ(server.Stop(), 0);
}

struct NoDocuments final : cluster::BaseRemote {
  NoDocuments() { Serve<&NoDocuments::Get>("get"); }
  core::Task<protos::MetagameGetResponse> Get(protos::MetagameGetArg) { co_return {}; }
};

TEST_F(MatchServerTest, TheProgramEndsWhenItCannotGetItsConfiguration) {
  foundation::EngineMainThreadDispatcher::Initialize();
  const auto folder = core::Folders::Data();
  const cluster::Brokers brokers(folder / "brokers");
  cluster::TarrowCluster metagame;
  metagame.RegisterRemote(std::make_shared<NoDocuments>(), "metagameRemote",
                          [](std::string name) { return name; });
  metagame.Initialize(brokers.Nats(), brokers.Discovery(), {"m1", "metagame"},
                      cluster::NativeLogLevel::Critical, nullptr);
  std::vector<std::string> command = ServerProgram(brokers);
  command.insert(command.begin(), {"sh", "-c", "\"$@\"; echo ended with $?", "sh"});
  cluster::ChildProcess program(command, folder / "server.log");
  EXPECT_TRUE(Until([&] { return !program.IsRunning(); }));
  const std::string log = core::ReadFile(folder / "server.log").value();
  EXPECT_NE(log.find("Failed to get metagame configs"), std::string::npos);
  EXPECT_NE(log.find("ended with 1"), std::string::npos);
}

}  // namespace
}  // namespace app
