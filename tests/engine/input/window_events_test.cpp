#include "engine/input/window_events.h"

#include <SDL2/SDL.h>

#include "engine/core/application.h"
#include "engine/core/engine_test.h"
#include "engine/core/time.h"
#include "engine/input/gamepad.h"
#include "engine/input/input.h"

namespace input {
namespace {

using core::Vector2;

struct WindowEvents : core::EngineTest {
  core::Connection listening;
  WindowEvents() {
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    Input::Reset();
    Input::ReportScreen({400, 800}, 160);
    listening = ListenToWindow();
  }
  ~WindowEvents() override {
    listening.Disconnect();
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
  }
  static void Finger(uint32_t type, SDL_FingerID finger, float x, float y) {
    SDL_Event event{};
    event.tfinger.type = type;
    event.tfinger.fingerId = finger;
    event.tfinger.x = x;
    event.tfinger.y = y;
    SDL_PushEvent(&event);
  }
  static void Mouse(uint32_t type, uint8_t button, int x, int y, uint32_t device = 0) {
    SDL_Event event{};
    event.button.type = type;
    event.button.which = device;
    event.button.button = button;
    event.button.x = x;
    event.button.y = y;
    SDL_PushEvent(&event);
  }
};

TEST_F(WindowEvents, FingersAndTheMouseBecomeTouchesFromTheLowerLeft) {
  Finger(SDL_FINGERDOWN, 7001, 0.5f, 0.25f);
  Finger(SDL_FINGERDOWN, 7002, 0, 1);
  Mouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 10, 20);
  Mouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 10, 20, SDL_TOUCH_MOUSEID);  // SDL's mouse event for a touch
  core::Frame::Step();
  ASSERT_EQ(Input::Touches().size(), 3u);
  EXPECT_EQ(Input::Touches()[0].position, Vector2(200, 600));
  EXPECT_EQ(Input::Touches()[1].position, Vector2(0, 0));
  EXPECT_EQ(Input::Touches()[2].position, Vector2(10, 780));

  Finger(SDL_FINGERUP, 7001, 0.5f, 0.25f);
  core::Frame::Step(0.01, 2);
  Finger(SDL_FINGERDOWN, 7003, 1, 1);  // gets the id of the finger that was lifted
  core::Frame::Step();
  std::vector<int> ids;
  for (const Touch& touch : Input::Touches()) ids.push_back(touch.id);
  EXPECT_EQ(ids, (std::vector<int>{2, 0, 1}));
}

// Late frames must not make a swipe seem slower or faster.
TEST_F(WindowEvents, TouchesKnowWhenTheyHappened) {
  const auto finger = [](uint32_t type, float y, uint32_t age) {
    SDL_Event event{};
    event.tfinger.type = type;
    event.tfinger.timestamp = SDL_GetTicks() - age;
    event.tfinger.y = y;
    SDL_PeepEvents(&event, 1, SDL_ADDEVENT, 0, 0);  // unlike SDL_PushEvent it leaves the time
  };
  finger(SDL_FINGERDOWN, 1, 700);
  finger(SDL_FINGERMOTION, 0.5f, 500);
  finger(SDL_FINGERUP, 0, 100);
  core::Frame::Step(1);
  const double began = Input::Touches()[0].time;
  EXPECT_NEAR(began, core::Time::UnscaledNow() - 0.7, 0.05);
  core::Frame::Step(1);
  EXPECT_NEAR(Input::Touches()[0].time - began, 0.6, 0.05);

  core::Frame::Step();
  finger(SDL_FINGERDOWN, 1, 20'000);  // a time from another clock
  core::Frame::Step();
  EXPECT_EQ(Input::Touches()[0].time, core::Time::UnscaledNow());
}

TEST_F(WindowEvents, OneFingerAtATimeCountsWhereSeveralAreOff) {
  AllowsMultiTouch = false;
  const auto touches = [] {
    core::Frame::Step(0.01, 2);
    std::vector<Vector2> places;
    for (const Touch& touch : Input::Touches()) places.push_back(touch.position);
    return places;
  };
  Finger(SDL_FINGERDOWN, 1, 0, 1);
  Finger(SDL_FINGERDOWN, 2, 1, 1);
  Finger(SDL_FINGERMOTION, 2, 1, 0.5f);
  EXPECT_EQ(touches(), std::vector{Vector2(0, 0)});
  Finger(SDL_FINGERUP, 1, 0, 1);
  Finger(SDL_FINGERMOTION, 2, 1, 0.25f);  // the second finger still doesn't count
  core::Frame::Step();
  EXPECT_TRUE(touches().empty());
  Finger(SDL_FINGERDOWN, 3, 1, 0);
  EXPECT_EQ(touches(), std::vector{Vector2(400, 800)});

  SDL_Event event{};  // The finger is lifted outside the window, which only loses the focus.
  event.window.type = SDL_WINDOWEVENT;
  event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  SDL_PushEvent(&event);
  core::Frame::Step(0.01, 2);
  Finger(SDL_FINGERDOWN, 4, 0.5f, 1);
  EXPECT_EQ(touches(), std::vector{Vector2(200, 0)});
  core::Application::SetFocused(true);
  AllowsMultiTouch = true;
}

TEST_F(WindowEvents, KeysTypingAndLostFocusArrive) {
  SDL_Event event{};
  event.key.type = SDL_KEYDOWN;
  event.key.keysym.sym = SDLK_ESCAPE;
  SDL_PushEvent(&event);
  event = {};
  event.text.type = SDL_TEXTINPUT;
  std::strcpy(event.text.text, "ñ");
  SDL_PushEvent(&event);
  Finger(SDL_FINGERDOWN, 1, 0, 0);
  core::Frame::Step();
  EXPECT_TRUE(Input::WasPressed(Key::Back));
  ASSERT_EQ(Input::Strokes().size(), 2u);
  EXPECT_EQ(Input::Strokes()[1].character, U'ñ');

  event = {};
  event.window.type = SDL_WINDOWEVENT;
  event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  SDL_PushEvent(&event);
  core::Frame::Step();
  EXPECT_FALSE(core::Application::IsFocused());
  EXPECT_FALSE(Input::IsDown(Key::Back));
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Cancelled);
  core::Application::SetFocused(true);
}

TEST_F(WindowEvents, AMinimisedProgramStandsStill) {
  const auto push = [](SDL_WindowEventID what) {
    SDL_Event event{};
    event.window.type = SDL_WINDOWEVENT;
    event.window.event = what;
    SDL_PushEvent(&event);
  };
  std::thread player;
  const core::Connection hidden = core::Application::PauseChanged.Add([&](bool isPaused) {
    if (isPaused)
      player = std::thread([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        push(SDL_WINDOWEVENT_RESTORED);
      });
  });
  push(SDL_WINDOWEVENT_MINIMIZED);
  core::Frame::Step();
  EXPECT_FALSE(core::Application::IsPaused());
  player.join();
}

TEST_F(WindowEvents, TextFieldsGetWhatThePlayerPastes) {
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
  ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0) << SDL_GetError();
  SDL_SetClipboardText("né");
  const auto paste = [] {
    SDL_Event event{};
    event.key.type = SDL_KEYDOWN;
    event.key.keysym.sym = SDLK_v;
    event.key.keysym.mod = KMOD_LCTRL;
    SDL_PushEvent(&event);
    core::Frame::Step();
    std::u32string text;
    for (const Stroke& stroke : Input::Strokes())
      if (stroke.character) text += stroke.character;
    return text;
  };
  Input::KeyboardRequested(true);
  EXPECT_EQ(paste(), U"né");
  Input::KeyboardRequested(false);
  EXPECT_EQ(paste(), U"");
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

TEST_F(WindowEvents, TheGamepadInUseIsHeardAndShaken) {
  struct Virtual {
    SDL_Joystick* joystick;
    int index;
    uint16_t low = 0;
    explicit Virtual(const char* name) {
      SDL_VirtualJoystickDesc description{};
      description.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
      description.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
      description.naxes = SDL_CONTROLLER_AXIS_MAX;
      description.nbuttons = SDL_CONTROLLER_BUTTON_MAX;
      description.name = name;
      description.userdata = this;
      description.Rumble = [](void* self, uint16_t low, uint16_t) {
        static_cast<Virtual*>(self)->low = low;
        return 0;
      };
      index = SDL_JoystickAttachVirtualEx(&description);
      joystick = SDL_JoystickOpen(index);
    }
  };
  EXPECT_FALSE(Gamepad::Current());
  Virtual first("first"), second("second");
  ASSERT_TRUE(first.joystick && second.joystick) << SDL_GetError();
  core::Frame::Step();
  ASSERT_TRUE(Gamepad::Current());

  SDL_JoystickSetVirtualAxis(first.joystick, SDL_CONTROLLER_AXIS_LEFTY, -32768);
  SDL_JoystickSetVirtualButton(first.joystick, SDL_CONTROLLER_BUTTON_A, 1);
  core::Frame::Step();
  EXPECT_TRUE(Gamepad::Current()->WasPressed(GamepadButton::South));
  EXPECT_NEAR(Gamepad::Current()->LeftStick().y, 1, 0.001f);  // up

  SDL_JoystickSetVirtualButton(second.joystick, SDL_CONTROLLER_BUTTON_B, 1);
  core::Frame::Step();
  EXPECT_FALSE(Gamepad::Current()->IsDown(GamepadButton::South));
  EXPECT_TRUE(Gamepad::Current()->IsDown(GamepadButton::East));
  Gamepad::Rumble(0.5f, 0, 1);
  EXPECT_EQ(first.low, 0);
  EXPECT_EQ(second.low, 32767);

  SDL_JoystickClose(second.joystick);
  SDL_JoystickDetachVirtual(second.index);
  core::Frame::Step();
  EXPECT_TRUE(Gamepad::Current());  // the other gamepad
  SDL_JoystickClose(first.joystick);
  SDL_JoystickDetachVirtual(first.index);
  core::Frame::Step();
  EXPECT_FALSE(Gamepad::Current());
}

}  // namespace
}  // namespace input
