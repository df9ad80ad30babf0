/*
 * Gathers input reports as they arrive and shows them to the program in steps of one frame. All of
 * it lives in one State: reports fill its waiting members, and Advance, which Start hooks into the
 * frame, raises Polling and then moves them to the members that the queries read. Touch reports
 * pass through ShowTouches, which may hold some back for later frames. Held keys, pointer, screen
 * and keyboard height skip this step and change at once.
 */
#include "engine/input/input.h"

#include "engine/core/frame.h"
#include "engine/core/time.h"
#include "engine/core/utf8.h"
#include "engine/input/gamepad.h"

namespace input {

using core::Vector2;

namespace {

struct Report {
  int id;
  TouchPhase phase;
  Vector2 position;
  std::optional<double> time;  // nullopt: the time of the frame that shows it
};

struct State {
  std::vector<Touch> touches;
  std::vector<Waypoint> waypoints;
  std::vector<Report> reports;  // not yet applied to `touches`
  std::vector<Stroke> strokes, newStrokes;
  std::bitset<256> down, pressed, newPressed, released, newReleased;
  Vector2 wheel, newWheel, wheelPosition, pointer;
  Vector2 screen{1125, 2436};
  float dpi = 460, keyboard = 0;
};

State& Now() {
  // Never deleted, so reports and queries still work while static objects are destroyed at exit.
  static auto* state = new State;
  return *state;
}

size_t Index(Key key) { return static_cast<size_t>(key); }

// A touch changes its phase only once a frame. Later reports wait for the next frame.
void ShowTouches() {
  State& now = Now();
  const double frame = core::Time::UnscaledNow();
  std::erase_if(now.touches, [](const Touch& touch) { return touch.IsOver(); });
  now.waypoints.clear();
  for (Touch& touch : now.touches) {
    touch.phase = TouchPhase::Stationary;
    touch.delta = {};
  }
  // Reports that wait are packed into the front of the same vector. This count never exceeds i, so
  // no unread report is overwritten.
  size_t left = 0;
  const auto wait = [&](const Report& report) {
    if (report.phase == TouchPhase::Began) {  // replaces this finger's earlier touches that still wait
      const auto isSameFinger = [&](const Report& other) { return other.id == report.id; };
      const auto begins = [&](const Report& other) {
        return isSameFinger(other) && other.phase == TouchPhase::Began;
      };
      const auto begin = now.reports.begin(), end = begin + ptrdiff_t(left);
      // Cuts from the finger's first waiting Began, so an end before it stays for the touch on
      // show. If end, begin, end are waiting, a further begin leaves end, begin.
      left = size_t(std::remove_if(std::find_if(begin, end, begins), end, isSameFinger) - begin);
    }
    now.reports[left++] = report;
  };
  for (size_t i = 0; i < now.reports.size(); ++i) {
    const Report report = now.reports[i];
    const bool waits = std::any_of(now.reports.begin(), now.reports.begin() + ptrdiff_t(left),
                                   [&](const Report& earlier) { return earlier.id == report.id; });
    const auto touch = std::ranges::find(now.touches, report.id, &Touch::id);
    const bool isNew = report.phase == TouchPhase::Began;
    if (touch == now.touches.end()) {
      if (isNew && !waits)
        now.touches.push_back(
            {report.id, TouchPhase::Began, report.position, {}, report.time.value_or(frame)});
      else if (waits)
        wait(report);
      continue;  // anything else belongs to a touch that was cancelled
    }
    // The end of the finger's last touch got lost, perhaps because it was outside the window.
    if (isNew && !waits && touch->phase == TouchPhase::Stationary) touch->phase = TouchPhase::Cancelled;
    // Once one report of a finger waits, its later ones must too, to keep their order. A touch
    // that began in this frame stays Began until the next, and one that is over must be removed
    // before its finger begins again.
    if (waits || isNew || touch->phase == TouchPhase::Began || touch->IsOver()) {
      wait(report);
      continue;
    }
    const double time = std::max(touch->time, report.time.value_or(frame));
    // A frame's first move only sets Moved; the next one saves the place it leaves. Moves at 1.00
    // s and 1.01 s leave one waypoint, at 1.00 s. Equal times leave none.
    if (touch->phase == TouchPhase::Moved && time > touch->time)
      now.waypoints.push_back({touch->id, touch->position, touch->time});
    touch->phase = report.phase;
    touch->delta += report.position - touch->position;
    touch->position = report.position;
    touch->time = time;
  }
  now.reports.resize(left);
}

}  // namespace

void Input::Advance() {
  // Devices report during this call, so it comes first: otherwise their input would show a frame
  // later.
  Polling();
  Gamepad::Advance();
  State& now = Now();
  ShowTouches();
  now.strokes.swap(now.newStrokes);
  now.newStrokes.clear();
  now.pressed = std::exchange(now.newPressed, {});
  now.released = std::exchange(now.newReleased, {});
  now.wheel = std::exchange(now.newWheel, {});
}

void Input::Start() {
  // Being static, it registers Advance once, however often Start is called.
  static const core::Connection step = core::Frame::Add(core::Phase::Input, "touches and keys", Advance);
}

std::span<const Touch> Input::Touches() { return Now().touches; }
std::span<const Waypoint> Input::Waypoints() { return Now().waypoints; }
std::span<const Stroke> Input::Strokes() { return Now().strokes; }
bool Input::WasPressed(Key key) { return Now().pressed[Index(key)]; }
bool Input::IsDown(Key key) { return Now().down[Index(key)]; }
bool Input::WasReleased(Key key) { return Now().released[Index(key)]; }
Vector2 Input::Wheel() { return Now().wheel; }
Vector2 Input::WheelPosition() { return Now().wheelPosition; }
Vector2 Input::PointerPosition() { return Now().pointer; }
Vector2 Input::ScreenSize() { return Now().screen; }
float Input::Dpi() { return Now().dpi; }
float Input::KeyboardHeight() { return Now().keyboard; }

void Input::ReportTouch(int id, TouchPhase phase, Vector2 position, std::optional<double> age) {
  Now().reports.push_back({id, phase, position});
  // Turned into a point in time now, as the report may wait for several frames.
  if (age) Now().reports.back().time = core::Time::UnscaledNow() - *age;
  Now().pointer = position;
}

void Input::ReportPointer(Vector2 position) { Now().pointer = position; }

void Input::ReportKey(Key key, bool isDown) {
  State& now = Now();
  if (isDown) {
    // A repeat of a held key adds a stroke but no press.
    if (!now.down[Index(key)]) now.newPressed.set(Index(key));
    now.newStrokes.push_back({key, 0});
  } else if (now.down[Index(key)]) {
    now.newReleased.set(Index(key));
  }
  now.down.set(Index(key), isDown);
}

void Input::ReportText(std::string_view text) {
  while (!text.empty()) Now().newStrokes.push_back({Key::None, core::utf8::Take(text)});
}

void Input::ReportWheel(Vector2 notches, Vector2 position) {
  Now().newWheel += notches;
  Now().wheelPosition = position;
}

void Input::ReportScreen(Vector2 size, float dpi) {
  Now().screen = size;
  // A density of 0 or less falls back to the default of 460.
  Now().dpi = dpi > 0 ? dpi : State{}.dpi;
  ScreenChanged.Raise();
}
void Input::ReportKeyboardHeight(float pixels) { Now().keyboard = pixels; }

void Input::Forget() {
  State& now = Now();
  // Reports that still wait could hold the cancellations back.
  now.reports.clear();
  for (const Touch& touch : now.touches) ReportTouch(touch.id, TouchPhase::Cancelled, touch.position);
  // Adds nothing to newReleased, so WasReleased does not tell of these keys, and ReportKey ignores
  // a release that comes later.
  now.down.reset();
}

void Input::Reset() {
  Now() = {};
  Gamepad::ReportConnected(false);
}

}  // namespace input
