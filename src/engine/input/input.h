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

// A key that went down or repeats, or a character that came of it.
struct Stroke {
  Key key = Key::None;
  char32_t character = 0;
};

// What the player did since the last frame. A touch that ends in the frame in which it began is seen to end in
// the next. Of those that wait behind it, each finger's latest is seen: the others meant what is gone by then.
class Input {
 public:
  static std::span<const Touch> Touches();
  static std::span<const Stroke> Strokes();  // in order, as text fields want them
  static bool WasPressed(Key key);           // without its repeats
  static bool IsDown(Key key);
  static bool WasReleased(Key key);
  static core::Vector2 Wheel();  // notches, up and right
  static core::Vector2 WheelPosition();

  // Where the mouse is, or the finger that moved last.
  static core::Vector2 PointerPosition();

  static core::Vector2 ScreenSize();  // in which touches count
  static float Dpi();                 // never 0
  static float KeyboardHeight();      // how much of the screen its own keyboard covers

  // Devices and scripts report here, at any time.
  // With its age in seconds, if the system knows it. Else it happens in the frame that shows it.
  static void ReportTouch(int id, TouchPhase phase, core::Vector2 position, std::optional<double> age = {});
  static void ReportPointer(core::Vector2 position);  // the mouse moved, with no button down
  static void ReportKey(Key key, bool isDown);
  static void ReportText(std::string_view text);
  static void ReportWheel(core::Vector2 notches, core::Vector2 position);
  static void ReportScreen(core::Vector2 size, float dpi);
  static void ReportKeyboardHeight(float pixels);
  static void Forget();  // the window lost its focus: touches are cancelled, no key is down

  static inline core::Event<> Polling;                       // devices report now
  static inline core::Event<> ScreenChanged;                 // another size or density was reported
  static inline core::Event<bool> KeyboardRequested;         // a text field wants one, or is done with it
  static inline core::Event<const std::string&> TextCopied;  // for the system's clipboard

  static void Start();  // from now on it is part of the frame
  static void Reset();  // nothing ever happened

 private:
  static void Advance();
};

}  // namespace input
