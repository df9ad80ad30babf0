/*
 * These tests check that a CoroutineWrapper calls functions later, while frames are stepped and
 * only as long as the scene object carrying it exists. Each call adds a letter to a text, which
 * shows both order and timing.
 */
#include "platform/modules/coroutine_wrapper.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"

using namespace platform;
using core::Frame;

struct CoroutineWrapperTest : core::EngineTest {};

TEST_F(CoroutineWrapperTest, CallsLaterAsLongAsItsObjectLives) {
  auto& object = core::SceneObject::Create("carrier");
  const CoroutineWrapper wrapper(&object.Add<CoroutineExposer>());
  std::string calls;
  const auto call = [&](char name) { return [&calls, name] { calls += name; }; };
  wrapper.DispatchAsync(call('n'));
  // A negative delay counts as none, so "m" comes in the same half second as "n".
  wrapper.DispatchAsync(call('m'), -1);
  wrapper.DispatchAsync(nullptr);
  const auto stopped = wrapper.DispatchAsync(call('x'), 1), late = wrapper.DispatchAsync(call('y'), 3);
  wrapper.DispatchAsync(call('s'), 1);
  EXPECT_EQ(calls, "");
  Frame::Step(0.25, 2);
  EXPECT_EQ(calls, "nm");
  wrapper.StopCoroutine(stopped);
  // One second has passed now, so "s" is due, while "x" with the same delay was stopped.
  Frame::Step(0.25, 2);
  EXPECT_EQ(calls, "nms");
  wrapper.StopCoroutine(stopped);

  object.DestroyNow();
  wrapper.StopCoroutine(late);
  // With its object gone the wrapper returns nothing to stop and calls nothing, and stopping an
  // old call does no harm.
  EXPECT_FALSE(wrapper.DispatchAsync(call('z')));
  Frame::Step(0.25, 20);
  EXPECT_EQ(calls, "nms");
}

TEST_F(CoroutineWrapperTest, ANamedOneMakesItsOwnObject) {
  bool called = false;
  CoroutineWrapper("ClientCoroutineWrapper").DispatchAsync([&] { called = true; });
  Frame::Step();
  EXPECT_TRUE(called);
}
