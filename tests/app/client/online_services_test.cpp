#include "app/client/online_services.h"

#include "app/client/seeker.h"
#include "cluster/brokers.h"
#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/until.h"

namespace app {

struct OnlineServicesTest : core::EngineTest {
  static bool Until(const std::function<bool()>& holds) {
    return core::testing::Until(holds, core::Frame::Run);
  }
};

// Everything that `./play --online` starts, on ports of its own.
TEST_F(OnlineServicesTest, TwoWhoLookForAMatchMeet) {
  for (const char* service : {"metagame", "roomScheduler", "objectStorage", "netMetrics", "chat",
                              "chatHistory", "time", "country", "platform", "etcd", "nats"})
    core::Environment::Set(service, {"127.0.0.1", 0});
  const char* usual = std::getenv("RUDARA_DATA");
  const std::string usualData = usual ? usual : "";
  setenv("RUDARA_DATA", core::Folders::Data().c_str(), 1);  // for the programs that it starts
  std::filesystem::create_directories(core::Folders::Data() / "backend");
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json", R"({"newPlayer": "seasoned_player"})");
  const OnlineServices services;
  usual ? setenv("RUDARA_DATA", usualData.c_str(), 1) : unsetenv("RUDARA_DATA");
  const uint16_t port = core::Environment::At("metagame").port;
  Seeker ann(port), bob(port);
  const auto first = ann.FindMatch(), second = bob.FindMatch();
  ASSERT_TRUE(Until([&] { return first.IsEnded() && second.IsEnded(); }));
  EXPECT_EQ(first.Get().Match.MatchId, second.Get().Match.MatchId);
  EXPECT_EQ(first.Get().Match.Seed, second.Get().Match.Seed);
  EXPECT_NE(first.Get().PublicId, second.Get().PublicId);

  // The program has ended during the match, and comes back.
  for (const auto* player : {&first, &second}) player->Get().Client->SendReadyForMatch();
  first.Get().Client->Disconnect();
  const auto again = ann.RejoinMatch();
  ASSERT_TRUE(Until([&] { return again.IsEnded(); }));
  EXPECT_EQ(again.Get().Match.MatchId, second.Get().Match.MatchId);
  EXPECT_EQ(again.Get().Match.Seed, second.Get().Match.Seed);
  bool hasStarted = false;
  again.Get().Client->OnMatchStarted([&](const auto&) { hasStarted = true; });
  again.Get().Client->SendReadyForMatch();
  EXPECT_TRUE(Until([&] { return hasStarted; }));
}

}  // namespace app
