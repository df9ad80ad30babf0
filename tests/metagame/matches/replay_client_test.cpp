/*
 * Checks what callers of the replay client hear when files are good, damaged, missing, too large
 * or meant for another version, and that the metagame answers a health check. The replay test
 * writes the outcome of each request into one string, so both the order and the number of calls
 * are compared. Its requests build on each other, because a replay that was loaded once is then
 * served from the cache.
 */
#include "metagame/matches/replay_client.h"

#include "match/netcode/replay/replay_serializer.h"
#include "match/simulation/match_world.h"
#include "metagame/matches/metagame_healthcheck_client.h"
#include "metagame/online_player.h"

namespace metagame {

using MatchClientsTest = OnlineTest;

TEST_F(MatchClientsTest, ReplaysAreDownloadedOnce) {
  StartBackend();
  match::Replay replay;
  replay.Hash = "here";
  for (match::PlayerGameplayProfile* player : {&replay.MatchData.P1, &replay.MatchData.P2})
    player->AttributesWrapper = match::testing::AveragePlayer();
  const std::vector<uint8_t> file = match::ReplaySerializer::Serialize(replay);
  const std::string url = Store("replays/m1.qvr", {file.begin(), file.end()}),
                    damaged = Store("replays/m2.qvr", "???");
  const auto cache = std::make_shared<match::ReplayCache>();
  ReplayClient client(std::make_shared<foundation::HttpClientWrapper>(), cache);
  std::string heard;
  const auto get = [&](const std::string& address, const char* hash) {
    client.GetReplay(
        address, hash, [&](const auto&) { heard += "replay "; },
        [&](const auto& text) { heard += text + " "; });
  };
  const auto wait = [&](const std::string& expected) {
    EXPECT_TRUE(Until([&] { return heard == expected; })) << heard;
    heard.clear();
  };
  get(url, "elsewhere");
  get(url, "elsewhere");
  // Two requests but one error: the second has replaced the first.
  wait("match_history_replay_fetch_error_version ");
  get(url, "here");
  get(damaged, "here");  // replaces the first request
  wait("match_history_replay_fetch_error_version ");
  get(url, "here");
  wait("replay ");
  get(damaged, "here");
  get(url, "here");
  // Checked without waiting: the replay is known by now, so it is delivered during the call, and
  // the damaged file requested before it isn't heard of.
  EXPECT_EQ(heard, "replay ");
  heard.clear();
  get(damaged, "here");
  wait("match_history_replay_fetch_error_version ");
  get(url + "x", "here");
  wait("HTTP 403 ");
  get(Store("replays/m3.qvr", std::string(17 << 20, '?')), "here");  // a stranger's server may send anything
  // 17 << 20 is 17,825,792 bytes, or 17 MiB, which is above the client's limit.
  wait("the answer is too large ");
}

TEST_F(MatchClientsTest, TheMetagameAnswersHealthChecks) {
  StartBackend();
  OnlinePlayer player(*backend);
  MetagameHealthcheckClient client(player.client);
  bool isAnswered = false;
  client.SendHealthCheck([&] { isAnswered = true; });
  EXPECT_TRUE(Until([&] { return isAnswered; }));
}

}  // namespace metagame
