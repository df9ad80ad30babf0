#include "engine/core/task.h"

#include <gtest/gtest.h>

#include "engine/core/dispatch_queue.h"
#include "engine/core/log.h"
#include "engine/core/ref.h"

using namespace core;

namespace {

// Counts its living copies, because g++ has destroyed coroutine temporaries twice before.
struct Counted {
  static inline int alive = 0;
  Counted() { ++alive; }
  Counted(const Counted&) { ++alive; }
  ~Counted() { --alive; }
};

Task<int> Twice(Task<int> number) {
  Counted counted;
  co_return 2 * co_await number;
}

struct Screen : Object {
  std::string steps;
  Task<int> Load(Task<int> first, Task<int> second, Counted = {}) {
    Counted local;
    steps += 'a';
    const int a = co_await first;
    steps += 'b';
    const int b = co_await second;
    steps += 'c';
    co_return a + b;
  }
};

std::string Outcome(const Task<int>& task) {
  if (task.HasSucceeded()) return std::to_string(task.Get());
  if (!task.IsEnded()) return "open";
  try {
    task.Get();
    return "nothing";
  } catch (const Cancelled&) {
    return "cancelled";
  } catch (const std::exception& error) {
    return error.what();
  }
}

}  // namespace

TEST(Task, ResumesItsWaitersInsideTheCompletingCallInOrder) {
  CompletionSource<int> source;
  std::string order;
  auto wait = [&order](Task<int> task, char name) -> Task<> {
    co_await task;
    order += name;
  };
  auto outer = [&order](Task<> inner) -> Task<> {
    co_await inner;
    order += 'B';
  };
  Task<> a = wait(source.GetTask(), 'a');
  Task<> b = outer(wait(source.GetTask(), 'b'));
  source.GetTask().Then([&](const Task<int>& task) { order += std::to_string(task.Get()); });
  Task<> c = wait(source.GetTask(), 'c');
  EXPECT_EQ(order, "");
  EXPECT_TRUE(source.Complete(7));
  EXPECT_EQ(order, "abB7c");
  EXPECT_TRUE(a.IsEnded() && b.IsEnded() && c.IsEnded());
  source.GetTask().Then([&] { order += '!'; });
  EXPECT_EQ(order, "abB7c!");
}

TEST(Task, TheFirstCompletionWinsAndDroppingTheLastSourceCancels) {
  CompletionSource<int> source;
  const Task<int> task = source.GetTask();
  EXPECT_TRUE(source.Fail(Argument("no shop")));
  EXPECT_FALSE(source.Complete(1));
  EXPECT_FALSE(source.Cancel());
  EXPECT_EQ(Outcome(task), "no shop");
  EXPECT_EQ(Outcome(Twice(task)), "no shop");

  std::optional<CompletionSource<int>> first(std::in_place), second = *first;
  const Task<int> dropped = first->GetTask(), waiting = Twice(dropped);
  first.reset();
  EXPECT_EQ(Outcome(waiting), "open");
  second.reset();
  EXPECT_EQ(Outcome(dropped), "cancelled");
  EXPECT_EQ(Outcome(waiting), "cancelled");
}

TEST(Task, AMethodOfAnObjectThatIsGoneEndsAsCancelled) {
  Counted::alive = 0;
  CompletionSource<int> first, second;
  auto screen = Make<Screen>();
  Screen* const raw = screen.get();  // its memory stays until the graveyard is emptied
  const Task<int> task = screen->Load(first.GetTask(), second.GetTask());
  EXPECT_EQ(Outcome(screen->Load(Task<int>::Completed(1), Task<int>::Completed(2))), "3");
  raw->steps.clear();
  first.Complete(1);
  EXPECT_EQ(raw->steps, "b");
  screen = nullptr;
  EXPECT_EQ(Outcome(task), "open");
  second.Complete(2);
  EXPECT_EQ(raw->steps, "b");
  EXPECT_EQ(Outcome(task), "cancelled");
  EXPECT_EQ(Counted::alive, 0);

  // Also cancelled if the task that the method awaits next has already ended when the object dies.
  raw->steps.clear();
  EXPECT_EQ(Outcome(raw->Load(Task<int>::Completed(1), Task<int>::Completed(2))), "cancelled");
  EXPECT_EQ(raw->steps, "a");
  EXPECT_EQ(Counted::alive, 0);
  Graveyard::Empty();
}

TEST(Task, LongChainsNeedNoStack) {
  constexpr int Length = 200'000;
  auto next = [](Task<int> before) -> Task<int> { co_return 1 + co_await before; };
  CompletionSource<int> source;
  Task<int> last = source.GetTask();
  for (int i = 0; i < Length; ++i) last = next(last);
  source.Complete(0);
  EXPECT_EQ(last.Get(), Length);

  auto loop = [](Task<int> one) -> Task<int> {
    int sum = 0;
    for (int i = 0; i < Length; ++i) sum += co_await one;
    co_return sum;
  };
  EXPECT_EQ(loop(Task<int>::Completed(1)).Get(), Length);
}

TEST(Task, ACompletionOnAnotherThreadResumesInTheNextRun) {
  CompletionSource<int> source;
  const Task<int> task = source.GetTask();
  std::vector<std::thread::id> resumed;
  auto wait = [&]() -> Task<int> {
    const int value = co_await task;
    resumed.push_back(std::this_thread::get_id());
    co_return value;
  };
  const Task<int> early = wait();
  std::thread([source = std::move(source)] { source.Complete(5); }).join();
  const Task<int> late = wait();  // the other thread was faster than this one
  EXPECT_EQ(Outcome(early) + " " + Outcome(late), "open open");
  DispatchQueue::Run();
  EXPECT_EQ(Outcome(early) + " " + Outcome(late), "5 5");
  EXPECT_EQ(resumed, std::vector(2, std::this_thread::get_id()));
}

TEST(Task, ACoroutineBegunOnAnotherThreadGoesOnHereAlsoWhenWhatItAwaitsHasEnded) {
  std::vector<std::thread::id> resumed;
  auto screen = Make<Screen>();
  auto wait = [&](Task<int> task) -> Task<int> {
    for (int i = 0; i < 2; ++i) {
      co_await task;
      resumed.push_back(std::this_thread::get_id());
    }
    co_return 1;
  };
  Task<int> waiting, gone;
  std::thread([&] {
    waiting = wait(Task<int>::Completed(1));
    gone = screen->Load(Task<int>::Completed(1), Task<int>::Completed(2));
  }).join();
  EXPECT_EQ(Outcome(waiting), "open");
  screen = nullptr;
  DispatchQueue::Run();
  EXPECT_EQ(Outcome(waiting), "1");
  EXPECT_EQ(Outcome(gone), "cancelled");
  EXPECT_EQ(resumed, std::vector(2, std::this_thread::get_id()));
  Graveyard::Empty();
}

TEST(Task, AStepOfTheQueueMayWaitForWhatALaterStepCompletes) {
  CompletionSource<int> source;
  int value = 0;
  DispatchQueue::Post([&] { value = RunUntilEnded(source.GetTask()); });
  std::thread([&] { source.Complete(5); }).join();
  DispatchQueue::Run();
  EXPECT_EQ(value, 5);
}

TEST(Task, ManyThreadsRaceToCompleteAndExactlyOneWins) {
  for (int round = 0; round < 200; ++round) {
    CompletionSource<int> source;
    std::atomic<int> winner = -1;
    std::vector<std::thread> threads;
    for (int i = 0; i < 3; ++i)
      threads.emplace_back([&, i] {
        if (source.Complete(i)) winner = i;
      });
    const int value = RunUntilEnded(Twice(source.GetTask()));
    for (auto& thread : threads) thread.join();
    ASSERT_EQ(value, 2 * winner);
  }
}

TEST(Task, ValuesThatCannotBeCopiedAreMovedToTheWaiter) {
  auto make = []() -> Task<std::unique_ptr<int>> { co_return std::make_unique<int>(3); };
  auto use = [&]() -> Task<int> {
    const auto number = co_await make();
    co_return *number;
  };
  EXPECT_EQ(use().Get(), 3);
}

TEST(Task, ForgottenFailuresAndThrowingCallbacksAreLogged) {
  logging::Capture log;
  CompletionSource<> source;
  auto fail = [](Task<> task) -> Task<> {
    co_await task;
    throw Argument("late");
  };
  bool reached = false;
  fail(source.GetTask()).Forget();
  source.GetTask().Then([] { throw Argument("callback"); });
  source.GetTask().Then([&] { reached = true; });
  source.Complete();
  EXPECT_TRUE(reached);
  EXPECT_TRUE(log.Contains("late"));
  EXPECT_TRUE(log.Contains("callback"));
  EXPECT_EQ(log.Lines().size(), 2u);
  CompletionSource<>().GetTask().Forget();  // a cancellation is no error
  EXPECT_EQ(log.Lines().size(), 2u);
}

TEST(Task, WhenAllWaitsForAllAndPrefersErrors) {
  CompletionSource<int> a, b, c;
  std::vector<Task<int>> tasks{a.GetTask(), b.GetTask()};
  const auto both = WhenAll(tasks);
  tasks.push_back(c.GetTask());
  const auto all = WhenAll(tasks);
  a.Complete(1);
  EXPECT_FALSE(both.IsEnded());
  b.Complete(2);
  EXPECT_EQ(both.Get(), (std::vector{1, 2}));
  c.Fail(Argument("third"));
  EXPECT_THROW(all.Get(), Argument);

  CompletionSource<int> failing, cancelled;
  const auto mixed = WhenAll(std::vector{cancelled.GetTask(), failing.GetTask()});
  cancelled.Cancel();
  EXPECT_FALSE(mixed.IsEnded());
  failing.Fail(Argument("first"));
  EXPECT_TRUE(mixed.HasFailed());
  EXPECT_TRUE(WhenAll(std::vector<Task<>>()).IsEnded());
}

TEST(Cancel, EndsTasksAndLinkedSourcesAndForgetsWhatHasEnded) {
  CancelSource parent;
  CancelSource child{parent.Token()};
  CompletionSource<int> open, ended, late;
  auto watched = std::make_shared<int>();
  open.CancelWith(child.Token());
  ended.CancelWith(child.Token());
  ended.Complete(4);
  CancelRegistration second;
  int calls = 0;
  const CancelRegistration first = child.Token().Register([&] {
    ++calls;
    second.Drop();
  });
  second = child.Token().Register([&, watched] { calls += 100; });
  parent.Cancel();
  parent.Cancel();
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(watched.use_count(), 1);
  EXPECT_TRUE(child.IsCancelled());
  EXPECT_EQ(Outcome(open.GetTask()), "cancelled");
  EXPECT_EQ(Outcome(ended.GetTask()), "4");
  late.CancelWith(child.Token());
  EXPECT_EQ(Outcome(late.GetTask()), "cancelled");
  EXPECT_FALSE(CancelToken().IsCancelled());
}
