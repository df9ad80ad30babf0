#include "ui/kit/press_guard.h"

#include <gtest/gtest.h>

namespace ui {

TEST(PressGuardTest, APressIsIgnoredUntilTheLastOneIsDone) {
  std::vector<core::CompletionSource<>> started;
  std::optional<PressGuard> guard(std::in_place);
  const auto press = [&] { guard->Start([&] { return started.emplace_back().GetTask(); }); };
  press();
  press();
  ASSERT_EQ(started.size(), 1u);
  started[0].Fail(core::InvalidOperation("no connection"));
  press();
  EXPECT_EQ(started.size(), 2u);
  started[1].Complete();
  guard->Start([&] {
    guard.reset();  // as when the button closes its own screen
    return core::Task<>::Completed();
  });
}

}  // namespace ui
