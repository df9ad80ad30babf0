#include "engine/input/window_events.h"

#include <SDL2/SDL.h>

#include "engine/core/application.h"
#include "engine/input/gamepads.h"
#include "engine/input/input.h"
#include "engine/input/x11_mouse.h"

namespace input {
namespace {

using core::Application;
using core::Vector2;

constexpr int Mouse = 0;

Key KeyOf(SDL_Keycode code) {
  if (code >= SDLK_a && code <= SDLK_z) return Key(int(Key::A) + code - SDLK_a);
  if (code >= SDLK_0 && code <= SDLK_9) return Key(int(Key::Digit0) + code - SDLK_0);
  if (code >= SDLK_F1 && code <= SDLK_F12) return Key(int(Key::F1) + code - SDLK_F1);
  switch (code) {
    case SDLK_RETURN: return Key::Return;
    case SDLK_KP_ENTER: return Key::KeypadEnter;
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Back;
    case SDLK_BACKSPACE: return Key::Backspace;
    case SDLK_DELETE: return Key::Delete;
    case SDLK_TAB: return Key::Tab;
    case SDLK_SPACE: return Key::Space;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    case SDLK_PAGEUP: return Key::PageUp;
    case SDLK_PAGEDOWN: return Key::PageDown;
    case SDLK_MENU:
    case SDLK_APPLICATION: return Key::Menu;
    default: return Key::None;
  }
}

struct Window {
  Gamepads gamepads;
  std::vector<SDL_FingerID> fingers;  // the index is the touch's id, less one; -1: free
  bool isHidden = false;
  // Age of the next mouse event, in seconds. X11 reports it before SDL reports the event.
  std::optional<double> mouseAge;
  uint32_t polledAt = 0;  // in SDL's milliseconds
  core::Connection polling = Input::Polling.Add([this] { Poll(); });
  core::Connection keyboard =
      Input::KeyboardRequested.Add([](bool wanted) { wanted ? SDL_StartTextInput() : SDL_StopTextInput(); });
  core::Connection copying =
      Input::TextCopied.Add([](const std::string& text) { SDL_SetClipboardText(text.c_str()); });

  static void Measure(Uint32 window) {
    SDL_Window* found = SDL_GetWindowFromID(window);
    if (!found) return;
    int width = 0, height = 0;
    SDL_GetWindowSize(found, &width, &height);
    // Reports the density of a phone that is as high as the window. So a swipe over half the window counts
    // like one over half a phone.
    if (width > 0 && height > 0)
      Input::ReportScreen({float(width), float(height)}, 460 * float(height) / 2436);
  }

  int IdOf(SDL_FingerID finger, bool isNew) {
    auto place = std::ranges::find(fingers, finger);
    if (place == fingers.end() && isNew) {
      place = std::ranges::find(fingers, -1);
      if (place == fingers.end()) place = fingers.insert(place, finger);
      *place = finger;
    }
    return place == fingers.end() ? -1 : int(place - fingers.begin()) + 1;
  }

  bool IsTouched() const {
    return std::ranges::any_of(fingers, [](SDL_FingerID finger) { return finger != -1; });
  }

  // Returns how many seconds ago an event happened, or nullopt if that is unknown. Only events that reached
  // SDL before this poll have a true timestamp: SDL has fetched the others just now.
  std::optional<double> AgeOf(const SDL_Event& event) const {
    constexpr double oldest = 10;  // seconds; beyond that, the clocks must differ
    const auto waited = static_cast<int32_t>(polledAt - event.common.timestamp);
    const std::optional<double> age = mouseAge     ? mouseAge
                                      : waited > 0 ? std::optional(waited / 1000.0)
                                                   : std::nullopt;
    return age <= oldest ? age : std::nullopt;
  }

  void Finger(const SDL_Event& told, TouchPhase phase) {
    const SDL_TouchFingerEvent& event = told.tfinger;
    if (phase == TouchPhase::Began && !AllowsMultiTouch && IsTouched()) return;
    const int id = IdOf(event.fingerId, phase == TouchPhase::Began);
    if (id < 0) return;
    const Vector2 screen = Input::ScreenSize();
    Input::ReportTouch(id, phase, {event.x * screen.x, (1 - event.y) * screen.y}, AgeOf(told));
    if (phase == TouchPhase::Ended) fingers[size_t(id) - 1] = -1;
  }

  // Pastes only into a text field that takes input: nothing else may learn what the player has copied.
  static void Paste(const SDL_Keysym& key) {
    if (key.sym != SDLK_v || !(key.mod & (KMOD_CTRL | KMOD_GUI)) || !SDL_IsTextInputActive()) return;
    const std::unique_ptr<char, decltype(&SDL_free)> copied(SDL_GetClipboardText(), SDL_free);
    if (copied) Input::ReportText(copied.get());
  }

  // While the window is hidden, the program stands still until an event arrives.
  bool WaitWhileHidden(SDL_Event& event) const {
    while (isHidden && !Application::IsQuitting())
      if (SDL_WaitEventTimeout(&event, 100)) return true;
    return false;
  }

  void Poll() {
    const auto fromTop = [](int x, int y) { return Vector2{float(x), Input::ScreenSize().y - float(y)}; };
    SDL_Event event;
    polledAt = SDL_GetTicks();
    mouseAge.reset();
    while (SDL_PollEvent(&event) || WaitWhileHidden(event)) switch (event.type) {
        case SDL_QUIT: Application::Quit(); break;
        case SDL_WINDOWEVENT: OnWindow(event.window); break;
        case SDL_SYSWMEVENT: mouseAge = AgeOfMouseEvent(*event.syswm.msg); break;
        case SDL_FINGERDOWN: Finger(event, TouchPhase::Began); break;
        case SDL_FINGERMOTION: Finger(event, TouchPhase::Moved); break;
        case SDL_FINGERUP: Finger(event, TouchPhase::Ended); break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
          if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
            Input::ReportTouch(Mouse,
                               event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::Began : TouchPhase::Ended,
                               fromTop(event.button.x, event.button.y), AgeOf(event));
          break;
        case SDL_MOUSEMOTION:
          if (event.motion.which == SDL_TOUCH_MOUSEID) break;
          if (event.motion.state & SDL_BUTTON_LMASK)
            Input::ReportTouch(Mouse, TouchPhase::Moved, fromTop(event.motion.x, event.motion.y),
                               AgeOf(event));
          else
            Input::ReportPointer(fromTop(event.motion.x, event.motion.y));
          break;
        case SDL_MOUSEWHEEL: {
          int x = 0, y = 0;
          SDL_GetMouseState(&x, &y);
          Input::ReportWheel({event.wheel.preciseX, event.wheel.preciseY}, fromTop(x, y));
          break;
        }
        case SDL_KEYDOWN:
        case SDL_KEYUP:
          if (const Key key = KeyOf(event.key.keysym.sym); key != Key::None)
            Input::ReportKey(key, event.type == SDL_KEYDOWN);
          if (event.type == SDL_KEYDOWN) Paste(event.key.keysym);
          break;
        case SDL_TEXTINPUT: Input::ReportText(event.text.text); break;
        case SDL_APP_LOWMEMORY: Application::LowMemory(); break;
        default: gamepads.OnEvent(event); break;
      }
  }

  void OnWindow(const SDL_WindowEvent& event) {
    switch (event.event) {
      case SDL_WINDOWEVENT_SHOWN:
      case SDL_WINDOWEVENT_SIZE_CHANGED: Measure(event.windowID); break;
      case SDL_WINDOWEVENT_FOCUS_GAINED: Application::SetFocused(true); break;
      case SDL_WINDOWEVENT_FOCUS_LOST:
        Input::Forget();
        fingers.clear();  // their ends may never be reported
        Application::SetFocused(false);
        break;
      case SDL_WINDOWEVENT_MINIMIZED:
      case SDL_WINDOWEVENT_RESTORED:
        isHidden = event.event == SDL_WINDOWEVENT_MINIMIZED;
        Application::SetPaused(isHidden);
        break;
      default: break;
    }
  }
};

struct Listening : core::Connection::Link {
  std::unique_ptr<Window> window = std::make_unique<Window>();
  void Disconnect() override { window.reset(); }
};

}  // namespace

core::Connection ListenToWindow() {
  Input::Start();
  // Measured now, as code that runs before the first frame already asks for the size.
  Window::Measure(SDL_GetWindowID(SDL_GL_GetCurrentWindow()));
  SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);  // only these events tell when the mouse did something
  return core::Connection(std::make_shared<Listening>());
}

std::vector<int32_t> RefreshRates() {
  std::vector<int32_t> rates;
  SDL_DisplayMode mode;
  for (int i = 0; i < SDL_GetNumDisplayModes(0); ++i)
    if (SDL_GetDisplayMode(0, i, &mode) == 0) rates.push_back(mode.refresh_rate);
  return rates;
}

}  // namespace input
