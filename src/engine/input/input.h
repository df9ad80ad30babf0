#pragma once

#include "engine/core/event.h"
#include "engine/core/vector.h"
#include "engine/input/key.h"

namespace input {

enum class TouchPhase : uint8_t { Began, Moved, Stationary, Ended, Cancelled };

// A finger on the screen, or the mouse while its button is down. Places are pixels from the lower left.
struct Touch {
  int id = 0;
  TouchPhase phase = TouchPhase::Began;
  core::Vector2 position, delta;
  double time = 0;  // of the last change, as Time::UnscaledNow counts
  bool IsOver() const { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }
};

// A place on a finger's way.
struct Waypoint {
  int touch = 0;  // the touch's id
  core::Vector2 position;
  double time = 0;  // as Touch::time
};

// A key that was pressed or repeats, or else a character that was typed.
struct Stroke {
  Key key = Key::None;
  char32_t character = 0;
};

// What the player did since the last frame. A touch changes its phase at most once a frame, so a quick tap
// begins in one frame and ends in the next. If one finger's taps come faster than that, only the latest of
// those that still wait is shown: the others were aimed at something that is gone by then.
class Input {
 public:
  static std::span<const Touch> Touches();
  // Where touches were between the last frame and their present place, in order: a finger may move several
  // times in one frame.
  static std::span<const Waypoint> Waypoints();
  static std::span<const Stroke> Strokes();  // in order, for text fields
  static bool WasPressed(Key key);           // not for repeats
  static bool IsDown(Key key);
  static bool WasReleased(Key key);
  static core::Vector2 Wheel();  // notches, up and right
  static core::Vector2 WheelPosition();

  // Where the mouse is, or the finger that moved last.
  static core::Vector2 PointerPosition();

  static core::Vector2 ScreenSize();  // in the units of touch positions
  static float Dpi();                 // never 0
  static float KeyboardHeight();      // height covered by the on-screen keyboard, in pixels

  // Devices and scripts report here, at any time.
  // `age` is how many seconds ago the touch changed. If unknown, the time of the frame that shows it counts.
  static void ReportTouch(int id, TouchPhase phase, core::Vector2 position, std::optional<double> age = {});
  static void ReportPointer(core::Vector2 position);  // the mouse moved, with no button down
  static void ReportKey(Key key, bool isDown);
  static void ReportText(std::string_view text);
  static void ReportWheel(core::Vector2 notches, core::Vector2 position);
  static void ReportScreen(core::Vector2 size, float dpi);
  static void ReportKeyboardHeight(float pixels);
  static void Forget();  // the window lost its focus: touches are cancelled, no key is down

  static inline core::Event<> Polling;                       // devices report when this is raised
  static inline core::Event<> ScreenChanged;                 // another size or density was reported
  static inline core::Event<bool> KeyboardRequested;         // true: a text field needs one; false: no longer
  static inline core::Event<const std::string&> TextCopied;  // for the system's clipboard

  static void Start();  // from now on, each frame updates the input
  static void Reset();  // back to the state before any input

 private:
  static void Advance();
};

}  // namespace input
