/*
 * Checks that a ChildDetachUpdater takes its target out of the hierarchy, yet switches it on and
 * off and ends it together with its owner.
 */
#include "ui/framework/child_detach_updater.h"

#include "engine/core/engine_test.h"

namespace ui {
namespace {

struct ChildDetach : core::EngineTest {};

TEST_F(ChildDetach, ItsTargetLeavesButComesAndGoesWithIt) {
  core::SceneObject& screen = core::SceneObject::Create("Screen");
  core::SceneObject& target = core::SceneObject::Create("Target", &screen.GetTransform());
  core::SceneObject& owner = core::SceneObject::Create("Owner", &screen.GetTransform());
  owner.Add<ChildDetachUpdater>(&target);
  EXPECT_EQ(target.GetTransform().Parent(), nullptr);
  screen.SetActive(false);
  EXPECT_FALSE(target.IsActive());
  screen.SetActive(true);
  EXPECT_TRUE(target.IsActive());
  // Turns false once the target is destroyed; two frames let the end of the screen reach it.
  const core::Ref<core::SceneObject> life(&target);
  screen.Destroy();
  core::Frame::Step(0.02);
  core::Frame::Step(0.02);
  EXPECT_FALSE(life);
}

}  // namespace
}  // namespace ui
