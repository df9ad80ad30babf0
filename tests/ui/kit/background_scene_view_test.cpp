#include "ui/kit/background_scene_view.h"

#include "engine/core/engine_test.h"

namespace ui {
namespace {

struct BackgroundSceneViewTest : core::EngineTest {};

TEST_F(BackgroundSceneViewTest, TellsOnceThatItWasPresented) {
  for (const bool dismissed : {false, true}) {
    auto& view = BackgroundSceneView::Create(1);
    int presented = 0;
    view.Present([&] { ++presented; });
    EXPECT_TRUE(view.IsPresenting());
    if (dismissed) view.Dismiss();
    EXPECT_EQ(presented, dismissed);
    for (int i = 0; i < 10; ++i) core::Frame::Step(0.1);
    EXPECT_EQ(presented, 1);
    EXPECT_EQ(view.IsPresenting(), !dismissed);
    const Image* image = view.GetObject().GetInChildren<Image>();
    EXPECT_EQ(image->color.a, dismissed ? 0 : 1);
  }
}

}  // namespace
}  // namespace ui
