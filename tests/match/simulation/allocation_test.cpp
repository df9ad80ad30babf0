/*
 * Counts heap allocations by replacing the global operators new and delete, and checks that
 * answering a ball and simulating a move allocate nothing after a warm-up. The counter is never
 * reset; a test reads it before and after the measured calls and compares the two.
 */
#include "match/model/components/move_input_component.h"
#include "match/simulation/receive/reception_world.h"

static size_t allocations = 0;

[[gnu::noinline]] void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
// This form reports failure by returning null, where the one above throws, but both count.
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept {
  ++allocations;
  return std::malloc(size);
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace match::testing {
namespace {

TEST(ReceiveStrategy, AllocatesNothingOnceWarm) {
  for (const bool reachable : {true, false}) {
    ReceptionWorld world;
    reachable ? world.Serve() : world.Forehand();
    world.AddReceiver(reachable ? core::Vector3{-3.2f, 0, 12.6f} : core::Vector3{4, 0, 12.3f});
    for (int32_t i = 0; i < 3; ++i) world.Answer();
    const size_t before = allocations;
    for (int32_t i = 0; i < 10; ++i) world.Answer();
    EXPECT_EQ(allocations - before, 0) << reachable;
  }
}

TEST(ServerSimulationSystem, AllocatesNothingOnceWarm) {
  MatchWorld world{"ServerSimulationSystem"};
  world.AddPlayer(1, {0, 0, -12}).isClockable(false);
  int32_t tick = 0;
  const auto move = [&](float x) {
    InputEntity& input = world.Input();
    input.AddPreMoveInput({tick += 5, 1, {x, 0, -12}});
    input.isApproved(true);
    world.Step();
  };
  // The warm-up moves in both directions, so the measured moves repeat paths that have already
  // been taken. Each move also advances the tick by 5.
  for (const float x : {1.f, -1.f, 1.f}) move(x);
  const size_t before = allocations;
  for (const float x : {-1.f, 1.f, -1.f, 1.f}) move(x);
  EXPECT_EQ(allocations - before, 0);
}

}  // namespace
}  // namespace match::testing
