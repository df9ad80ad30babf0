#include "engine/input/input.h"

#include "engine/core/engine_test.h"

namespace input {
namespace {

using core::Vector2;

struct InputTest : core::EngineTest {
  InputTest() {
    Input::Reset();
    Input::Start();
  }
};

std::string Phases() {
  std::string text;
  for (const Touch& touch : Input::Touches())
    text += std::to_string(touch.id) + "BMSEC"[int(touch.phase)] + " ";
  return text;
}

TEST_F(InputTest, NoPartOfAQuickTapIsLost) {
  Input::ReportTouch(1, TouchPhase::Began, {10, 10});
  Input::ReportTouch(1, TouchPhase::Moved, {20, 10});
  Input::ReportTouch(1, TouchPhase::Ended, {30, 10});
  Input::ReportTouch(2, TouchPhase::Began, {5, 5});
  Input::ReportTouch(1, TouchPhase::Began, {90, 90});
  std::vector<std::string> seen;
  for (int i = 0; i < 4; ++i) {
    core::Frame::Step();
    seen.push_back(Phases());
    if (i == 1) {
      EXPECT_EQ(Input::Touches()[0].delta, Vector2(20, 0));
    }
  }
  EXPECT_EQ(seen, (std::vector<std::string>{"1B 2B ", "1E 2S ", "2S 1B ", "2S 1S "}));
  Input::Forget();
  core::Frame::Step();
  EXPECT_EQ(Phases(), "2C 1C ");
}

// Each tap takes two frames. After a stutter, only the latest tap is reported, or both taps of a double tap.
TEST_F(InputTest, TapsDontPileUp) {
  const auto tap = [](float x) {
    Input::ReportTouch(1, TouchPhase::Began, {x, 0});
    Input::ReportTouch(1, TouchPhase::Ended, {x, 0});
  };
  for (int x = 1; x <= 5; ++x) tap(float(x));
  Input::ReportTouch(2, TouchPhase::Began, {9, 0});
  std::string seen;
  for (int i = 0; i < 5; ++i) {
    core::Frame::Step();
    for (const Touch& touch : Input::Touches())
      if (touch.id == 1) seen += "BMSEC"[int(touch.phase)] + std::to_string(int(touch.position.x)) + " ";
    if (i == 2) tap(6);
  }
  EXPECT_EQ(seen, "B1 E1 B5 E5 B6 ");
}

TEST_F(InputTest, ATouchWhoseEndWasLostMakesRoomForTheNext) {
  Input::ReportTouch(0, TouchPhase::Began, {10, 10});
  core::Frame::Step();
  Input::ReportTouch(0, TouchPhase::Began, {50, 10});
  Input::ReportTouch(0, TouchPhase::Ended, {50, 10});
  std::string seen;
  for (int i = 0; i < 4; ++i) {
    core::Frame::Step();
    seen += Phases();
  }
  EXPECT_EQ(seen, "0C 0B 0E ");
}

TEST_F(InputTest, TypingKeepsItsOrderAndKeysRepeatOnlyAsStrokes) {
  Input::ReportText("é");
  Input::ReportKey(Key::Backspace, true);
  Input::ReportKey(Key::Backspace, true);
  Input::ReportText("b");
  core::Frame::Step();
  ASSERT_EQ(Input::Strokes().size(), 4u);
  EXPECT_EQ(Input::Strokes()[0].character, U'é');
  EXPECT_EQ(Input::Strokes()[2].key, Key::Backspace);
  EXPECT_EQ(Input::Strokes()[3].character, U'b');
  EXPECT_TRUE(Input::WasPressed(Key::Backspace));
  core::Frame::Step();
  EXPECT_FALSE(Input::WasPressed(Key::Backspace));
  EXPECT_TRUE(Input::IsDown(Key::Backspace));
  EXPECT_TRUE(Input::Strokes().empty());
}

}  // namespace
}  // namespace input
