#include "app/client/online_player.h"

#include "backend/backend.h"
#include "cluster/brokers.h"
#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"

namespace app {
namespace {

// Everything that `./play --online` starts, on ports of its own.
TEST(OnlinePlayer, TwoWhoLookForAMatchMeet) {
  const std::map<std::string, core::Environment::Address> before = [] {
    std::map<std::string, core::Environment::Address> places;
    for (const char* service : {"metagame", "roomScheduler", "objectStorage", "netMetrics", "chat",
                                "chatHistory", "time", "country", "platform", "etcd", "nats"}) {
      places[service] = core::Environment::At(service);
      core::Environment::Set(service, {"127.0.0.1", cluster::FreePort()});
    }
    return places;
  }();
  {
    const auto ann = core::Make<OnlinePlayer>(), bob = core::Make<OnlinePlayer>();
    auto first = ann->FindMatch("Tour1"), second = bob->FindMatch("Tour1");
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!(first.IsEnded() && second.IsEnded()) && std::chrono::steady_clock::now() < end)
      core::Frame::Run();
    ASSERT_TRUE(first.IsEnded() && second.IsEnded());
    const auto own = std::move(first).Take(), other = std::move(second).Take();
    EXPECT_EQ(own.Match.MatchId, other.Match.MatchId);
    EXPECT_EQ(own.Match.Seed, other.Match.Seed);
    EXPECT_NE(own.PublicId, other.PublicId);
  }
  for (const auto& [service, place] : before) core::Environment::Set(service, place);
}

using OnlinePlayerTest = core::EngineTest;

// The back end forgets its seekers when it starts again.
TEST_F(OnlinePlayerTest, WhoLooksForAMatchGoesOnWhenTheBackEndIsBack) {
  core::ReplaceFile(core::Folders::Data() / "controls.json", R"({"answers":{
      "metagame.matchmakingHandler.getRoomsForPing":{"code":"DOZ-200","payload":{"ips":{"eu":["here"]}}}}})");
  core::Environment::Set("metagame", {"127.0.0.1", cluster::FreePort()});
  const auto until = [](const std::function<bool()>& holds) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!holds() && std::chrono::steady_clock::now() < end) core::Frame::Run();
    return holds();
  };
  std::string served;
  std::unique_ptr<backend::Backend> backEnd;
  const auto restart = [&] {
    backEnd.reset();
    backend::Options options;
    options.data = core::Folders::Data();
    options.content = core::Folders::Content() / "metagame";
    options.port = core::Environment::At("metagame").port;
    options.print = [&](const std::string& line) { served = line; };
    backEnd = std::make_unique<backend::Backend>(options);
  };
  const auto isLooking = [&] { return served.find("findMatch") != std::string::npos; };
  restart();
  const auto player = core::Make<OnlinePlayer>();
  const auto search = player->FindMatch("Tour1");
  ASSERT_TRUE(until(isLooking));
  served.clear();
  restart();
  ASSERT_TRUE(until(isLooking));
  EXPECT_NE(served.find("DOZ-200"), std::string::npos) << served;
  EXPECT_FALSE(search.IsEnded());

  // It stays away for long, and comes back after all.
  const auto endsWithoutBackEnd = [&](const auto& looking) {
    backEnd.reset();
    return until([&] {
      core::Frame::Step(0.1);
      return looking.IsEnded();
    });
  };
  ASSERT_TRUE(endsWithoutBackEnd(search));
  EXPECT_TRUE(search.HasFailed());
  served.clear();
  restart();
  const auto next = player->FindMatch("Tour1");
  ASSERT_TRUE(until(isLooking));
  EXPECT_TRUE(endsWithoutBackEnd(next));
}

}  // namespace
}  // namespace app
