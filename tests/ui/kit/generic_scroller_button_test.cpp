/*
 * Shows and hides a button at the top and at the bottom, and checks where it is and when it can be
 * pressed.
 */
#include "ui/kit/generic_scroller_button.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "ui/kit/localization/localized_string.h"

namespace ui {
namespace {

using GenericScrollerButtonTest = core::EngineTest;

TEST_F(GenericScrollerButtonTest, SlidesInAndOut) {
  using Direction = GenericScrollerButton::Direction;
  Canvas& screen = Canvas::Create("Screen");
  Driver t;
  for (const Direction direction : {Direction::Top, Direction::Bottom}) {
    auto& button =
        GenericScrollerButton::Create(screen.GetTransform(), direction, LocalizedString("Top"), 20);
    // Positive within 1218 of the middle and negative beyond it. The absolute value lets both
    // directions share the formula.
    const auto distance = [&] { return 1218 - std::abs(button.GetTransform().Position().y); };
    button.Show();
    // The button starts outside and can't be pressed until it has arrived.
    EXPECT_FALSE(button.IsInteractable());
    EXPECT_LT(distance(), 0);
    core::Frame::Step(0.1, 6);
    EXPECT_TRUE(button.IsInteractable());
    EXPECT_NEAR(distance(), 68, 0.1);
    button.Hide();
    button.Show();  // while it is still moving out
    core::Frame::Step(0.1, 6);
    // The interrupted hiding must not switch the button off when its time is up.
    EXPECT_TRUE(button.IsInteractable());
    button.Hide(false);
    // Without the animation the button is off at once, with no frame in between.
    EXPECT_FALSE(button.GetObject().IsActive());
    EXPECT_TRUE(button.IsHidden());
  }
}

}  // namespace
}  // namespace ui
