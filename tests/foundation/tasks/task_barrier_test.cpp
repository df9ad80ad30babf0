#include "foundation/tasks/task_barrier.h"

#include <gtest/gtest.h>

#include "engine/core/error.h"

using namespace foundation;

namespace {
struct TaskBarrierTest : ::testing::Test {
  std::unique_ptr<TaskBarrier> barrier = std::make_unique<TaskBarrier>(std::vector<std::string>{"a", "b"});
  std::string runs;
  void Add(char name) {
    barrier->AddCompletion([this, name] { runs += name; });
  }
};
}  // namespace

TEST_F(TaskBarrierTest, RunsItsCompletionsWheneverAReportFindsAllDone) {
  Add('1');
  barrier->AddCompletion(nullptr);
  Add('2');
  barrier->TaskDone("a");
  barrier->TaskDone("c");
  barrier->ExecuteCompletion();  // only has an effect in manual mode
  EXPECT_EQ(runs, "");
  EXPECT_FALSE(barrier->HasTask("c"));
  barrier->TaskDone("b");
  barrier->TaskDone("b");
  EXPECT_EQ(runs, "1212");

  barrier->AddTask("a");
  EXPECT_FALSE(barrier->CompletedTask("a") || barrier->CompletedTasks());
  barrier->RemoveTask("a");
  EXPECT_EQ(runs, "1212");
  barrier->DestroyCompletionAfterExecution();
  barrier->TaskDone("b");
  barrier->TaskDone("b");
  EXPECT_EQ(runs, "121212");
  EXPECT_EQ(barrier->GetTasks(), std::vector<std::string>{"b"});
}

TEST_F(TaskBarrierTest, RunsOnlyWhenAskedInManualMode) {
  Add('1');
  barrier->ExecuteCompletionManually();
  barrier->TaskDone("a");
  barrier->ExecuteCompletion();
  barrier->TaskDone("b");
  EXPECT_EQ(runs, "");
  barrier->ExecuteCompletion();
  EXPECT_EQ(runs, "1");
  TaskBarrier empty;
  empty.AddCompletion([&] { runs += 'e'; });
  empty.ExecuteCompletionManually();
  empty.ExecuteCompletion();
  EXPECT_EQ(runs, "1e");
}

TEST_F(TaskBarrierTest, CompletionsMayAddOthersThrowOrDestroyTheBarrier) {
  barrier->AddCompletion([this] { Add('+'); });
  barrier->RemoveTask("a");
  barrier->TaskDone("b");
  EXPECT_EQ(runs, "");

  barrier->ClearCompletionCallbacks();
  barrier->DestroyCompletionAfterExecution();
  int attempts = 0;
  barrier->AddCompletion([&] {
    if (++attempts == 1) throw core::Argument("first");
    barrier = nullptr;
  });
  Add('2');
  EXPECT_THROW(barrier->TaskDone("b"), core::Argument);
  EXPECT_EQ(runs, "");
  barrier->TaskDone("b");
  EXPECT_EQ(runs, "2");

  EXPECT_THROW(TaskBarrier(std::vector<std::string>{"a", "a"}), core::DuplicateKey);
}
