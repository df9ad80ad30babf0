/*
 * Plays whole matches between bots in this process and checks what the server hands out at their
 * end. Reports and Replays take the places of the back end and the uploader, and keep results and
 * recordings under the same names, so that each result can be compared with its replay. Another
 * test lets a LocalGameplayMatchRemote create a match directly in a router.
 */
#include "server/remote/bot_match_flooder.h"

#include <gtest/gtest.h>

#include "match/netcode/replay/replay_serializer.h"
#include "protos/create_match.pb.h"
#include "protos/match_ended.pb.h"
#include "server/host/replay_uploader.h"
#include "server/remote/bot_server.h"
#include "server/remote/local_gameplay_match_remote.h"

namespace server {
namespace {

struct Reports final : IGameplayMatchRemote {
  void MatchEnded(const match::MatchData&, const match::MatchResult& result,
                  const metagame::MetagameConfigCollection&, const std::string& replayUrl,
                  std::function<void(const protos::MatchEndedResponse&)> success, Failure) override {
    results[replayUrl] = result;
    success({});
  }
  void MinigameMatchEnded(const std::string&, const std::string&, int32_t,
                          std::function<void(const protos::BullseyeMatchEndedResult&)>, Failure) override {}
  void CheckString(const std::string&, const std::string&, std::function<void(bool)> answered) override {
    answered(true);
  }
  void MatchCancelled(const std::string& matchId, const std::vector<std::string>&, std::function<void()>,
                      Failure) override {
    // Matches in these tests have to be played to their end. A cancelled one fails the test but
    // does not stop it.
    ADD_FAILURE() << matchId << " was cancelled";
  }
  std::map<std::string, match::MatchResult> results;  // by replay name
};

struct Replays final : IReplayUploader {
  // The bare file name serves as the address, so the keys of Reports::results are also those of
  // files.
  std::string BuildReplayUrl(const std::string& fileName) const override { return fileName; }
  void Upload(const std::string& fileName, std::function<std::vector<uint8_t>()> write) override {
    // The replay is written before Upload() returns, which is why IsIdle() can be true at all
    // times.
    files[fileName] = write();
  }
  bool IsIdle() const override { return true; }
  std::map<std::string, std::vector<uint8_t>> files;
};

TEST(BotMatchFlooderTest, FillsTheServerAndEachMatchIsReportedWithItsReplay) {
  const auto reports = std::make_shared<Reports>();
  const auto replays = std::make_shared<Replays>();
  BotServer host(reports, replays);
  std::vector<int32_t> rooms;
  const auto created =
      host.router->OnMatchCreated.Add([&](int32_t room, const auto&) { rooms.push_back(room); });
  host.Flood(3);
  host.Flood(2);  // there are more matches than that already
  EXPECT_EQ(rooms, (std::vector{0, 1, 2}));

  // An hour of play at 20 steps a second, or 72000 steps. The limit ends the loop if a match never
  // finishes, and the next check then fails.
  constexpr int kHour = 3600 * 20;
  for (int step = 0; step < kHour && host.router->GetMatchesCount() > 0; ++step) host.Step();
  EXPECT_EQ(host.router->GetMatchesCount(), 0);
  host.Flood(1);
  EXPECT_EQ(rooms.back(), 0);  // free rooms are used again

  // The fourth match was created after the last step and has not been played, so there are three
  // results.
  ASSERT_EQ(reports->results.size(), 3u);
  for (const auto& [file, result] : reports->results) {
    // at() throws if a reported match has no replay under its name.
    const auto replay = match::ReplaySerializer::Parse(replays->files.at(file), std::nullopt);
    EXPECT_EQ(replay.value().RecordedOutcome.winner, result.Winner.Team);
    EXPECT_EQ(result.WinnerPoints, 7);
  }
}

TEST(LocalGameplayMatchRemoteTest, CreatesMatchesForTheRouterInTheSameProcess) {
  LocalGameplayMatchRemote remote(metagame::MetagameConfigCollection::Offline());
  protos::CreateMatchArg arg;
  arg.set_matchid("m");
  arg.set_slowdownfactor(1);
  for (protos::TeamPlayer* player : {arg.add_teama(), arg.add_teamb()}) player->set_tourid("Tour1");
  // Without a Handler there is no router that could take the match, so the answer is empty.
  EXPECT_FALSE(remote.ForceCreateMatch(arg));
  const BotServer host(std::make_shared<Reports>());
  remote.Handler = host.router;
  EXPECT_EQ(remote.ForceCreateMatch(arg)->code(), "DOZ-200");
  EXPECT_TRUE(host.router->HasMatch("m"));
}

}  // namespace
}  // namespace server
