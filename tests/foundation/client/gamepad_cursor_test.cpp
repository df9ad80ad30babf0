/*
 * Drives a cursor by gamepad and checks when it moves, clicks, hides and gives way to the mouse.
 * Tests report raw input, step a frame and then read the cursor, the pointer or the events that
 * result. The input state is shared by the whole program, so the fixture resets it before and
 * after each test.
 */
#include "foundation/client/gamepad_cursor.h"

#include "engine/core/engine_test.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "foundation/client/gamepad_input.h"
#include "foundation/client/key_input_handler.h"
#include "foundation/client/pointer_input.h"

using namespace foundation;
using core::Vector2;
using input::Gamepad;
using input::GamepadButton;
using input::Input;

namespace {

struct Cursor : core::EngineTest {
  Cursor() {
    Input::Reset();
    Input::Start();
    Input::ReportScreen({540, 1080}, 200);
    Gamepad::ReportConnected(true);
    GamepadCursor::CreateInstance();
  }
  ~Cursor() override {
    GamepadCursor::End();
    // One test switches this off, and the value would otherwise carry over to the next.
    GamepadInput::Enabled = true;
    Input::Reset();
  }
  // Holds the stick for a single frame, then lets go, so later frames add no movement.
  static void Move(Vector2 stick, double seconds = 1.0 / 30) {
    Gamepad::ReportSticks(stick, {});
    core::Frame::Step(seconds);
    Gamepad::ReportSticks({}, {});
  }
};

}  // namespace

TEST_F(Cursor, MovesByItsStickAndGivesWayToTheMouse) {
  // Too small a tilt must not even wake the cursor.
  Move({0.19f, 0});
  EXPECT_FALSE(GamepadCursor::IsActive());
  // Full tilt moves 810 pixels a second: 810 / 30 = 27.
  Move({1, 0});
  EXPECT_NEAR(GamepadCursor::State().Position.x, 270 + 27, 0.01f);  // from the middle
  // 0.6 moves a quarter as far as full tilt. This fits a dead zone of 0.2 and a squared response:
  // (0.6 - 0.2) / 0.8 = 0.5, and 0.5 * 0.5 * 27 = 6.75.
  Move({0.6f, 0});
  EXPECT_NEAR(GamepadCursor::State().Position.x, 297 + 6.75f, 0.01f);
  Move({0, 5}, 0.2);  // a stall counts as 0.05 s, and a stick can't go beyond its end
  EXPECT_NEAR(GamepadCursor::State().Position.y, 540 + 40.5f, 0.01f);
  EXPECT_TRUE(GamepadCursor::State().IsVisible);
  // After 1.6 s of rest the cursor hides, but it stays in charge of the pointer.
  core::Frame::Step(0.1, 16);
  EXPECT_FALSE(GamepadCursor::State().IsVisible);
  EXPECT_TRUE(GamepadCursor::IsActive());

  Input::ReportPointer({1.5f, 0});
  core::Frame::Step();
  EXPECT_TRUE(GamepadCursor::IsActive());  // the mouse only trembled
  Input::ReportPointer({20, 30});
  core::Frame::Step();
  EXPECT_FALSE(GamepadCursor::IsActive());
  EXPECT_EQ(PointerInput::MousePosition(), Vector2(20, 30));

  Move({-1, 0});
  EXPECT_NEAR(PointerInput::MousePosition().y, 580.5f, 0.01f);  // goes on from where the gamepad left it
  GamepadInput::Enabled = false;
  core::Frame::Step();
  EXPECT_FALSE(GamepadCursor::IsActive());
}

TEST_F(Cursor, ClicksButtonsOnceItShows) {
  ui::Canvas& canvas = ui::Canvas::Create("Menu");
  ui::RectTransform& rect = ui::RectTransform::Create("Play", &canvas.GetTransform());
  rect.GetObject().Add<ui::Image>();
  int clicks = 0;
  const core::Connection listening = rect.GetObject().Add<ui::Button>().Clicked.Add([&] { ++clicks; });

  const auto press = [](bool isDown) {
    Gamepad::ReportButton(GamepadButton::South, isDown);
    core::Frame::Step();
  };
  // The button lies in the middle of the screen, where the cursor starts, so no stick movement is
  // needed.
  press(true);
  EXPECT_TRUE(GamepadCursor::State().IsVisible);
  EXPECT_FALSE(PointerInput::GetMouseButton(0));  // the first press only shows the cursor
  press(false);
  EXPECT_EQ(clicks, 0);

  press(true);
  EXPECT_TRUE(PointerInput::GetMouseButtonDown(0));
  EXPECT_FALSE(PointerInput::GetMouseButtonDown(1));
  Input::ReportPointer({500, 500});
  core::Frame::Step();
  EXPECT_TRUE(GamepadCursor::IsActive());  // the mouse doesn't take over while a button is held
  press(false);
  EXPECT_TRUE(PointerInput::GetMouseButtonUp(0));
  // The click still lands on the button, although the mouse was reported elsewhere during the
  // press.
  EXPECT_EQ(clicks, 1);
}

TEST_F(Cursor, BackGoesBeforeMenu) {
  const auto keys = std::make_shared<KeyInputHandler>();
  AndroidKeyInput screens(keys);
  std::string heard;
  screens.Subscribe([&] { heard += 'b'; }, [&] { heard += 'm'; });
  // The handler is updated after the step, so it sees the keys of that frame.
  const auto frame = [&] {
    core::Frame::Step();
    keys->Update();
  };
  // Presses all keys in one frame and releases them in the next, so keys given together really
  // coincide.
  const auto tap = [&](std::initializer_list<input::Key> tapped) {
    for (const bool isDown : {true, false}) {
      for (const input::Key key : tapped) Input::ReportKey(key, isDown);
      frame();
    }
  };
  tap({input::Key::Back, input::Key::Menu});
  // Both keys went down together, yet only Back is heard.
  EXPECT_EQ(heard, "b");
  tap({input::Key::Menu});
  EXPECT_EQ(heard, "bm");
  // The gamepad's East button acts as Back.
  Gamepad::ReportButton(GamepadButton::East, true);
  frame();
  Gamepad::ReportButton(GamepadButton::East, false);
  frame();
  EXPECT_EQ(heard, "bmb");
  frame();
  screens.Unsubscribe();
  tap({input::Key::Back});
  EXPECT_EQ(heard, "bmb");
}
