/*
 * Runs the two request queues on a real client whose transport is a fake. A request passes from a
 * queue through the client into the fake's list of sent entries, and the test answers an entry by
 * hand with raw JSON. The reply then travels back through the client's parsing to the callback or
 * task of the caller. An index passed to Answer is the order of sending, so tests check what was
 * sent before they answer.
 */
#include "net/metagame/metagame_client_queue.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "net/metagame/fake_tarrow_client.h"
#include "net/metagame/metagame_client.h"

namespace net {

class MetagameClientQueueTest : public ::testing::Test {
 protected:
  MetagameClientQueueTest() { _tarrow->state = TarrowClientState::Connected; }
  void Answer(size_t index, const char* reply) {
    // The entry is copied before it is called, because a callback may send another request and so
    // move the elements of the vector.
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
  // The answers come in reverse: c fails and adds "!", the cancelled b stays silent, and a adds
  // its letter.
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
  // The entries are taken out first, so the empty list afterwards shows that the failure itself
  // sent nothing.
  EXPECT_THROW(std::exchange(_tarrow->sent, {}).at(0).answer("<html>"), FailedClientRequestException);
  EXPECT_TRUE(_tarrow->sent.empty());
  queue->ResumeRequests();
  EXPECT_EQ(_tarrow->sent.size(), 1u);
}

TEST_F(MetagameClientQueueTest, AnswersThatNobodyCanReadFailLikeTheServersErrors) {
  const auto queue = core::Make<MetagameClientQueue>(_client);
  const auto number =
      ReadAnswer(queue->RequestAsync("a"), [](const JsonObject& payload) { return payload.At("n").Int(); });
  const auto unreadable = ReadAnswer(queue->RequestOffQueueAsync("b"),
                                     [](const JsonObject& payload) { return payload.At("n").Int(); });
  Answer(0, R"({"code":"DOZ-200","payload":{"n":7}})");
  // The code reports success, but the payload is a list without "n", so reading it must fail the
  // task.
  Answer(1, R"({"code":"DOZ-200","payload":[1]})");
  EXPECT_EQ(number.Get(), 7);
  EXPECT_THROW(unreadable.Get(), MetagameClientResponseException);

  // Requests that still wait end when the queue is disposed of.
  const auto waiting = queue->RequestAsync("c");
  queue->Dispose();
  _tarrow->sent.clear();
  EXPECT_TRUE(waiting.IsCancelled());
}

}  // namespace net
