/*
 * Checks how requests are ordered, repeated, cancelled and given up in two lanes: a queue that has
 * one request on its way at a time, and a lane beside it that sends at once. A fake channel
 * records what the lanes send and keeps the callbacks, so a test decides when and how each request
 * ends. Pauses before a repetition pass only when the test steps the frames. Most checks compare
 * two strings: the routes in the order of sending, and the notes that the callbacks left.
 */
#include "net/metagame/request_lanes.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/core/log.h"

namespace net {

// Stands in for the connection below the lanes. It answers nothing by itself: each request stays
// in the list with its callbacks until the test calls Succeed or Fail with its index, which counts
// repetitions as entries of their own.
class FakeChannel final : public IRequestChannel {
 public:
  struct Sent {
    std::string route;
    JsonObject parameters;
    SuccessCallback success;
    FailureCallback failure;
  };
  std::vector<Sent> sent;
  bool isConnected = true;
  int forced = 0;

  std::string Routes() const {
    std::string routes;
    for (const Sent& request : sent) routes += request.route;
    return routes;
  }
  // The callback runs on a copy of the entry, since it may make the lanes send the next request
  // and so reallocate the vector. Fail does the same.
  void Succeed(size_t index) { Sent(sent.at(index)).success(json::Object()); }
  void Fail(size_t index, const char* code = "DOZ-500", const char* msg = "") {
    Sent(sent.at(index)).failure({code, msg, json::Object()});
  }

  bool IsConnected() const override { return isConnected; }
  void Request(const std::string& route, const JsonObject& parameters, int32_t, SuccessCallback success,
               FailureCallback failure) override {
    sent.push_back({route, parameters, std::move(success), std::move(failure)});
  }
  void ForceDisconnect() override { ++forced; }
};

class RequestLanesTest : public core::EngineTest {
 protected:
  using Strategy = MetagameErrorHandlingStrategy;

  int32_t Queue(const char* route, MetagameClientQueueRequestOptions options = {}) {
    return _lanes.Request(route, options, json::Object(), Note(route), Note("!"));
  }
  int32_t OffQueue(const char* route, MetagameClientQueueRequestOptions options = {}) {
    return _lanes.RequestOffQueue(route, options, json::Object(), Note(route), Note("!"));
  }
  // One callable serves for both outcomes, because its template accepts a payload as well as an
  // error. Successes leave the route and failures leave "!".
  struct Noting {
    std::string* out;
    std::string text;
    template <class T>
    void operator()(const T&) const {
      *out += text;
    }
  };
  Noting Note(const char* text) { return {&_heard, text}; }

  std::shared_ptr<FakeChannel> _channel = std::make_shared<FakeChannel>();
  RequestLanes _lanes{_channel};
  std::string _heard;
};

TEST_F(RequestLanesTest, QueuedRequestsGoOneByOneAndOthersAtOnce) {
  EXPECT_EQ(Queue("a"), 1);
  EXPECT_EQ(OffQueue("x"), 2);
  Queue("b");
  OffQueue("y");
  EXPECT_EQ(_channel->Routes(), "axy");
  _channel->Succeed(0);
  EXPECT_EQ(_channel->Routes(), "axyb");
  // The entries are a, x, y, b, so y is answered before b, and x stays open without holding up the
  // queue.
  _channel->Succeed(2);
  _channel->Succeed(3);
  EXPECT_EQ(_heard, "ayb");
}

TEST_F(RequestLanesTest, NothingIsRepeatedWhenTheProgramEnds) {
  Queue("a", {.MaxRetries = 3});
  _channel->Fail(0);
  core::Frame::Reset();  // ends the pause before the next attempt
  EXPECT_EQ(_channel->Routes(), "a");
}

TEST_F(RequestLanesTest, ResumingSendsOnlyWhatIsNotOnItsWay) {
  Queue("a");
  OffQueue("x");
  _lanes.PauseRequests();
  Queue("b");
  OffQueue("y");
  // Only y goes out now: a and x are already on their way, and b still has to wait for the answer
  // to a.
  _lanes.ResumeRequests();
  EXPECT_EQ(_channel->Routes(), "axy");
  _channel->Succeed(0);
  EXPECT_EQ(_channel->Routes(), "axyb");

  // Without a connection even the lane that sends at once keeps its requests back.
  _channel->isConnected = false;
  OffQueue("z");
  EXPECT_EQ(_channel->Routes(), "axyb");
}

// The lanes are resumed after loading, perhaps in the callback of a request.
TEST_F(RequestLanesTest, AnsweredRequestsAreNeverSentAgain) {
  // While these callbacks run, their request must no longer count as waiting, or resuming would
  // send it a second time.
  const auto resume = [this](const auto&) { _lanes.ResumeRequests(); };
  _lanes.RequestOffQueue("x", json::Object(), resume, nullptr);
  _lanes.Request("a", json::Object(), resume, nullptr);
  _channel->Succeed(0);
  _channel->Succeed(1);
  EXPECT_EQ(_channel->Routes(), "xa");
}

TEST_F(RequestLanesTest, RetriesBackOffAndThenTheStrategyActsOnce) {
  logging::Capture log;
  int errors = 0, aborts = 0;
  const auto count = _lanes.OnRequestError.Add([&](const auto&, const auto&, const auto&) { ++errors; });
  _lanes.SetAbortCallback([&](const auto&, const auto&) { ++aborts; });
  // Two retries lead to four sends here: the first one, two after a pause, and the one caused by
  // resuming, which doesn't use up a retry.
  Queue("a", {.MaxRetries = 2});
  _channel->Fail(0);
  // The pause isn't over after 0.45 seconds but is after 0.6 more, so the first retry comes
  // somewhere between 0.45 and 1.05 seconds.
  core::Frame::Step(0.45);
  EXPECT_EQ(_channel->sent.size(), 1u);
  core::Frame::Step(0.6);
  ASSERT_EQ(_channel->sent.size(), 2u);
  _channel->Fail(1);
  // Resuming during the wait sends the request at once, and not again when the wait is over.
  _lanes.ResumeRequests();
  core::Frame::Step(0.1, 25);
  ASSERT_EQ(_channel->sent.size(), 3u);
  _channel->Fail(2);
  core::Frame::Step(0.1, 45);
  ASSERT_EQ(_channel->sent.size(), 4u);
  EXPECT_EQ(_heard, "");
  _channel->Fail(3);
  EXPECT_EQ(_heard, "!");
  // Listeners hear of each failed attempt, while the failure callback and the abort callback run
  // only for the last.
  EXPECT_EQ(errors, 4);
  EXPECT_EQ(aborts, 1);

  Queue("b");  // waits behind the request that failed
  EXPECT_EQ(_channel->sent.size(), 4u);
}

TEST_F(RequestLanesTest, StrategiesDependOnTheError) {
  // Describes one failure of the first of three queued requests: whether the abort callback runs,
  // how often the channel is told to disconnect, and which route follows at once. An empty next
  // means that the queue stands still.
  struct Case {
    Strategy strategy;
    const char *code, *msg;
    bool aborts;
    int forced;
    const char* next;
  };
  // Recover aborts for an error without a code and for DOZ-400, but forces a new connection for
  // DOZ-409. StrictAbortOrNone aborts for DOZ-500 and simply moves on for DOZ-409.
  const Case cases[] = {
      {Strategy::None, "DOZ-500", "", false, 0, "b"},
      {Strategy::Retry, "DOZ-500", "", false, 1, ""},
      {Strategy::Recover, "", "broken", true, 0, ""},
      {Strategy::Recover, "DOZ-400", "", true, 0, ""},
      {Strategy::Recover, "DOZ-409", "", false, 1, ""},
      {Strategy::StrictAbortOrNone, "DOZ-500", "", true, 0, ""},
      {Strategy::StrictAbortOrNone, "DOZ-409", "x", false, 0, "b"},
  };
  logging::Capture log;
  for (const Case& c : cases) {
    const auto channel = std::make_shared<FakeChannel>();
    RequestLanes lanes(channel);
    bool aborted = false;
    lanes.SetAbortCallback([&](const auto&, const auto&) { aborted = true; });
    lanes.Request("a", {.ErrorHandlingStrategy = c.strategy}, {}, nullptr, nullptr);
    lanes.Request("b", {}, nullptr, nullptr);
    lanes.Request("c", {}, nullptr, nullptr);
    channel->Fail(0, c.code, c.msg);
    EXPECT_EQ(aborted, c.aborts) << c.code;
    EXPECT_EQ(channel->forced, c.forced) << c.code;
    EXPECT_EQ(channel->Routes(), std::string("a") + c.next) << c.code;
    // Of the three requests, an abort keeps all of them, since the failed one still blocks the
    // queue. Moving on leaves two, b on its way and c behind it. A forced disconnection leaves a
    // count of 1.
    EXPECT_EQ(lanes.GetQueueSize(), c.forced ? 1u : c.aborts ? 3u : 2u) << c.code;
  }
}

// Nobody knows whether the lost request had reached the server.
TEST_F(RequestLanesTest, RecoverableRequestsAreRepeatedOverTheNextConnection) {
  Queue("a", {.ErrorHandlingStrategy = MetagameErrorHandlingStrategy::Recover});
  Queue("b");
  // The identifier is part of the parameters that were sent. It has to stay the same in each
  // repetition, so that a repeated request can be told from a new one.
  const auto idOf = [&](size_t request) {
    return json::Write(_channel->sent.at(request).parameters["requestId"]);
  };
  for (size_t lost = 0; lost < 2; ++lost) {
    // Neither loss reaches the callbacks. The request keeps its place at the head of the queue and
    // goes out again on resuming, before b.
    _channel->Fail(lost, lost ? "TRW-LIB-DISCONNECTED" : "TRW-LIB-TIMEOUT", "Internal Tarrow error");
    EXPECT_EQ(_channel->forced, int(lost + 1));
    EXPECT_EQ(_heard, "");
    _lanes.ResumeRequests();
    EXPECT_EQ(idOf(lost + 1), idOf(0));
  }
  _channel->Succeed(2);
  EXPECT_EQ(_channel->Routes(), "aaab");
  EXPECT_EQ(_heard, "a");
}

// Players lose the connection whenever they hide the game.
TEST_F(RequestLanesTest, ALostConnectionFailsOnlyWhatWasOnItsWay) {
  Queue("a", {.ErrorHandlingStrategy = MetagameErrorHandlingStrategy::None});
  Queue("b");
  OffQueue("x", {.MaxRetries = 1});
  _channel->isConnected = false;
  // The strategy of a gives it up, so it fails and b becomes the next in line, but b has to wait
  // for a connection instead of failing too. The retry of x waits as well, even after its pause
  // has ended.
  _channel->Fail(0, "TRW-LIB-DISCONNECTED");
  _channel->Fail(1, "TRW-LIB-DISCONNECTED");
  core::Frame::Step(0.1, 15);  // longer than the pause before a retry
  EXPECT_EQ(_channel->Routes(), "ax");
  _channel->isConnected = true;
  _lanes.ResumeRequests();
  EXPECT_EQ(_channel->Routes(), "axbx");
  EXPECT_EQ(_heard, "!");
}

// A running match isn't given up because of a failed request, and still needs the other requests.
TEST_F(RequestLanesTest, AGameThatGoesOnCancelsWhatHasFailed) {
  // The callback cancels the very request whose failure is being handled, so the lanes must cope
  // with a change of the queue at this point. Cancelling takes away the block, and b is sent. The
  // failure is still heard exactly once.
  _lanes.SetAbortCallback(
      [&](const auto& request, const auto&) { _lanes.CancelRequest(request.Identifier); });
  Queue("a");
  Queue("b");
  _channel->Fail(0);
  EXPECT_EQ(_channel->Routes(), "ab");
  EXPECT_EQ(_heard, "!");
}

TEST_F(RequestLanesTest, CancelledRequestsLetTheQueueGoOnSilently) {
  const int32_t first = Queue("a");
  Queue("b");
  const int32_t beside = OffQueue("x");
  // The cancelled request is already on its way, so it keeps its place until the channel answers.
  // Only then does b go out, and the answer itself is dropped.
  _lanes.CancelRequest(first);
  _lanes.CancelRequest(beside);
  // An identifier that belongs to no request is ignored.
  _lanes.CancelRequest(99);
  _channel->Fail(0);
  _channel->Succeed(1);
  EXPECT_EQ(_channel->Routes(), "axb");
  EXPECT_EQ(_heard, "");
}

TEST_F(RequestLanesTest, AwaitedRequestsAreCancelledByTheirToken) {
  core::CancelSource closed;
  const core::Task<JsonObject> first =
      _lanes.RequestAsync("a", json::Object(), {.MaxRetries = 3, .Cancel = closed.Token()});
  Queue("b");
  _channel->Fail(0);  // would be repeated after a pause
  // Cancelling ends the pause before the retry as well, so b follows without waiting for it.
  closed.Cancel();
  EXPECT_TRUE(first.IsCancelled());
  // The token was cancelled beforehand: the task ends at once and x never reaches the channel.
  EXPECT_TRUE(_lanes.RequestOffQueueAsync("x", json::Object(), {.Cancel = closed.Token()}).IsCancelled());
  core::Frame::Step(1, 10);
  EXPECT_EQ(_channel->Routes(), "ab");
}

TEST_F(RequestLanesTest, SomeQueuesDontWaitForWhatIsCancelled) {
  _lanes.SkipCancelledRequests();
  const int32_t first = Queue("a"), second = Queue("b");
  Queue("c");
  // Cancelling b sends nothing, because a is still on its way. Once a is cancelled too, b is
  // passed over and c goes out.
  _lanes.CancelRequest(second);
  EXPECT_EQ(_channel->Routes(), "a");
  _lanes.CancelRequest(first);
  EXPECT_EQ(_channel->Routes(), "ac");
  // By now c is at the head of the queue, and the late answer to a must not remove it.
  _channel->Succeed(0);  // too late: the request was cancelled
  EXPECT_EQ(_lanes.GetQueueSize(), 1u);
  _channel->Succeed(1);
  EXPECT_EQ(_heard, "c");
}

TEST_F(RequestLanesTest, ParametersAreMadeWhenTheyAreSent) {
  int made = 0;
  Queue("a");
  // The parameters are asked for when the turn of b comes, not when it is queued. If making them
  // throws, b fails without being sent and the queue goes on to c.
  Queue("b", {.MakeParameters = [&]() -> JsonObject {
          ++made;
          throw core::Error("nothing to send");
        }});
  const core::Task<JsonObject> waiting = _lanes.RequestAsync("c");
  EXPECT_EQ(made, 0);
  _channel->Succeed(0);
  EXPECT_EQ(made, 1);
  EXPECT_EQ(_channel->Routes(), "ac");
  // The failure of b is heard before the success of a, because the queue moves on before it calls
  // back for the answered request.
  EXPECT_EQ(_heard, "!a");
  _lanes.ClearQueue();
  _channel->sent.clear();
  EXPECT_TRUE(waiting.IsCancelled());
}

TEST_F(RequestLanesTest, BothLanesCanBeClearedAndGoOn) {
  logging::Capture log;
  // Three situations are covered: a fails and waits for its retry, b waits behind it, and x waits
  // for a retry beside the queue. Since b hasn't been sent, x has index 1.
  const core::Task<JsonObject> tasks[] = {_lanes.RequestAsync("a", {}, {.MaxRetries = 1}),
                                          _lanes.RequestAsync("b"),
                                          _lanes.RequestOffQueueAsync("x", {}, {.MaxRetries = 1})};
  _channel->Fail(0);  // these two would be repeated
  _channel->Fail(1);
  _channel->sent.clear();
  _lanes.ClearAllRequests();
  for (const auto& task : tasks) EXPECT_TRUE(task.IsCancelled());
  // Six seconds pass without a repetition, which shows that clearing also ended the pauses.
  core::Frame::Step(0.1, 60);
  Queue("c");
  OffQueue("y");
  EXPECT_EQ(_channel->Routes(), "cy");
}

// The coroutine holds the lanes through its parameter for as long as it runs, and it waits for the
// end of each request, whatever the outcome. Lanes that kept a request waiting after their
// disposal would therefore never be released.
static core::Task<> AskAgainAndAgain(std::shared_ptr<RequestLanes> lanes) {
  for (int i = 0; i < 3; ++i) {
    const core::Task<> request = lanes->RequestAsync("a").WithoutValue();
    co_await request.Ended();
    const core::Task<> beside = lanes->RequestOffQueueAsync("x").WithoutValue();
    co_await beside.Ended();
  }
}

TEST_F(RequestLanesTest, CallersThatKeepAskingDontKeepDisposedLanesAlive) {
  auto lanes = core::Make<RequestLanes>(_channel);
  const std::weak_ptr<RequestLanes> left = lanes;
  // Two callers are needed to cover both places: the request of the first is on its way, and that
  // of the second waits behind it.
  const core::Task<> asking = AskAgainAndAgain(lanes), another = AskAgainAndAgain(lanes);
  lanes->Dispose();
  // The fake still holds callbacks of the request that was sent, and these must not keep anything
  // alive either.
  _channel->sent.clear();
  lanes.reset();
  EXPECT_TRUE(asking.IsEnded() && another.IsEnded());
  EXPECT_TRUE(left.expired());
}

}  // namespace net
