/*
 * Tests how a server downloads its chat and bots configuration from the back end. FakeCluster
 * compares the hash that the client sends for each document with its own version and answers with
 * a code, a hash and content. Between downloads the tests change the fields of this fake, to bring
 * new versions, refusals, unreadable content, timeouts or an absent back end. They then look at
 * what the client gives out, either through its callbacks or through the task, which may need
 * stepped frames to end.
 */
#include "server/host/server_metagame_config_client.h"

#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "net/metagame/request_lanes.h"
#include "protos/metagame.pb.h"

namespace server {
namespace {

// A back end with two documents.
struct FakeCluster final : cluster::IClusterServerInterface {
  std::map<std::string, std::string> versions{{"chat", "1"}, {"bots", "1"}};
  std::string refused;  // a document that it refuses to send
  std::string limit = R"("messageStorageLimit":1)";
  bool isDown = false;
  int timeouts = 0;  // how many requests time out before it answers
  bool isAway = false;
  int calls = 0;

  void AddServer(const std::string&) override {}
  void RemoveServer(const std::string&) override {}
  void Destroy() override {}
  bool Initialize() override { return false; }
  void RegisterRemote(std::shared_ptr<cluster::BaseRemote>, const std::string&,
                      const std::function<std::string(std::string)>&) override {}

  core::Task<std::string> Call(const cluster::Route& route, std::string args) override {
    EXPECT_EQ(route.ToString(), "metagame.metagameRemote.get");
    // Ends the absence after 100 calls. A client that repeated its request without waiting for a
    // frame would otherwise loop forever; this way an expectation fails instead.
    if (++calls > 100) isAway = false;
    // The type of the exception matters, as the client reacts to each in its own way: this one
    // ends a download with DOZ-500, a missing route makes a starting client wait, and a timeout is
    // followed by another try.
    if (isDown) throw core::InvalidOperation("nobody answers");
    if (isAway) throw cluster::TarrowRouteNotFoundException("it is gone");
    // With 2 timeouts, the first two calls throw and the third finds 0 and goes on to the answer.
    // The comparison comes first, so the count never drops below 0.
    if (timeouts > 0 && timeouts--) throw cluster::TarrowTimeoutException("it is busy");
    protos::MetagameGetArg arg;
    arg.ParseFromString(args);
    protos::MetagameGetResponse answer;
    for (const auto& [name, hash] : arg.files()) {
      const std::string& version = versions.at(name);
      auto& file = (*answer.mutable_payload()->mutable_files())[name];
      // A refusal goes before the comparison of hashes. At version 2, a client that sends hash 2
      // gets DOZ-304, and one that sends 1 gets DOZ-200.
      file.set_code(name == refused ? "DOZ-503" : hash == version ? "DOZ-304" : "DOZ-200");
      file.set_hash(version);
      // The version is part of the content, so a test can see which one a client uses: version 2
      // of the bots has the skill "v2", and version 2 of the chat has a messageMaxLength of 2.
      file.set_content(name == "bots" ? R"({"botsPerSkill":{"v)" + version + R"(":{}}})"
                                      : R"({"enabled":true,"messageMaxLength":)" + version + "," + limit +
                                            R"(,"clientWordFilterEnabled":true,)"
                                            R"("clientUrlFilterEnabled":true,"reconnectionTimeoutInMs":1,)"
                                            R"("maxReconnectionAttempts":1})");
    }
    co_return answer.SerializeAsString();
  }
};

using ServerMetagameConfigClientTest = core::EngineTest;

TEST_F(ServerMetagameConfigClientTest, EachDownloadGivesWhatTheBackEndHasNow) {
  const auto backEnd = std::make_shared<FakeCluster>();
  metagame::DownloadableConfigs documents;
  documents.ChatConfig = "chat";
  documents.BotsConfig = "bots";
  // Returns what the callbacks reported, as one text. They write to a local variable that is
  // returned right after the call, so the download has to end before GetMetagameConfigs() returns.
  // The fake makes this possible by answering without a wait.
  const auto download = [&](ServerMetagameConfigClient& client) {
    std::string outcome;
    client.GetMetagameConfigs(
        [&](const metagame::MetagameConfigCollection& configs) {
          outcome += "chat" + std::to_string(configs.ChatConfig->MessageMaxLength) + " bots " +
                     configs.BotsConfig->GetBotSkills().at(0);
        },
        [&](const std::string& errorCode) { outcome += errorCode; });
    return outcome;
  };
  ServerMetagameConfigClient client(backEnd, documents), neighbour(backEnd, documents);
  EXPECT_EQ(download(client), "chat1 bots v1");
  EXPECT_EQ(download(client), "chat1 bots v1");

  // The new document is kept, although the rest of this download fails.
  logging::Capture log;
  backEnd->versions["bots"] = "2";
  backEnd->refused = "chat";
  EXPECT_EQ(download(client), "DOZ-503");
  EXPECT_TRUE(log.Contains("refused the configuration"));
  backEnd->refused.clear();
  EXPECT_EQ(download(client), "chat1 bots v2");

  // An unreadable document is requested again, although its hash stays the same.
  backEnd->versions["chat"] = "2";
  // An array in place of the number makes version 2 of the chat unreadable. The good text is kept,
  // to be put back after the failed download.
  const std::string limit = std::exchange(backEnd->limit, R"("messageStorageLimit":[1])");
  EXPECT_EQ(download(client), "DOZ-500");
  backEnd->limit = limit;
  EXPECT_EQ(download(client), "chat2 bots v2");

  // Another server on this machine has already downloaded the document.
  backEnd->versions["chat"] = "3";
  EXPECT_EQ(download(neighbour), "chat3 bots v2");
  EXPECT_EQ(download(client), "chat3 bots v2");

  // Whoever awaits the task gets the same error.
  backEnd->refused = "bots";
  try {
    core::RunUntilEnded(client.GetMetagameConfigsAsync());
    // Reached only if the download succeeds in spite of the refusal.
    ADD_FAILURE();
  } catch (const net::MetagameClientResponseException& refusal) {
    EXPECT_EQ(refusal.Response.Code + " " + refusal.Response.Msg, "DOZ-503 Failed retrieving MetagameConfig");
  }
  backEnd->refused.clear();
  EXPECT_EQ(core::RunUntilEnded(client.GetMetagameConfigsAsync()).ChatConfig->MessageMaxLength, 3);
  // The token is cancelled before the call, so the task has to be cancelled already when it is
  // returned.
  core::CancelSource wait;
  wait.Cancel();
  EXPECT_TRUE(client.GetMetagameConfigsAsync(wait.Token()).IsCancelled());

  // The client rides out both timeouts within one download, and the caller sees no error.
  backEnd->timeouts = 2;
  EXPECT_EQ(download(client), "chat3 bots v2");
  backEnd->isDown = true;
  // Earlier downloads have succeeded, but the failure is still reported and not covered up with an
  // older configuration.
  EXPECT_EQ(download(client), "DOZ-500");
}

TEST_F(ServerMetagameConfigClientTest, ServersThatStartWaitForTheBackEnd) {
  logging::Capture log;
  const auto backEnd = std::make_shared<FakeCluster>();
  metagame::DownloadableConfigs documents;
  documents.ChatConfig = "chat";
  documents.BotsConfig = "bots";
  ServerMetagameConfigClient client(backEnd, documents);
  backEnd->isAway = true;
  const auto first = client.GetMetagameConfigsAsync();
  // This client has no configuration yet, so its task must neither fail nor succeed while the back
  // end is away.
  for (int i = 0; i < 10; ++i) core::Frame::Step(1);
  EXPECT_FALSE(first.IsEnded());
  backEnd->isAway = false;
  // Nobody calls the client again: the waiting download has to repeat its request by itself as the
  // frames go by.
  for (int i = 0; i < 10; ++i) core::Frame::Step(1);
  EXPECT_TRUE(first.HasSucceeded());

  backEnd->isAway = true;  // the client keeps its configuration, and tries again later
  // No frame is stepped before this check, so the failure has to be there at once, unlike in the
  // first download.
  EXPECT_TRUE(client.GetMetagameConfigsAsync().HasFailed());
}

TEST_F(ServerMetagameConfigClientTest, ServersThatWaitForTheBackEndCanEnd) {
  logging::Capture log;
  const auto backEnd = std::make_shared<FakeCluster>();
  ServerMetagameConfigClient client(backEnd, metagame::DownloadableConfigs());
  backEnd->isAway = true;
  const auto waiting = client.GetMetagameConfigsAsync();
  // Without further frames the wait cannot go on. It has to end as cancelled and without another
  // request, so the number of calls stays at 1.
  core::Frame::Reset();  // as at the program's end
  EXPECT_EQ(backEnd->calls, 1);
  EXPECT_TRUE(waiting.IsCancelled());
}

}  // namespace
}  // namespace server
