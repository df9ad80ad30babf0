#include "ui/kit/paginator.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"

namespace ui {
namespace {

struct SwipedPagesTest : core::EngineTest {
  SwipedPagesTest() {
    pages.Fill();
    pages.GetObject().Add<TouchArea>();
  }
  // Swipes, and returns the pages shown, with "!" where they started over.
  std::string Swipe(float way) {
    t.Drag("pages", {way, 0});
    return std::exchange(log, {});
  }
  std::string log;
  Driver t;
  Canvas& screen = Canvas::Create("Screen");
  RectTransform& pages = RectTransform::Create("pages", &screen.GetTransform());
  Paginator& paginator = Paginator::Create(screen.GetTransform(), pages.GetObject());
  const core::Connection moves = paginator.Moved.Add(
      [this](int page) { log += std::to_string(page) + (paginator.LastMoveWrapped() ? "!" : ""); });
};

TEST_F(SwipedPagesTest, SwipesTurnPages) {
  paginator.Setup(3, false);
  EXPECT_EQ(Swipe(400), "");
  EXPECT_EQ(Swipe(-400), "1");
  EXPECT_EQ(Swipe(-400), "2");
  EXPECT_EQ(Swipe(-400), "");
  paginator.Setup(3, true);
  EXPECT_EQ(Swipe(400), "2!");
  EXPECT_EQ(Swipe(-400), "0!");
  paginator.ToggleSwipePagination(false);
  EXPECT_EQ(Swipe(-400), "");
  paginator.Setup(3, true);
  EXPECT_EQ(Swipe(-400), "1") << "other pages have taken the place of those that were moving";
}

TEST_F(SwipedPagesTest, ASinglePageStays) {
  paginator.Setup(1, true);
  EXPECT_EQ(Swipe(-400), "");
  EXPECT_FALSE(t.Shown("Paginator/dot"));
}

TEST_F(SwipedPagesTest, AScreenThatComesBackBeginsAnew) {
  paginator.Setup(3, false);
  paginator.MoveToPosition(2);
  screen.GetObject().SetActive(false);
  log.clear();
  screen.GetObject().SetActive(true);
  EXPECT_EQ(log, "0");
  EXPECT_EQ(paginator.GetCurrentPosition(), 0);
}

}  // namespace
}  // namespace ui
