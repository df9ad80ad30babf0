#include <gtest/gtest.h>

#include "backend/backend.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "net/metagame/metagame_async_client.h"
#include "net/metagame/metagame_client.h"
#include "net/metagame/metagame_client_queue.h"

namespace backend {

using core::testing::Until;

// Reconnects after every loss and failure, and then resumes the queue's requests.
class PersistentHandler final : public net::IMetagameClientHandler {
 public:
  std::shared_ptr<net::MetagameClientQueue> queue;
  void OnConnected(net::IMetagameClient&) override { queue->ResumeRequests(); }
  void OnReconnected(net::IMetagameClient&) override { queue->ResumeRequests(); }
  void OnFailedToConnect(net::IMetagameClient& client, const net::NetworkError*) override {
    client.Reconnect();
  }
  void OnDisconnected(net::IMetagameClient& client, const net::NetworkError*) override {
    queue->PauseRequests();
    client.Reconnect();
  }
  void OnKicked(net::IMetagameClient&) override {}
  void OnApplicationPause(net::IMetagameClient&, bool) override {}
  void SetSkipPauseDisconnect(bool) override {}
};

class MetagameChannelTest : public core::EngineTest {
 protected:
  MetagameChannelTest() {
    std::filesystem::remove_all(_folder);
    std::filesystem::create_directories(_folder);
    Start();
    _client = core::Make<net::MetagameClient>("127.0.0.1", _port, std::make_shared<net::TarrowClient>(),
                                              std::make_shared<foundation::SimpleJsonProcessor>(), 0);
    const auto handler = std::make_shared<PersistentHandler>();
    handler->queue = _queue = core::Make<net::MetagameClientQueue>(_client);
    _client->SetHandler(handler);
    _client->Connect();
    EXPECT_TRUE(Until([&] { return _client->IsConnected(); }));
  }
  ~MetagameChannelTest() override { _client->Dispose(); }

  void Start() {
    Options options;
    options.data = _folder;
    options.content = core::Folders::Content() / "metagame";
    options.port = _port;
    options.print = [this](const std::string& line) { _served.push_back(json::Parse(line)["route"].Text()); };
    _backend = std::make_unique<Backend>(options);
    _port = _backend->Port();
  }

  const std::filesystem::path _folder = core::Folders::Data() / "metagame_channel_test";
  uint16_t _port = 0;
  std::vector<std::string> _served;
  std::unique_ptr<Backend> _backend;
  std::shared_ptr<net::MetagameClient> _client;
  std::shared_ptr<net::MetagameClientQueue> _queue;
};

TEST_F(MetagameChannelTest, ClientComesBackAfterTheBackEndDoes) {
  core::ReplaceFile(_folder / "controls.json", R"({"answers":{"slow":{"silent":true}}})");
  int lost = 0, answered = 0;
  const auto options = net::MetagameClientQueueRequestOptions{.ErrorHandlingStrategy =
                                                                  net::MetagameErrorHandlingStrategy::None};
  _queue->Request(
      "slow", options, json::Object(), [&](const json::Value&) { ADD_FAILURE(); },
      [&](const auto&) { ++lost; });
  EXPECT_TRUE(Until([&] { return _served.size() == 1; }));

  _backend.reset();
  EXPECT_TRUE(Until([&] { return !_client->IsConnected(); }));
  _queue->Request(
      "later", json::Object(), [&](const json::Value&) { ++answered; }, [](const auto&) { ADD_FAILURE(); });
  Start();
  EXPECT_TRUE(Until([&] { return answered > 0; }));
  EXPECT_EQ(lost, 1);
  EXPECT_EQ(answered, 1);
  EXPECT_EQ(_served, (std::vector<std::string>{"slow", "later"}));
}

TEST_F(MetagameChannelTest, QueuedAnswersComeInTurnAndOthersTogether) {
  core::ReplaceFile(_folder / "controls.json", R"({"answers":{"first":{"delay":0.15}}})");
  int answered = 0;
  const auto count = [&](const json::Value&) { ++answered; };
  for (const char* route : {"first", "second"}) _queue->Request(route, json::Object(), count, nullptr);
  for (int i = 0; i < 3; ++i) _queue->RequestOffQueue("beside", json::Object(), count, nullptr);
  ASSERT_TRUE(Until([&] { return answered == 5; }));
  EXPECT_EQ(_served.back(), "second") << "it waits for the first one's answer, the others for nobody's";
}

TEST_F(MetagameChannelTest, AwaitedRequestsEndWithThePayloadOrTheServersError) {
  core::ReplaceFile(_folder / "controls.json", R"({"answers":{"no":{"code":"DOZ-409","msg":"taken"}}})");
  EXPECT_TRUE(core::RunUntilEnded(_queue->RequestAsync("yes")).IsObject());
  logging::Capture log;
  try {
    core::RunUntilEnded(_queue->RequestAsync("no"));
    ADD_FAILURE();
  } catch (const net::MetagameClientResponseException& error) {
    EXPECT_STREQ(error.what(), "no failed: DOZ-409 taken");
  }
  EXPECT_TRUE(log.Contains("taken"));
}

}  // namespace backend
