/*
 * Checks how the region clients ask for the list of rooms, ping its hosts and pick the nearest
 * region. Start connects a client to a fake channel, a fake analytics and scripted probes, and
 * Wait then drives the rounds by stepping frames. Results are read from the region cache, from the
 * times of the requests and from the words that the analytics has collected. The same fixture
 * serves three kinds of client, which differ in how they rate a region and when they stop.
 */
#include <gtest/gtest.h>

#include "engine/core/date_time.h"
#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/until.h"
#include "metagame/regions/resilient_region_client.h"

namespace metagame {

struct FakeChannel final : net::IRequestChannel {
  std::string rooms = R"({"ips":{"eu":["eu1.example","10.0.0.1"],"us":["us1.example","us2.example"]}})";
  bool answers = true;
  size_t failures = 0;           // how many of the next requests can't be sent
  std::vector<double> requests;  // times at which they were sent

  bool IsConnected() const override { return true; }
  void Request(const std::string&, const json::Value&, int32_t, net::SuccessCallback success,
               net::FailureCallback) override {
    requests.push_back(core::Time::Real());
    // The request has already been recorded, so a failed one counts too, and failures = 1 breaks
    // just the first.
    if (requests.size() <= failures) throw core::InvalidOperation("broken");
    // With answers off neither callback is called, so the round can only end by its timeout.
    if (answers) success(json::Parse(rooms));
  }
  void ForceDisconnect() override {}
};

struct FakeAnalytics final : IRegionAnalytics {
  std::string reported;
  void PingsByRegion(const MetagameRegionCache::Pings&) override { reported += "ok "; }
  // Each failure adds a blank even if its reason is empty, so that it can still be counted.
  void FailedToPingRooms(const PingRound& round) override { reported += round.FailureReason + " "; }
};

class RegionClientTest : public core::EngineTest {
 protected:
  // A positive time is an answer in milliseconds, a negative one a ping that has failed.
  struct Probe final : IPingProbe {
    explicit Probe(int32_t time) : time(time) {}
    bool IsDone() const override { return time != 0; }  // 0: no answer ever
    int32_t TimeMs() const override { return time; }
    int32_t time;
  };

  template <class Client = ResilientMetagameRegionClient>
  void Start() {
    // The time is looked up when a ping is started, so a test can change times between rounds. A
    // host missing from the map makes at() throw.
    client = core::Make<Client>(channel, configuration, analytics, [this](const std::string& host) {
      return std::make_unique<Probe>(times.at(host));
    });
    client->StartPinging(cache);
  }
  // Steps frames of 0.1 seconds, so Wait(2) makes 20 of them.
  static void Wait(double seconds) { core::Frame::Step(0.1, static_cast<int>(seconds * 10)); }

  const std::shared_ptr<FakeChannel> channel = std::make_shared<FakeChannel>();
  const std::shared_ptr<PingConfiguration> configuration = std::make_shared<PingConfiguration>();
  const std::shared_ptr<FakeAnalytics> analytics = std::make_shared<FakeAnalytics>();
  const std::shared_ptr<MetagameRegionCache> cache = std::make_shared<MetagameRegionCache>();
  std::map<std::string, int32_t> times{{"eu1.example", 40}, {"us1.example", 20}, {"us2.example", 50}};
  std::shared_ptr<IMetagameRegionClient> client;
};

TEST_F(RegionClientTest, ChoosesTheNearestRegion) {
  configuration->PersistedPingsTTL = 100;
  Start();
  Wait(2);
  // A region counts as the average of its hosts: us has (20 + 50) / 2 = 35, which beats 40.
  EXPECT_EQ(cache->AutoRegion(), "us");
  EXPECT_EQ(cache->GetPings().at("us"), 35);
  EXPECT_EQ(cache->GetPings().at("eu"), 40);  // only from eu1.example, as IP addresses aren't pinged

  // In the next round, some hosts never answer.
  times = {{"eu1.example", 40}, {"us1.example", 0}, {"us2.example", -1}};
  // About 1192 seconds have passed by now, and the next round is due after about 1200.
  Wait(1190);
  EXPECT_EQ(channel->requests.size(), 1);
  Wait(20);
  // Neither us host gave a time, so only eu is left. The round still counts as a success, as one
  // region answered.
  EXPECT_EQ(cache->AutoRegion(), "eu");
  EXPECT_EQ(analytics->reported, "ok ok ");

  // A new cache knows the stored region at once, but takes over the stored pings only if they are
  // young enough: 200 seconds is too old for a limit of 100.
  MetagameRegionCache later;
  EXPECT_EQ(later.MatchmakingRegion(), "eu");
  const int64_t now = core::DateTime::Now().UnixSeconds();
  EXPECT_FALSE(later.RestorePersistedPings(now + 200, 100));
  EXPECT_TRUE(later.RestorePersistedPings(now, 100));
  EXPECT_EQ(later.GetPings().at("eu"), 40);
}

TEST_F(RegionClientTest, FailedRoundsAreRepeatedLaterAndLater) {
  times = {{"eu1.example", -1}, {"us1.example", -1}, {"us2.example", -1}};
  Start();
  Wait(20);
  // The lines below read the first three entries, so the test must stop here if there are fewer.
  ASSERT_EQ(channel->requests.size(), 3);
  // The first gap may be 1.3 to 2.7 seconds, the second 2.3 to 4.7, so the pause has to grow.
  EXPECT_NEAR(channel->requests[1] - channel->requests[0], 1.5 + 0.5, 0.7);
  EXPECT_NEAR(channel->requests[2] - channel->requests[1], 3 + 0.5, 1.2);
  channel->answers = false;
  Wait(1200);
  EXPECT_EQ(channel->requests.size(), 4);
  Wait(60);
  EXPECT_EQ(analytics->reported, "no_reply no_reply no_reply round_timeout ");
}

TEST_F(RegionClientTest, WithoutAnyKnownNameTheReportSaysSo) {
  for (auto& [host, time] : times) time = IPingProbe::UnknownHost;
  Start();
  Wait(1);
  EXPECT_EQ(analytics->reported, "no_host_resolved ");
}

TEST_F(RegionClientTest, AnErrorCostsOneRoundOrOneHostOnly) {
  logging::Capture log;
  channel->failures = 1;
  times.erase("us1.example");  // its ping can't be started
  Start();
  Wait(5);
  // The round without a list is reported and repeated. In the second, us is rated by us2.example
  // alone, hence 50.
  EXPECT_EQ(analytics->reported, "rooms_request_exception ok ");
  EXPECT_EQ(cache->GetPings().at("us"), 50);
}

TEST_F(RegionClientTest, InterruptedRoundsAreThrownAwayTwiceInARow) {
  times["us1.example"] = 0;  // makes the round last for a while
  Start();
  // The first two interruptions each discard the round without a report and bring a new request.
  // The third leaves its round running, so there are still three requests and one "ok" in the end.
  for (int round = 0; round < 3; ++round) {
    EXPECT_EQ(analytics->reported, "");
    EXPECT_EQ(channel->requests.size(), round + 1);
    client->OnApplicationPause(true);
    client->OnApplicationPause(false);
    Wait(1.8);
  }
  Wait(5);
  EXPECT_EQ(channel->requests.size(), 3);
  EXPECT_EQ(analytics->reported, "ok ");
}

TEST_F(RegionClientTest, TheClassicWayCountsAveragesAndGivesUp) {
  times = {{"eu1.example", 40}, {"us1.example", 20}, {"us2.example", 60}};
  Start<MetagameRegionClient>();
  Wait(1);
  EXPECT_EQ(cache->AutoRegion(), "us") << "the later of two that are equally far";
  times = {{"eu1.example", -1}, {"us1.example", 0}, {"us2.example", -1}};  // one host doesn't answer at all
  // Leaves time for the next round and its repeats: one request from the start and three more make
  // four, and after that no more follow.
  Wait(1200 + 3 * 5 + 6);
  EXPECT_EQ(channel->requests.size(), 4);
  Wait(1300);
  EXPECT_EQ(channel->requests.size(), 4);
  // One success, then three failures with an empty reason, each of which adds a blank.
  EXPECT_EQ(analytics->reported, "ok    ");
}

TEST_F(RegionClientTest, TheAsynchronousWayCountsTheBestHostAndEndsWithTheLastRegion) {
  times["eu1.example"] = -1;
  configuration->LogsEnabled = true;
  const logging::Capture log(logging::Level::Information);
  Start<AsynchronousMetagameRegionClient>();
  Wait(1);
  // Here a region counts as its fastest host: 20 of 20 and 50, not the average of 35.
  EXPECT_EQ(cache->GetPings().at("us"), 20);
  EXPECT_TRUE(log.Contains("Ping Failed: no reply : eu : eu1.example"));
  EXPECT_TRUE(log.Contains("Selected region async: us."));
  times = {{"eu1.example", 10}, {"us1.example", 5}, {"us2.example", 5}};
  // Only eu still lacks a ping, so it alone is asked and gets 10. With both regions known, no
  // third request follows.
  Wait(1200);
  EXPECT_EQ(cache->AutoRegion(), "eu");
  EXPECT_EQ(cache->GetPings().at("us"), 20) << "who has answered isn't asked again";
  Wait(1300);
  EXPECT_EQ(channel->requests.size(), 2);
}

TEST_F(RegionClientTest, AChosenRegionCountsWhileItHasServers) {
  MetagameRegionCache regions([] { return true; });
  regions.SetAutoRegion("eu");
  regions.SetCustomRegion("us");
  EXPECT_EQ(regions.MatchmakingRegion(), "us") << "before the list has arrived";
  // This list has no us, so the automatic choice steps in without erasing the player's.
  regions.UpdateCache(json::Parse(R"({"ips":{"eu":["eu1.example"]}})"));
  EXPECT_EQ(regions.MatchmakingRegion(), "eu");
  regions.UpdateCache(json::Parse(channel->rooms));
  EXPECT_EQ(regions.MatchmakingRegion(), "us") << "the choice is still known";
}

TEST(PingProbeTest, ThisMachineAnswers) {
  // Names under .invalid are reserved and never resolve, so that probe has to end with a negative
  // time.
  const PlatformPingProbe here("localhost"), nowhere("no-such-host.invalid");
  EXPECT_TRUE(core::testing::Until([&] { return here.IsDone() && nowhere.IsDone(); }));
  // A local answer can take less than a millisecond, but must still read as at least 1.
  EXPECT_GE(here.TimeMs(), 1);
  EXPECT_LT(nowhere.TimeMs(), 0);
}

}  // namespace metagame
