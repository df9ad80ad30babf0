#include "ui/kit/swipe_handler.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "engine/ui/image.h"

namespace ui {
namespace {

struct SwipeHandlerTest : core::EngineTest {
  SwipeHandlerTest() {
    RectTransform& pager = RectTransform::Create("pager", &Canvas::Create("View").GetTransform());
    pager.SetSize({800, 800});
    pager.GetObject().Add<Image>();
    handler = &pager.GetObject().Add<SwipeHandler>();
  }
  // Returns the directions reported for a drag by so many screen pixels.
  std::string Drag(core::Vector2 pixels) {
    std::string heard;
    const core::Connection listening =
        handler->OnSwipe.Add([&](SwipeDirection d) { heard += core::Name(d); });
    const core::Vector2 way = Pointers::ToWorld(pixels) - Pointers::ToWorld({});
    if (pixels == core::Vector2())
      driver.Click("pager");
    else
      driver.Drag("pager", way);
    return heard;
  }

  Driver driver;
  SwipeHandler* handler = nullptr;
};

TEST_F(SwipeHandlerTest, ReportsLongDragsAlongItsAxis) {
  EXPECT_EQ(Drag({150, 20}), "Left");
  EXPECT_EQ(Drag({-150, 20}), "Right");
  EXPECT_EQ(Drag({90, 0}), "");
  handler->movementDirection = SwipeAxis::Vertical;
  EXPECT_EQ(Drag({20, 150}), "Up");
  EXPECT_EQ(Drag({20, -150}), "Down");
}

TEST_F(SwipeHandlerTest, AClickMaySwipeTowardsTheTarget) {
  RectTransform& target = RectTransform::Create("target", handler->GetTransform().Parent());
  target.SetOffset({-500, 0});
  handler->targetTransform = &target;
  EXPECT_EQ(Drag({}), "");
  handler->swipeOnClick = true;
  EXPECT_EQ(Drag({}), "Right");
}

}  // namespace
}  // namespace ui
