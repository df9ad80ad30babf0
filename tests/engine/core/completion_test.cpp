#include "engine/core/completion.h"

#include <gtest/gtest.h>

#include "engine/core/error.h"
#include "engine/core/log.h"

using core::Completion;

TEST(Completion, FinishesOnceWhenToldOrDropped) {
  int finished = 0;
  const auto held = std::make_shared<int>();
  std::unique_ptr<Completion> told;
  told = std::make_unique<Completion>([&, held] {
    ++finished;
    told = nullptr;
  });
  Completion copy = *told;
  told->Finish();
  copy.Finish();
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(held.use_count(), 1);
  EXPECT_TRUE(copy.IsFinished() && Completion().IsFinished());

  auto dropped = std::make_unique<Completion>([&] { ++finished; });
  copy = *dropped;
  dropped = nullptr;
  EXPECT_EQ(finished, 1);
  copy = Completion();
  EXPECT_EQ(finished, 2);

  logging::Capture log;
  copy = Completion([] { throw core::Argument("popup"); });
  copy = Completion();
  EXPECT_TRUE(log.Contains("popup"));
}
