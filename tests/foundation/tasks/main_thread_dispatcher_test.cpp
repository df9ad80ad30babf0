#include "foundation/tasks/main_thread_dispatcher.h"

#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "foundation/tasks/lazy_dispatcher.h"
#include "foundation/time/update_rate_limiter.h"

using namespace foundation;
using core::Frame;

namespace {

struct MainThreadDispatcherTest : core::EngineTest {
  std::shared_ptr<IThreadDispatcher> before =
      std::exchange(ThreadDispatcher::defaultDispatcher, std::make_shared<LazyDispatcher>());
  std::string calls;
  ~MainThreadDispatcherTest() override {
    EngineMainThreadDispatcher::Instance()->SetShouldThrow(false);
    ThreadDispatcher::defaultDispatcher = before;
  }
  auto Call(char name) {
    return [this, name] { calls += name; };
  }
};

}  // namespace

TEST_F(MainThreadDispatcherTest, KeepsWhatComesBeforeTheEngineAndRunsItInOrder) {
  std::thread([this] { MainThreadDispatcher::Dispatch(Call('a')); }).join();
  MainThreadDispatcher::Dispatch(nullptr);
  MainThreadDispatcher::DispatchAfter(2, Call('z'));
  MainThreadDispatcher::DispatchAfter(1, nullptr);
  MainThreadDispatcher::Dispatch(Call('b'));
  Frame::Step(0.25, 12);
  EXPECT_EQ(calls, "");
  EngineMainThreadDispatcher::Initialize();
  MainThreadDispatcher::Dispatch([this] {
    calls += 'c';
    MainThreadDispatcher::Dispatch(Call('d'));
  });
  Frame::Step(0.25);
  EXPECT_EQ(calls, "abc");
  Frame::Step(0.25);
  EXPECT_EQ(calls, "abcd");
  Frame::Step(0.25, 6);
  EXPECT_EQ(calls, "abcd");
  Frame::Step(0.25);
  EXPECT_EQ(calls, "abcdz");

  // A dispatcher that was set elsewhere stays.
  const auto other = std::make_shared<LazyDispatcher>();
  ThreadDispatcher::defaultDispatcher = other;
  EngineMainThreadDispatcher::Initialize();
  EXPECT_EQ(ThreadDispatcher::defaultDispatcher, other);
}

TEST_F(MainThreadDispatcherTest, AThrowingCallbackStopsTheOthersOnlyWhenAskedTo) {
  EngineMainThreadDispatcher::Initialize();
  logging::Capture log;
  const auto dispatch = [this] {
    MainThreadDispatcher::Dispatch(Call('a'));
    MainThreadDispatcher::Dispatch([] { throw core::Argument("broken"); });
    MainThreadDispatcher::Dispatch(Call('b'));
  };
  dispatch();
  core::DispatchQueue::Run();
  EXPECT_EQ(calls, "ab");
  EXPECT_TRUE(log.Contains("Exception occurred on dispatcher list: "));
  EXPECT_TRUE(log.Contains("broken"));

  EngineMainThreadDispatcher::Instance()->SetShouldThrow(true);
  dispatch();
  EXPECT_THROW(core::DispatchQueue::Run(), core::Argument);
  EXPECT_EQ(calls, "aba");
  core::DispatchQueue::Run();
  EXPECT_EQ(calls, "abab");
}

TEST_F(MainThreadDispatcherTest, FunctionsAnswerWithTheirResultOrTheirError) {
  EngineMainThreadDispatcher::Initialize();
  logging::Capture log;
  const auto& dispatcher = EngineMainThreadDispatcher::Instance();
  core::Task<int> number, failure;
  std::thread([&] {
    number = dispatcher->Dispatch([] { return 7; });
    failure = dispatcher->Dispatch([]() -> int { throw core::Argument("broken"); });
  }).join();
  EXPECT_FALSE(number.IsEnded());
  Frame::Step();
  EXPECT_EQ(number.Get(), 7);
  EXPECT_THROW(failure.Get(), core::Argument);
  EXPECT_TRUE(log.Contains("broken"));
  EXPECT_FALSE(dispatcher->Dispatch(std::function<int()>()));
}

struct UpdateRateLimiterTest : core::EngineTest {};

TEST_F(UpdateRateLimiterTest, LetsThroughTheFirstFrameThenOneInEachInterval) {
  core::Time::SetScale(0);  // real time counts
  const auto frames = [](UpdateRateLimiter& limiter, double seconds, int count) {
    std::string passed;
    for (int i = 0; i < count; ++i) {
      passed += limiter.ShouldUpdate() ? '1' : '0';
      Frame::Step(seconds);
    }
    return passed;
  };
  UpdateRateLimiter once(1);
  EXPECT_EQ(frames(once, 0.25, 9), "100010001");
  EXPECT_EQ(frames(once, 0.4, 10), "0010010100") << "late updates don't delay the next ones";
  once.UpdateFrequency(4);
  EXPECT_EQ(frames(once, 0.25, 3), "111");
  UpdateRateLimiter seldom(0);
  EXPECT_EQ(frames(seldom, 2.5, 9), "100010001");
}
