/*
 * Checks that a label shows its latest text for two seconds and then goes blank, and that it can
 * still be called once its screen is gone.
 */
#include "presentation/devtools/power_dump_debug_visual.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/ui/text.h"

namespace devtools {
namespace {

struct PowerDumpDebugVisualTest : core::EngineTest {};

TEST_F(PowerDumpDebugVisualTest, ShowsEachTextForTwoSeconds) {
  core::SceneObject& screen = core::SceneObject::Create("Screen");
  const auto label = PowerDumpDebugVisual::Create(screen.GetTransform());
  const auto shown = [&] {
    const auto* text = screen.GetInChildren<ui::Text>();
    return text ? text->GetText() : "";
  };
  EXPECT_EQ(shown(), "");
  label->Show("first");
  core::Frame::Step(1.5);
  label->Show("second");
  core::Frame::Step(1.5);
  // The first text is 3 s old by now, the second only 1.5 s. Show has to restart the time, or the
  // label would be empty here.
  EXPECT_EQ(shown(), "second");
  core::Frame::Step(0.6);
  EXPECT_EQ(shown(), "");
  screen.Destroy();
  core::Frame::Step();
  // The label was made under the destroyed screen, but its owner may still hold it, so this call
  // must not fail.
  label->Show("nobody sees it");
}

}  // namespace
}  // namespace devtools
