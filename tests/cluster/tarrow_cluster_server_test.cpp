/*
 * Checks when a cluster server becomes ready as service discovery reports other servers, how a
 * remote call ends while no metagame server is known, and which statsd addresses make its start
 * fail. The fixture builds the servers and counts their ready callbacks in _ready. Discovery
 * events are passed in by hand, and the dispatch queue runs after each of them before the count is
 * read.
 */
#include "cluster/tarrow_cluster_server.h"

#include <gtest/gtest.h>

#include "cluster/brokers.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "protos/match_cancelled.pb.h"
#include "protos/simple_response.pb.h"

namespace cluster {

class TarrowClusterServerTest : public ::testing::Test {
 protected:
  TarrowClusterServerTest() { foundation::EngineMainThreadDispatcher::Initialize(); }

  // The ready callback captures the fixture, so a server made here must not outlive the test.
  TarrowClusterServer Make(SDConfig discovery = {}, NatsConfig nats = {}, ClusterSettings settings = {}) {
    return TarrowClusterServer(std::move(discovery), std::move(nats), {}, "here", json::Object(),
                               std::make_shared<foundation::SimpleJsonProcessor>(), std::move(settings),
                               [this] { ++_ready; });
  }
  int _ready = 0;
};

TEST_F(TarrowClusterServerTest, IsReadyOnceAMetagameServerOfItsStackIsThere) {
  TarrowClusterServer server = Make();
  const auto see = [&](ServiceDiscoveryAction action, const char* id, const char* type,
                       const char* metadata) {
    server.OnServer(action, {id, type, metadata});
    core::DispatchQueue::Run();
  };
  see(ServiceDiscoveryAction::ServerAdded, "g", "game", "{}");
  // Neither a game server nor a metagame server of another stack counts towards readiness.
  see(ServiceDiscoveryAction::ServerAdded, "m", "metagame", R"({"stack":"other"})");
  EXPECT_EQ(_ready, 0);
  see(ServiceDiscoveryAction::ServerAdded, "m1", "metagame", "{}");
  EXPECT_EQ(_ready, 1);
  int others = 0;
  server.FoundFurtherServer = [&] { ++others; };
  see(ServiceDiscoveryAction::ServerRemoved, "m1", "metagame", "{}");
  // Coming back after its removal, m1 raises FoundFurtherServer and leaves _ready at 1. Metadata
  // that names the stack "default" matches just as empty metadata did.
  see(ServiceDiscoveryAction::ServerAdded, "m1", "metagame", R"({"stack":"default"})");
  EXPECT_EQ(_ready, 1);
  EXPECT_EQ(others, 1) << "it may have other documents since it has started again";
}

TEST_F(TarrowClusterServerTest, CallsFailAtOnceWithoutMetagameServer) {
  logging::Capture log;
  TarrowClusterServer server = Make();
  std::string reason;
  const auto call = server.RPC<protos::SimpleResponse>(
      Route::FromString("metagame.matchmakingRemote.matchCancelled"), protos::MatchCancelledArg(),
      [](const protos::SimpleResponse&) { ADD_FAILURE(); },
      [&](const std::exception& error) { reason = error.what(); });
  // The task ends without a failure of its own; the error reaches the caller through the second
  // callback.
  EXPECT_TRUE(call.IsEnded() && !call.HasFailed());
  EXPECT_NE(reason, "");
  EXPECT_TRUE(log.Contains("metagame.matchmakingRemote.matchCancelled"));
}

TEST_F(TarrowClusterServerTest, StatsdAddressWithoutAPortThatIsANumberIsAFailure) {
  logging::Capture log;
  const Brokers brokers(core::Folders::Data() / "cluster_server_test");
  ClusterSettings settings;
  // Initialize gives a value that tests true on failure. This first start without statsd succeeds,
  // so the failures below come from the address.
  ASSERT_FALSE(Make(brokers.Discovery(), brokers.Nats(), settings).Initialize());
  settings.statsdEnabled = true;
  // In turn: no colon, nothing after it, no digits, and a number too large for 32 bits.
  for (const char* address : {"localhost", "localhost:", "localhost:statsd", "localhost:99999999999"}) {
    settings.statsdAddr = address;
    EXPECT_TRUE(Make(brokers.Discovery(), brokers.Nats(), settings).Initialize()) << address;
    EXPECT_TRUE(log.Contains("the statsd address " + std::string(address) + " has no port"));
  }
}

}  // namespace cluster
