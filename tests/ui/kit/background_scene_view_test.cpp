/*
 * Presents a view that fades in, and checks when its callback runs, what state it ends in and that
 * touches pass through it.
 */
#include "ui/kit/background_scene_view.h"

#include "engine/core/engine_test.h"
#include "engine/input/input.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/pointers.h"

namespace ui {
namespace {

struct BackgroundSceneViewTest : core::EngineTest {};

TEST_F(BackgroundSceneViewTest, TellsOnceThatItWasPresented) {
  using End = void (BackgroundSceneView::*)();
  // The null member pointer stands for letting the view appear undisturbed.
  for (const End end : {End(nullptr), &BackgroundSceneView::Dismiss, &BackgroundSceneView::ForceDismiss}) {
    auto& view = BackgroundSceneView::Create(1);
    int presented = 0;
    view.Present([&] { ++presented; });
    EXPECT_TRUE(view.IsPresenting());
    if (end) (view.*end)();
    // Ending it early runs the callback at once. The same count after the frames below shows that
    // it isn't run again.
    EXPECT_EQ(presented, end ? 1 : 0);
    for (int i = 0; i < 10; ++i) core::Frame::Step(0.1);
    EXPECT_EQ(presented, 1);
    EXPECT_EQ(view.GetObject().Get<Group>()->alpha, end ? 0 : 1);
    // ForceDismiss leaves IsPresenting true even though the alpha is 0; only Dismiss clears it.
    EXPECT_EQ(view.IsPresenting(), end != &BackgroundSceneView::Dismiss);
  }
}

// Matches are played in front of the hub's background.
TEST_F(BackgroundSceneViewTest, LeavesTouchesToWhatLiesBehind) {
  auto& view = BackgroundSceneView::Create(1);
  for (const bool isShown : {false, true}) {
    if (isShown) view.Present([] {});
    for (int i = 0; i < 10; ++i) core::Frame::Step(0.1);
    EXPECT_EQ(Pointers::At(Pointers::ToWorld(Scale(input::Input::ScreenSize(), {0.5f, 0.2f}))), nullptr);
  }
}

}  // namespace
}  // namespace ui
