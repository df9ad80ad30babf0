#include "server/remote/gameplay_match_remote.h"

#include <gtest/gtest.h>

#include <fstream>

#include "cluster/brokers.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "protos/bullseye_match_ended.pb.h"
#include "protos/bullseye_match_ended_result.pb.h"
#include "protos/create_match.pb.h"
#include "protos/create_match_response.pb.h"
#include "protos/match_cancelled.pb.h"
#include "protos/match_ended.pb.h"
#include "protos/simple_response.pb.h"
#include "server/remote/match_ended_report.h"

namespace server {
namespace {

// Records the matches that it is asked to create.
class Host final : public core::Object, public IGameplayMatchRemoteHandler {
 public:
  protos::CreateMatchResponse ReceivedCreateMatch(const match::MatchmakingData& matchmaking) override {
    protos::CreateMatchResponse response;
    response.set_code(
        types.emplace(matchmaking.Match.MatchId, matchmaking.Match.MatchType).second ? "DOZ-200" : "DOZ-409");
    return response;
  }
  protos::CreateMatchResponse ReceivedCreateMinigameMatch(
      const match::MinigameCreateMatchArg& minigame) override {
    types[minigame.MatchId] = minigame.MinigameMatchType + "/" + minigame.PlayerDeck.at(0);
    return {};
  }
  bool HasMatch(const std::string&) const override { return false; }
  int32_t GetMatchesCount() const override { return 0; }
  bool HasHadPlayers() const override { return false; }
  void CancelMatchServer(const std::string&) override {}

  std::map<std::string, std::string> types;  // by match id
};

// The back end, which receives the reports.
class Backend final : public cluster::BaseRemote {
 public:
  Backend() {
    Serve<&Backend::BlitzMatchEnded>("blitzMatchEnded");
    Serve<&Backend::SuperBullseyeMatchEnded>("superBullseyeMatchEnded");
    Serve<&Backend::MatchCancelled>("matchCancelled");
  }
  core::Task<protos::MatchEndedResponse> BlitzMatchEnded(protos::MatchEndedArg arg) {
    Take(arg);
    co_return protos::MatchEndedResponse();
  }
  core::Task<protos::BullseyeMatchEndedResult> SuperBullseyeMatchEnded(protos::BullseyeMatchEndedArg arg) {
    Take(arg);
    co_return protos::BullseyeMatchEndedResult();
  }
  void Take(const auto& result) {
    if (refusals > 0 && refusals--) throw std::runtime_error("the disk is full");
    ended.push_back(result.matchid() + (result.isrepeated() ? " late" : ""));
  }
  core::Task<protos::SimpleResponse> MatchCancelled(protos::MatchCancelledArg arg) {
    if (arg.matchid() == "c2" && std::exchange(isBusy, false)) throw std::runtime_error("the disk is full");
    cancelled.push_back(arg.matchid());
    for (const std::string& player : arg.missingpublicids()) cancelled.back() += " without " + player;
    co_return protos::SimpleResponse();
  }
  std::vector<std::string> ended, cancelled;
  int32_t refusals = 0;  // how many results it refuses before it takes one
  bool isBusy = true;
};

bool Until(const std::function<bool()>& holds) {
  return core::testing::Until(
      holds, [] { core::Frame::Step(0.5); }, std::chrono::milliseconds(50));
}

protos::CreateMatchArg Match(const std::string& id) {
  protos::CreateMatchArg arg;
  arg.set_matchid(id);
  arg.set_slowdownfactor(1);
  arg.add_teama()->set_publicid("ann");
  arg.add_teamb()->set_publicid("bob");
  return arg;
}

TEST(GameplayMatchRemoteTest, BackEndAndMatchServerCallEachOther) {
  foundation::EngineMainThreadDispatcher::Initialize();
  const cluster::Brokers brokers(core::Folders::Data() / "match_remote_test");
  const auto backend = std::make_shared<Backend>();
  bool isServerThere = false, isReady = false;
  cluster::TarrowCluster metagame;
  const auto asNamed = [](std::string name) { return name; };
  metagame.RegisterRemote(backend, "eventsRemote", asNamed);
  metagame.RegisterRemote(backend, "matchmakingRemote", asNamed);
  metagame.Initialize(brokers.Nats(), brokers.Discovery(), {"m1", "metagame"},
                      cluster::NativeLogLevel::Critical,
                      [&](auto, const cluster::Server& server) { isServerThere |= server.id == "g1"; });

  const auto membership = std::make_shared<cluster::TarrowClusterServer>(
      brokers.Discovery(), brokers.Nats(), cluster::GrpcConfig(), "g1", json::Object(),
      std::make_shared<foundation::SimpleJsonProcessor>(), cluster::ClusterSettings(),
      [&] { isReady = true; });
  const auto configs = metagame::MetagameConfigCollection::Offline();
  const std::filesystem::path folder = core::Folders::Data() / "match_remote_results",
                              later = core::Folders::Data() / "match_remote_left_results";
  for (const auto& old : {folder, later}) std::filesystem::remove_all(old);
  const auto remote = GameplayMatchRemote::Create(membership, configs, folder);
  const auto host = core::Make<Host>();
  ASSERT_TRUE(GameplayMatchRemote::StartListening(remote, host));
  ASSERT_FALSE(membership->Initialize());
  ASSERT_TRUE(Until([&] { return isServerThere && isReady; }));

  const auto create = [&](const char* method, const auto& arg) {
    return core::RunUntilEnded(
               metagame.Rpc<protos::CreateMatchResponse>("g1", cluster::Route("gameRemote", method), arg))
        .code();
  };
  const std::pair<const char*, const char*> methods[] = {{"createMatch", "normalMatch"},
                                                         {"createBotMatch", "normalMatch"},
                                                         {"createTournamentMatch", "tournamentMatch"},
                                                         {"createTournamentBotMatch", "tournamentMatch"},
                                                         {"createBlitzMatch", "blitzMatch"},
                                                         {"createBlitzBotMatch", "blitzMatch"},
                                                         {"createFriendMatch", "friendMatch"},
                                                         {"createPartyMatch", "partyMatch"},
                                                         {"createClubSlamMatch", "clubSlamMatch"},
                                                         {"createClubSlamBotMatch", "clubSlamMatch"}};
  for (const auto& [method, type] : methods) {
    EXPECT_EQ(create(method, Match(method)), "DOZ-200");
    EXPECT_EQ(host->types[method], type);
  }
  EXPECT_EQ(create("createMatch", Match("createMatch")), "DOZ-409");
  {
    logging::Capture log;
    int32_t needs = 0;
    remote->NeedsMetagameConfig = [&] { ++needs; };
    EXPECT_EQ(create("createMiniGameMatch", protos::CreateMiniGameMatchArg()), "DOZ-500");
    EXPECT_EQ(needs, 1) << "a bullseye may name a new card, too";
    EXPECT_EQ(create("createMatch", protos::CreateMatchArg()), "DOZ-500");
    EXPECT_EQ(needs, 1) << "not again at once";
    remote->NeedsMetagameConfig = nullptr;
  }
  protos::CreateMiniGameMatchArg minigame;
  minigame.set_matchid("mini");
  minigame.set_gametype("bullseye");
  minigame.mutable_team()->add_items()->set_id("racket");
  create("createMiniGameMatch", minigame);
  EXPECT_EQ(host->types["mini"], "bullseye/racket");

  // Players wait for their result while the back end restarts, and get no error.
  logging::Capture log;
  int32_t answers = 0;
  match::MatchData blitz;
  blitz.MatchType = "blitzLeagueMatch";
  match::MatchResult result;
  result.MatchId = "b1";
  backend->refusals = 1;
  remote->MatchEnded(
      blitz, result, configs, "", [&](const auto&) { ++answers; },
      [](const std::exception& error) { ADD_FAILURE() << error.what(); });
  // The game's time stands still here, so the result isn't sent again yet.
  EXPECT_TRUE(core::testing::Until([&] { return log.Contains("the disk is full"); }));
  remote->MatchCancelled(
      "c1", {"bob"}, [&] { ++answers; }, nullptr);
  EXPECT_TRUE(Until([&] { return answers == 2; }));
  EXPECT_EQ(backend->ended, std::vector<std::string>{"b1"});
  EXPECT_EQ(backend->cancelled, std::vector<std::string>{"c1 without bob"});

  // The winner gets the prize once the back end can save it.
  std::string reason;
  const auto failed = [&](const std::exception& error) { reason = error.what(); };
  backend->refusals = 1000;
  remote->MinigameMatchEnded("ann", "mini", 7, nullptr, failed);
  EXPECT_TRUE(Until([&] { return !reason.empty(); }));
  backend->refusals = 0;
  EXPECT_TRUE(Until([&] { return backend->ended.size() == 2; }));

  reason.clear();
  result.MatchId = "b2";
  backend->refusals = 1000;
  remote->MatchEnded(blitz, result, configs, "", nullptr, failed);
  EXPECT_TRUE(Until([&] { return !reason.empty(); }));
  std::filesystem::remove_all(folder);  // as if the server's disk had been full
  const int32_t refusals = backend->refusals;
  EXPECT_TRUE(Until([&] { return backend->refusals < refusals; }));
  std::filesystem::copy(folder, later);  // what a server that ended now would leave behind
  backend->refusals = 0;
  EXPECT_TRUE(Until([&] { return backend->ended.size() == 3 && std::filesystem::is_empty(folder); }));
  remote->MatchCancelled("c2", {}, nullptr, nullptr);
  EXPECT_TRUE(Until([&] { return backend->cancelled.size() == 2; }));

  std::ofstream(later / "damaged.result") << "no result";
  GameplayMatchRemote::Create(membership, configs, later);
  EXPECT_TRUE(Until([&] { return backend->ended.size() == 4 && std::filesystem::is_empty(later); }));
  EXPECT_EQ(backend->ended, (std::vector<std::string>{"b1", "mini late", "b2 late", "b2 late"}));
  EXPECT_TRUE(log.Contains("damaged.result"));

  reason.clear();
  result.Winner.EquippedItems = {{"no item"}};
  remote->MatchEnded(blitz, result, configs, "", nullptr, failed);
  EXPECT_FALSE(reason.empty());
}

TEST(MatchEndedReportTest, TellsTheCourseOfTheMatchFromEitherPlayersSide) {
  using enum match::Team;
  match::MatchResult result;
  result.Winner = {.Id = 2, .PlayerId = "bob", .Team = B, .EquippedSkin = "gold"};
  result.Loser = {.Id = 1, .PlayerId = "ann", .Team = A};
  result.Loser.EquippedItems = {{"53172691-7421-4652-81ea-b91be4bd8fe5", 0, match::ItemType::CHARACTER},
                                {"33cdfa58-11a7-472b-a409-c3ce53375b6b", 0, match::ItemType::STRING}};
  result.End.Report.ScoreHistory = {B, A, B};
  result.End.Report.ServeHistory = {A, B, A};
  match::MatchEnd::PlayerResult bobs{.Id = 2};
  bobs.Stats.ServerWinner = 4;
  bobs.SignatureMoveStats = {.TotalTriggers = 2, .RallyTrigger = {{3, 0.5f}, {1, 0.25f}}};
  result.End.Players = {bobs};
  result.Goals = {{{3, 6}, {1, 2}}};
  result.ForfeiterIds = {"ann"};

  const protos::MatchEndedArg report =
      MakeMatchEndedReport({}, result, "url", metagame::MetagameConfigCollection::Offline());
  const auto list = [](const auto& values) { return std::vector(values.begin(), values.end()); };
  EXPECT_EQ(list(report.winnerrallypoints()), (std::vector{true, false, true}));
  EXPECT_EQ(list(report.forfeiterpublicids()), std::vector<std::string>{"ann"});
  const protos::MatchEndedTeamPlayer &bob = report.winnerteam(0), &ann = report.loserteam(0);
  EXPECT_EQ(bob.stats().serverwinner(), 4);
  EXPECT_EQ(ann.stats().serverwinner(), 0);
  EXPECT_EQ(list(bob.signaturemove().state()), (std::vector{0.25f, 0.5f}));
  EXPECT_EQ(list(bob.playerserves()), (std::vector{false, true, false}));
  EXPECT_EQ(list(ann.playerserves()), (std::vector{true, false, true}));
  EXPECT_EQ(bob.footballgoals().goals(), 3);
  EXPECT_EQ(ann.footballgoals().goalsscore(), 2);
  ASSERT_EQ(ann.items_size(), 3);  // the last one is the skin
  EXPECT_EQ(ann.items(2).id(), "00000000-0000-0000-0000-000000000000");
  EXPECT_EQ(bob.items(0).id(), "gold");
  EXPECT_GT(ann.power().serve(), 0);
  EXPECT_EQ(bob.power().serve(), 0);
}

}  // namespace
}  // namespace server
