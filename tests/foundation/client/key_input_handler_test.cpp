/*
 * Drives the handler of the back key through simulated key reports: the fixture runs its Update in
 * the frame loop and counts the presses that reach EscapeKeyUp, and the test expects the first
 * press to be spent on ending the focused text field.
 */
#include "foundation/client/key_input_handler.h"

#include "engine/core/engine_test.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input_field.h"

namespace foundation {
namespace {

using input::Input;
using input::Key;

struct KeysTest : core::EngineTest, testing::WithParamInterface<bool> {
  KeysTest() {
    Input::Reset();
    Input::Start();
    keys.EscapeKeyUp = [this] { ++backs; };
  }
  ~KeysTest() override { Input::Reset(); }

  // A short press goes down and up before one frame runs, so Update meets both at once; a long one
  // is held over two frames.
  static void Press(bool isShort) {
    Input::ReportKey(Key::Back, true);
    if (!isShort) core::Frame::Step(0.1, 2);
    Input::ReportKey(Key::Back, false);
    core::Frame::Step();
  }

  KeyInputHandler keys;
  int backs = 0;
  const core::Connection updating =
      core::Frame::Add(core::Phase::Update, "keys", [this] { keys.Update(); }, {core::Frame::Place::First});
};

TEST_P(KeysTest, TheBackKeyEndsATextFieldAndNothingMore) {
  auto& field = ui::Canvas::Create("Field").GetObject().Add<ui::InputField>();
  core::Frame::Step();
  field.Focus();
  Press(GetParam());
  EXPECT_FALSE(field.IsFocused());
  EXPECT_EQ(backs, 0);
  Press(GetParam());
  EXPECT_EQ(backs, 1);
}
INSTANTIATE_TEST_SUITE_P(Keys, KeysTest, testing::Bool());  // whether the key is released within a frame

}  // namespace
}  // namespace foundation
