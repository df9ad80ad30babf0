/*
 * Feeds pointer events straight to one button and checks the scale it settles at.
 */
#include "ui/kit/animated_button.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "ui/theme/widgets.h"

namespace ui {
namespace {

using AnimatedButtonTest = core::EngineTest;

TEST_F(AnimatedButtonTest, ShrinksUnderTheFinger) {
  auto& button = theme::CreateButton<AnimatedButton>(Canvas::Create("Screen"), "PLAY");
  button.ScaleAxisX = false;
  button.GetTransform().SetLocalScale({2, 2, 1});
  const auto scaleAfter = [&](void (AnimatedButton::*event)(const Pointer&)) {
    (button.*event)(Pointer());
    // The animation must be over within these two frames, 0.12 seconds together.
    core::Frame::Step(0.06);
    core::Frame::Step(0.06);
    return button.GetTransform().LocalScale();
  };
  // Pressing takes 5% off the scale the button already had, 2 * 0.95 = 1.9, and only on y because
  // ScaleAxisX is off.
  EXPECT_EQ(scaleAfter(&AnimatedButton::OnPress), core::Vector3(2, 1.9f, 1));
  EXPECT_EQ(scaleAfter(&AnimatedButton::OnLeave), core::Vector3(2, 2, 1));
  EXPECT_EQ(scaleAfter(&AnimatedButton::OnReturn), core::Vector3(2, 1.9f, 1));
  button.SetInteractable(false);  // disabled while being pressed
  // The release must still restore the size here, or the button would stay shrunk.
  EXPECT_EQ(scaleAfter(&AnimatedButton::OnRelease), core::Vector3(2, 2, 1));
  EXPECT_EQ(scaleAfter(&AnimatedButton::OnPress), core::Vector3(2, 2, 1));
}

}  // namespace
}  // namespace ui
