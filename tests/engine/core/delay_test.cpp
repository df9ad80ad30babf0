#include "engine/core/delay.h"

#include "engine/core/engine_test.h"

using namespace core;

struct DelayTest : EngineTest {};

TEST_F(DelayTest, EndsWithGameTimeOrItsToken) {
  CancelSource cancel;
  const Task<> now = Delay(0), second = Delay(1), cancelled = Delay(1, cancel.Token());
  EXPECT_FALSE(now.IsEnded());
  Frame::Step(0.25, 2);
  EXPECT_TRUE(now.IsEnded());
  cancel.Cancel();
  EXPECT_TRUE(cancelled.IsCancelled());
  EXPECT_FALSE(second.IsEnded());
  Frame::Step(0.25, 2);
  EXPECT_TRUE(second.IsEnded() && !second.IsCancelled());
}
