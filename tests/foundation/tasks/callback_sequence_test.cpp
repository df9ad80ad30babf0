#include "foundation/tasks/callback_sequence.h"

#include <gtest/gtest.h>

#include "engine/core/object.h"
#include "foundation/tasks/event_queue.h"
#include "foundation/tasks/request_canceler.h"
#include "foundation/values/range.h"

using namespace foundation;

TEST(CallbackSequence, EachStepStartsTheNext) {
  std::string steps;
  CallbackSequence::Callback later;
  CallbackSequence sequence;
  sequence
      .Then([&](auto next) {
        steps += 'a';
        later = next;
      })
      .Then([&, sequence] {
        steps += 'b';
        sequence.InvokeNext();
      })
      .Then([&] { steps += 'c'; })
      .Start();
  EXPECT_EQ(steps, "a");
  later();
  EXPECT_EQ(steps, "abc");
  EXPECT_THROW(sequence.InvokeNext(), core::InvalidOperation);
}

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

TEST(Range, TheWrongWayRoundContainsNothing) {
  const Range<double> range{1, 2}, inner{1.5, 2}, inverted{2, 1};
  EXPECT_TRUE(range.ContainsValue(2) && range.ContainsValue(1) && !range.ContainsValue(2.1));
  EXPECT_TRUE(range.ContainsRange(inner) && inner.IsInsideRange(range) && !range.IsInsideRange(inner));
  EXPECT_FALSE(inverted.IsValid() || inverted.ContainsValue(1.5) || inverted.ContainsRange(inner) ||
               range.ContainsRange(inverted) || inverted.IsInsideRange(range));
  EXPECT_EQ((Range<double>{0, 5}).ToString(), "[0, 5]");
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
