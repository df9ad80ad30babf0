#include <gtest/gtest.h>

#include <future>

#include "cluster/brokers.h"
#include "cluster/child_process.h"
#include "cluster/etcd_client.h"
#include "cluster/nats_transport.h"
#include "cluster/tarrow_cluster.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "protos/cluster.pb.h"
#include "protos/doc.pb.h"
#include "protos/simple_response.pb.h"

namespace cluster {

using core::testing::Until;

// Answers with what it was given.
class EchoRemote final : public BaseRemote {
 public:
  EchoRemote() {
    Serve<&EchoRemote::Say>("Say");
    Serve<&EchoRemote::Fail>("Fail");
    Serve<&EchoRemote::Hang>("Hang");
  }
  core::Task<protos::Doc> Say(protos::Doc text) {
    said.push_back(text.doc());
    co_return text;
  }
  core::Task<> Fail(protos::Doc text) {
    throw core::InvalidOperation(text.doc());
    co_return;
  }
  core::Task<> Hang(protos::Doc) {
    ++hanging;
    return never.GetTask();
  }

  core::CompletionSource<> never;
  int hanging = 0;
  std::vector<std::string> said;
};

enum class Transport { Nats, Grpc };

constexpr int kPatience = 20'000;  // how long callers wait, in milliseconds

class ClusterTest : public ::testing::TestWithParam<Transport> {
 protected:
  static void SetUpTestSuite() {
    // An ordinary user's login behind a company's proxy: /usr/sbin isn't in PATH, and the proxy can't reach us.
    setenv("PATH", "/usr/bin:/bin", 1);
    setenv("http_proxy", "http://127.0.0.1:1", 1);
    _brokers = new Brokers(core::Folders::Data() / "cluster_test");
  }
  static void TearDownTestSuite() { delete std::exchange(_brokers, nullptr); }

  struct Member {
    TarrowCluster cluster;
    std::set<std::string> others;
    const std::shared_ptr<EchoRemote> echo = std::make_shared<EchoRemote>();

    explicit Member(const std::string& id, Transport transport = Transport::Nats, int timeout = kPatience,
                    int callsAtOnce = INT32_MAX, int heartbeatTTLSec = 30) {
      cluster.RegisterRemote(echo, "echo", [](std::string name) {
        name[0] = static_cast<char>(std::tolower(name[0]));
        return name;
      });
      const auto listener = [this](ServiceDiscoveryAction action, const Server& server) {
        if (action == ServiceDiscoveryAction::ServerAdded)
          others.insert(server.id);
        else
          others.erase(server.id);
      };
      NatsConfig nats = _brokers->Nats();
      nats.requestTimeoutMs = timeout;
      nats.serverShutdownDeadlineMs = kPatience;
      nats.serverMaxNumberOfRpcs = callsAtOnce;
      GrpcConfig grpc{.host = "127.0.0.1", .port = 0, .clientRpcTimeoutMs = timeout};
      const Server server{id, "test", "{}", "localhost"};
      SDConfig discovery = _brokers->Discovery();
      discovery.heartbeatTTLSec = heartbeatTTLSec;
      if (transport == Transport::Nats)
        cluster.Initialize(nats, discovery, server, NativeLogLevel::Critical, listener);
      else
        cluster.Initialize(grpc, discovery, server, NativeLogLevel::Critical, listener);
    }

    core::Task<protos::Doc> Call(const std::string& server, const char* method, const char* text = "hello") {
      protos::Doc argument;
      argument.set_doc(text);
      return cluster.Rpc<protos::Doc>(server, Route("test", "echo", method), argument);
    }
  };

  // Registers a server that doesn't run. It is listed for `seconds`.
  static void RegisterGhost(int seconds) {
    EtcdClient etcd(_brokers->Discovery().endpoints);
    etcd.Put(
        "rudara/servers/test/ghost",
        R"({"id":"ghost","type":"test","metadata":"{}","hostname":"","frontend":false,"address":"servers.ghost"})",
        etcd.GrantLease(seconds));
  }

  static inline Brokers* _brokers = nullptr;
};

TEST_P(ClusterTest, ServersFindAndCallEachOther) {
  Member a("a", GetParam());
  {
    Member b("b", GetParam()), hasty("hasty", GetParam(), 300);
    ASSERT_TRUE(Until(
        [&] { return a.others.contains("b") && b.others.contains("a") && hasty.others.contains("b"); }));
    EXPECT_EQ(core::RunUntilEnded(a.Call("b", "say")).doc(), "hello");
    EXPECT_EQ(core::RunUntilEnded(b.Call("a", "say", "")).doc(), "");

    EXPECT_THROW(core::RunUntilEnded(a.Call("b", "sing")), TarrowRouteNotFoundException);
    EXPECT_THROW(core::RunUntilEnded(a.Call("nobody", "say")), TarrowRouteNotFoundException);
    EXPECT_THROW(core::RunUntilEnded(hasty.Call("b", "hang")), TarrowTimeoutException);
    logging::Capture log;
    try {
      core::RunUntilEnded(a.Call("b", "fail", "no racket"));
      ADD_FAILURE();
    } catch (const TarrowException& error) {
      EXPECT_STREQ(error.what(), "RPC call failed: (TRW-500: no racket)");
    }
    EXPECT_TRUE(log.Contains("no racket"));
  }
  EXPECT_TRUE(Until([&] { return a.others.empty(); }));
}

// Calls still arrive while `b` leaves. It must refuse them, or it would wait for their answers.
TEST_P(ClusterTest, ServersLeaveWhileTheyAreCalled) {
  Member a("a", GetParam());
  std::optional<Member> b(std::in_place, "b", GetParam());
  ASSERT_TRUE(Until([&] { return a.others.contains("b"); }));
  std::vector<core::Task<protos::Doc>> calls;
  for (int i = 0; i < 100; ++i) calls.push_back(a.Call("b", "say"));
  const auto start = std::chrono::steady_clock::now();
  b.reset();
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(kPatience));
  for (const auto& call : calls) EXPECT_THROW(core::RunUntilEnded(call), TarrowException);
}

INSTANTIATE_TEST_SUITE_P(All, ClusterTest, ::testing::Values(Transport::Nats, Transport::Grpc));

using ClusterFaultsTest = ClusterTest;

TEST_F(ClusterFaultsTest, CallsBeyondThoseServedAtOnceWait) {
  Member a("a"), b("b", Transport::Nats, kPatience, 2);
  ASSERT_TRUE(Until([&] { return a.others.contains("b"); }));
  const auto hanging = a.Call("b", "hang");
  EXPECT_EQ(core::RunUntilEnded(a.Call("b", "say")).doc(), "hello");  // b serves two calls at once
  const auto hangingToo = a.Call("b", "hang");
  ASSERT_TRUE(Until([&] { return b.echo->hanging == 2; }));  // calls may overtake each other
  const auto waiting = a.Call("b", "say", "at last");
  int looks = 0;
  Until([&] { return waiting.IsEnded() || ++looks > 100; });
  EXPECT_FALSE(waiting.IsEnded());
  b.echo->never.Complete();
  EXPECT_EQ(core::RunUntilEnded(waiting).doc(), "at last");
}

TEST_F(ClusterFaultsTest, ServerThatDiedSilentlyIsRefusedAtOnceAndForgottenAfterItsTime) {
  Member a("a");
  // Repeated because on a busy machine the entry's lease of a second may run out before `a` has seen it.
  const auto live = [&] {
    try {
      RegisterGhost(1);
    } catch (const EtcdError&) {
    }
    core::DispatchQueue::Run();
  };
  ASSERT_TRUE(Until([&] { return a.others.contains("ghost"); }, live));
  const auto call = a.Call("ghost", "say");
  EXPECT_THROW(core::RunUntilEnded(call), TarrowRouteNotFoundException);
  EXPECT_TRUE(Until([&] { return a.others.empty(); }));
}

TEST_F(ClusterFaultsTest, MembersOutliveRestartsOfTheirBrokers) {
  Member a("a"), b("b");
  ASSERT_TRUE(Until([&] { return a.others.contains("b"); }));
  {
    logging::Capture log;
    _brokers->RestartNats([] {
      // Longer than the first, quick attempts to reconnect.
      std::this_thread::sleep_for(std::chrono::milliseconds(600));
    });
    EXPECT_EQ(core::RunUntilEnded(a.Call("b", "say")).doc(), "hello");
    EXPECT_TRUE(log.Contains("is gone") && log.Contains("is back"));
  }

  _brokers->RestartEtcd();  // etcd forgets all members
  Member c("c");
  EXPECT_TRUE(Until([&] { return c.others == std::set<std::string>{"a", "b"} && a.others.contains("c"); }));
}

// After a restart, etcd lists nobody until they have registered again. Their matches go on meanwhile.
TEST_F(ClusterFaultsTest, ServersHaveTimeToRegisterWithARestartedEtcd) {
  Member a("a"), hasty("hasty", Transport::Nats, kPatience, INT32_MAX, /*heartbeatTTLSec=*/1);
  constexpr int ages = 600;
  RegisterGhost(ages);
  ASSERT_TRUE(Until([&] { return a.others.contains("ghost") && hasty.others.contains("ghost"); }));
  for (const char* newcomer : {"b", "c"}) {
    _brokers->RestartEtcd();
    const Member other(newcomer);
    ASSERT_TRUE(Until([&] { return a.others.contains(newcomer); }));
    EXPECT_TRUE(a.others.contains("ghost"));
  }
  EXPECT_TRUE(Until([&] { return !hasty.others.contains("ghost"); })) << "it had its time";
  RegisterGhost(1);
  EXPECT_TRUE(Until([&] { return !a.others.contains("ghost"); })) << "etcd has listed it again since";
}

TEST_F(ClusterFaultsTest, CallersLearnWhyACallIsRefused) {
  const logging::Capture log;
  const Member a("a");
  const auto peer = MakeNatsTransport(_brokers->Nats(), "peer", [](const Request&, const auto&) {});
  const auto refusalOf = [&](int type) {
    Request request;
    request.set_type(static_cast<protos::cluster::RPCType>(type));
    request.mutable_msg()->set_route("test.echo.say");
    auto call = std::async([&] { return peer->Call("servers.a", request).error(); });
    EXPECT_TRUE(Until([&] { return call.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }));
    const protos::cluster::Error error = call.get();
    return error.code() + " " + error.msg();
  };
  EXPECT_EQ(refusalOf(0), "TRW-404 remote/handler not found! remote/handler name: echo.say");
  EXPECT_EQ(refusalOf(2), "TRW-500 invalid rpc type, argument:2");
}

// A call that failed for its caller must never take effect later. A cancelled match, for example, has no
// result.
TEST_F(ClusterFaultsTest, CallsThatTimedOutWithoutBrokerNeverArrive) {
  using namespace std::chrono_literals;
  logging::Capture log;
  Member a("a", Transport::Nats, 300), b("b", Transport::Nats, 300);
  ASSERT_TRUE(Until([&] { return a.others.contains("b") && b.others.contains("a"); }));
  _brokers->RestartNats([&] {
    std::this_thread::sleep_for(300ms);  // until both know that the broker is gone
    // The member that reconnects first could still receive the other's call.
    const auto first = a.Call("b", "say", "late"), second = b.Call("a", "say", "late");
    for (const auto& call : {first, second}) EXPECT_THROW(core::RunUntilEnded(call), TarrowTimeoutException);
  });
  EXPECT_TRUE(Until([&] {
    try {
      return core::RunUntilEnded(a.Call("b", "say")).doc() == "hello";
    } catch (const TarrowException&) {
      return false;  // not connected yet
    }
  }));
  for (const Member* member : {&a, &b}) EXPECT_EQ(std::ranges::count(member->echo->said, "late"), 0);
}

TEST_F(ClusterFaultsTest, SlowBrokersAreWaitedFor) {
  _brokers->HangNats(true);
  std::thread wake([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(1500));  // longer than one attempt to connect
    _brokers->HangNats(false);
  });
  EXPECT_NO_THROW(Member("a"));
  wake.join();
}

TEST_F(ClusterFaultsTest, AServerThatStartsWithoutABrokerWaitsForIt) {
  const logging::Capture log;
  std::thread start;
  _brokers->RestartNats([&] {
    start = std::thread([] { EXPECT_NO_THROW(Member("a")); });
    std::this_thread::sleep_for(std::chrono::milliseconds(300));  // for more than one attempt to connect
  });
  start.join();
  EXPECT_TRUE(log.Contains("Waits for the broker"));

  _brokers->RestartEtcd([&] {
    start = std::thread([] { EXPECT_NO_THROW(Member("a")); });
    EXPECT_TRUE(Until([&] { return log.Contains("Waits for etcd"); }));
  });
  start.join();
}

// Containers that take too long to end are killed.
TEST_F(ClusterFaultsTest, ServersEndAtOnceWhileTheBrokerIsAway) {
  const logging::Capture log;
  std::optional<Member> a(std::in_place, "a");
  _brokers->RestartNats([&] {
    EXPECT_TRUE(Until([&] { return log.Contains("is gone"); }));
    const auto start = std::chrono::steady_clock::now();
    a.reset();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(kPatience));
  });
}

TEST_F(ClusterFaultsTest, NoTwoServersHaveOneName) {
  std::optional<Member> a(std::in_place, "a");
  EXPECT_THROW(Member("a"), TarrowException);
  a.reset();
  Member("a");
}

// If a second back end is started by mistake, it must leave the first one's brokers and their data alone.
TEST_F(ClusterFaultsTest, RunningBrokersAreLeftAlone) {
  const auto folder = core::Folders::Data() / "cluster_test_again";
  const uint16_t etcdPort = FreePort(), natsPort = FreePort();
  Brokers brokers(folder, etcdPort, natsPort);
  EXPECT_THROW(Brokers(folder, etcdPort, natsPort), core::InvalidOperation);
  EXPECT_TRUE(std::filesystem::exists(folder / "etcd"));
}

// The back end stops its brokers at its end, and the next one can't start before that.
TEST(ChildProcessTest, StopEndsAProgramThatHangs) {
  ChildProcess program({"sleep", "infinity"}, core::Folders::Data() / "sleep.log");
  program.Hang(true);
  EXPECT_EQ(program.Stop(std::chrono::milliseconds(1)), -1);
  EXPECT_FALSE(program.IsRunning());
}

TEST(ClusterConfig, LoginsAreCutOutOfAddresses) {
  EXPECT_EQ(WithoutCredentials("nats://ann:secret@one:4222,bob:secret@two,http://three:1"),
            "nats://one:4222,two,http://three:1");
}

TEST_F(ClusterFaultsTest, JoiningFailsWhereSomethingElseAnswers) {
  SDConfig wrong;
  wrong.endpoints = "http" + _brokers->Nats().endpoint.substr(4);
  TarrowCluster cluster;
  EXPECT_THROW(
      cluster.Initialize(_brokers->Nats(), wrong, Server{"a", "test"}, NativeLogLevel::Info, nullptr),
      TarrowException);
}

TEST(RouteTest, HasTwoOrThreeParts) {
  EXPECT_EQ(Route::FromString("metagame.metagameRemote.get"), Route("metagame", "metagameRemote", "get"));
  EXPECT_EQ(Route::FromString("a.b"), Route("a", "b"));
  EXPECT_EQ(Route("a", "b").ToString(), "a.b");
  for (const char* wrong : {"", "a", "a.b.c.d"})
    EXPECT_THROW(Route::FromString(wrong), TarrowException) << wrong;
}

}  // namespace cluster
