#include "foundation/tasks/event_queue.h"

#include <gtest/gtest.h>

#include "foundation/tasks/callback_sequence.h"
#include "foundation/tasks/request_canceler.h"

using namespace foundation;

TEST(EventQueue, DeliversWhatItsActionAddsInTheSameCall) {
  std::vector<int> seen;
  EventQueue<int>* self = nullptr;
  EventQueue<int> queue([&](int event) {
    seen.push_back(event);
    if (event == 1) self->AddEvent(3);
  });
  self = &queue;
  queue.AddEvent(1);
  queue.AddEvent(2);
  EXPECT_TRUE(seen.empty());
  queue.ExecuteQueue();
  EXPECT_EQ(seen, (std::vector{1, 2, 3}));
  EXPECT_THROW(EventQueue<int>(nullptr), core::Argument);
}

TEST(CallbackSequence, EachStepCallsTheNextOneWhenItIsDone) {
  std::string steps;
  CallbackSequence::Next later;
  const auto sequence = CallbackSequence::Begin()
                            ->Then([&](auto next) {
                              steps += "a";
                              later = next;
                            })
                            ->Then([&](auto next) {
                              steps += "b";
                              next();
                            })
                            ->Then([&](auto) { steps += "c"; });
  sequence->Start();
  EXPECT_EQ(steps, "a");
  later();
  EXPECT_EQ(steps, "abc");
  EXPECT_THROW(sequence->InvokeNext(), core::InvalidOperation);
}

TEST(RequestCanceler, CancelsAllEachTimeButNoClientThatIsGone) {
  struct Client : ICancelableClient {
    std::vector<int32_t> cancelled;
    void CancelRequest(int32_t index) override { cancelled.push_back(index); }
  };
  const auto client = std::make_shared<Client>();
  auto gone = std::make_shared<Client>();
  RequestCanceler requests;
  requests.Add(client, 4);
  requests.Add(gone, 5);
  requests.Add({}, 6);
  requests.Add(client, 7);
  gone = nullptr;
  requests.CancelRequests();
  requests.CancelRequests();
  EXPECT_EQ(client->cancelled, (std::vector{4, 7, 4, 7}));
}
