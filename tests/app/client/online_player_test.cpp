#include "app/client/online_player.h"

#include <gtest/gtest.h>

#include "cluster/brokers.h"
#include "engine/core/environment.h"
#include "engine/core/frame.h"

namespace app {
namespace {

// Everything that `./play --online` starts, on ports of its own.
TEST(OnlinePlayer, TwoWhoLookForAMatchMeet) {
  const std::map<std::string, core::Environment::Address> before = [] {
    std::map<std::string, core::Environment::Address> places;
    for (const char* service : {"metagame", "roomScheduler", "objectStorage", "netMetrics", "chat",
                                "chatHistory", "time", "platform", "etcd", "nats"}) {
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

}  // namespace
}  // namespace app
