#include "net/metagame/metagame_client_queue.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "net/metagame/base_metagame_client.h"
#include "net/metagame/fake_tarrow_client.h"
#include "net/metagame/metagame_client.h"

namespace net {

class MetagameClientQueueTest : public testing::Test {
 protected:
  MetagameClientQueueTest() { _tarrow->state = TarrowClientState::Connected; }
  void Answer(size_t index, const char* reply) {
    FakeTarrowClient::Sent(_tarrow->sent.at(index)).answer(reply);
  }

  std::shared_ptr<FakeTarrowClient> _tarrow = std::make_shared<FakeTarrowClient>();
  std::shared_ptr<MetagameClient> _client =
      core::Make<MetagameClient>("host", 1, _tarrow, std::make_shared<foundation::SimpleJsonProcessor>(), 0);
};

TEST_F(MetagameClientQueueTest, TheFirstLoadAsksForEverythingAtOnce) {
  InitilizationMetagameClient queue(_client);
  std::string heard;
  const auto note = [&](const char* text) { return [&heard, text](const auto&) { heard += text; }; };
  queue.Request("a", json::Object(), note("a"), note("!"));
  const int32_t second = queue.RequestOffQueue("b", {.Timeout = 7}, json::Object(), note("b"), note("!"));
  queue.Request("c", json::Object(), note("c"), note("!"));
  ASSERT_EQ(_tarrow->sent.size(), 3u);
  EXPECT_EQ(_tarrow->sent[1].timeout, 7);
  queue.CancelRequest(second);
  Answer(2, R"({"code":"DOZ-409"})");
  Answer(1, R"({"code":"DOZ-200"})");
  Answer(0, R"({"code":"DOZ-200"})");
  EXPECT_EQ(heard, "!a");
}

TEST_F(MetagameClientQueueTest, UnreadableAnswersBlockTheQueueOnlyUntilItResumes) {
  const auto queue = core::Make<MetagameClientQueue>(_client);
  queue->Request("a", json::Object(), nullptr, nullptr);
  queue->ResumeRequests();
  ASSERT_EQ(_tarrow->sent.size(), 1u);
  EXPECT_THROW(std::exchange(_tarrow->sent, {}).at(0).answer("<html>"), FailedClientRequestException);
  EXPECT_TRUE(_tarrow->sent.empty());
  queue->ResumeRequests();
  EXPECT_EQ(_tarrow->sent.size(), 1u);
}

TEST_F(MetagameClientQueueTest, FeatureClientsHandOnHowTheirRequestsEnd) {
  BaseMetagameClient feature(core::Make<MetagameClientQueue>(_client));
  const BaseMetagameClient::Options goesOn{.ErrorHandlingStrategy = MetagameErrorHandlingStrategy::None};
  logging::Capture log;
  std::string code;
  feature.RequestRoute(
      nullptr, [&](const auto& error) { code = error.Code; }, "a", goesOn, json::Object());
  Answer(0, R"({"code":"DOZ-409","msg":"taken"})");
  EXPECT_EQ(code, "DOZ-409");
  EXPECT_TRUE(log.Contains("taken"));

  const auto refused = feature.RequestRouteAsync("b", goesOn, json::Object(), {});
  const auto given = feature.RequestRouteAsync("c", json::Object(), {});
  core::CancelSource leaving;
  const auto dropped = feature.RequestRouteAsync("d", json::Object(), leaving.Token());
  Answer(1, R"({"code":"DOZ-404"})");
  Answer(2, R"({"code":"DOZ-200","payload":{"id":1}})");
  leaving.Cancel();
  Answer(3, R"({"code":"DOZ-200"})");
  EXPECT_THROW(refused.Get(), MetagameClientResponseException);
  EXPECT_EQ(json::Write(given.Get()), R"({"id":1})");
  EXPECT_TRUE(dropped.IsCancelled());
}

}  // namespace net
