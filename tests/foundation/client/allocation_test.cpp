/*
 * Counts calls of operator new to prove that the work of an ordinary frame takes no heap memory.
 * The global operators are replaced for the whole program, and the test compares the count before
 * and after 60 frames of gamepad play with both monitors running.
 */
#include "engine/core/engine_test.h"
#include "engine/input/gamepad.h"
#include "engine/input/input.h"
#include "foundation/client/gamepad_cursor.h"
#include "foundation/client/gameplay_framerate_monitor.h"
#include "foundation/client/histogram_monitor.h"
#include "foundation/time/update_rate_limiter.h"

// Counted per thread, so allocations on other threads don't disturb the result.
static thread_local size_t allocations = 0;

[[gnu::noinline]] void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
// Takes memory from malloc too, because operator delete hands it to free. It leaves the count
// alone.
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept {
  return std::malloc(size);
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

using namespace foundation;

struct ClientAllocations : core::EngineTest {};

TEST_F(ClientAllocations, WhatRunsInEveryFrameTakesNoMemory) {
  input::Input::Reset();
  input::Input::Start();
  GamepadCursor::CreateInstance();
  GameplayFramerateMonitor rate([](const std::string&, const std::vector<float>&) {});
  HistogramMonitor times([](const std::string&, const HistogramMonitor::Histogram&) {});
  UpdateRateLimiter limiter(10);
  rate.Start("gamePlay");
  times.Start("gamePlay");
  input::Gamepad::ReportConnected(true);
  input::Gamepad::ReportSticks({0.7f, -0.3f}, {0, 1});
  const auto play = [&] {
    const size_t before = allocations;
    for (int i = 0; i < 60; ++i) {
      input::Gamepad::ReportButton(input::GamepadButton::South, i % 20 < 10);
      core::Frame::Step(0.01 + 0.001 * (i % 7));
      limiter.ShouldUpdate();
    }
    return allocations - before;
  };
  // The first round may allocate while things are set up; only the second must take nothing.
  play();
  EXPECT_EQ(play(), 0u);
  // Proves that the cursor was in use while memory was counted.
  EXPECT_TRUE(GamepadCursor::IsActive());
  GamepadCursor::End();
  input::Input::Reset();
}
