/*
 * Turns SDL's controller events into reports to Gamepad, which knows just one gamepad. Opened
 * controllers are kept in _opened, and _current points to the one in use or is null. OnEvent
 * changes it through Use when a button goes down on another or the current one is unplugged, and
 * passes on input from the current one alone. Rumble requests travel the other way, from Gamepad's
 * event to the controller.
 */
#include "engine/input/gamepads.h"

#include <SDL2/SDL.h>

#include "engine/core/vector.h"
#include "engine/input/gamepad.h"

namespace input {

struct Gamepads::Opened {
  SDL_GameController* controller;
  // Button, axis and removal events carry this id, whereas the event that adds a controller
  // carries a device index.
  SDL_JoystickID id;
  explicit Opened(SDL_GameController* opened)
      : controller(opened), id(SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(opened))) {}
  ~Opened() { SDL_GameControllerClose(controller); }
};

namespace {

// The triggers are missing here because SDL reports them as axes.
std::optional<GamepadButton> ButtonOf(uint8_t button) {
  switch (button) {
    case SDL_CONTROLLER_BUTTON_A: return GamepadButton::South;
    case SDL_CONTROLLER_BUTTON_B: return GamepadButton::East;
    case SDL_CONTROLLER_BUTTON_X: return GamepadButton::West;
    case SDL_CONTROLLER_BUTTON_Y: return GamepadButton::North;
    case SDL_CONTROLLER_BUTTON_LEFTSHOULDER: return GamepadButton::LeftShoulder;
    case SDL_CONTROLLER_BUTTON_RIGHTSHOULDER: return GamepadButton::RightShoulder;
    case SDL_CONTROLLER_BUTTON_LEFTSTICK: return GamepadButton::LeftStick;
    case SDL_CONTROLLER_BUTTON_RIGHTSTICK: return GamepadButton::RightStick;
    case SDL_CONTROLLER_BUTTON_BACK: return GamepadButton::Select;
    case SDL_CONTROLLER_BUTTON_START: return GamepadButton::Start;
    case SDL_CONTROLLER_BUTTON_DPAD_UP: return GamepadButton::Up;
    case SDL_CONTROLLER_BUTTON_DPAD_DOWN: return GamepadButton::Down;
    case SDL_CONTROLLER_BUTTON_DPAD_LEFT: return GamepadButton::Left;
    case SDL_CONTROLLER_BUTTON_DPAD_RIGHT: return GamepadButton::Right;
    default: return {};
  }
}

}  // namespace

Gamepads::Gamepads() {
  SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);  // otherwise SDL finds no gamepads
  _rumble = Gamepad::Rumble.Add([this](float low, float high, float seconds) {
    // Clamping keeps the conversion within 16 bits: 0.5 gives 32767, and 3 gives 65535 like 1.
    const auto strength = [](float share) { return uint16_t(core::Clamp(share, 0, 1) * 65535); };
    if (_current)
      SDL_GameControllerRumble(_current->controller, strength(low), strength(high),
                               uint32_t(core::Clamp(seconds, 0, 60) * 1000));
  });
}

Gamepads::~Gamepads() {
  Gamepad::ReportConnected(false);
  // Controllers must close before the subsystem quits, and the members' own destructors run only
  // after this body.
  _opened.clear();
  SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

void Gamepads::Use(int32_t id) {
  // Going on would clear the buttons held on this gamepad, as ReportConnected resets them.
  if (_current && _current->id == id) return;
  const auto found = std::ranges::find(_opened, id, [](const auto& opened) { return opened->id; });
  _current = found == _opened.end() ? nullptr : found->get();
  Gamepad::ReportConnected(_current != nullptr);
}

void Gamepads::ReportAxes() const {
  const auto axis = [&](SDL_GameControllerAxis which) {
    // SDL's axes run from -32768 to 32767, so the lowest value would come out slightly below -1.
    return std::max(-1.f, float(SDL_GameControllerGetAxis(_current->controller, which)) / 32767);
  };
  // SDL counts y downwards, Gamepad upwards.
  Gamepad::ReportSticks({axis(SDL_CONTROLLER_AXIS_LEFTX), -axis(SDL_CONTROLLER_AXIS_LEFTY)},
                        {axis(SDL_CONTROLLER_AXIS_RIGHTX), -axis(SDL_CONTROLLER_AXIS_RIGHTY)});
  Gamepad::ReportTriggers(axis(SDL_CONTROLLER_AXIS_TRIGGERLEFT), axis(SDL_CONTROLLER_AXIS_TRIGGERRIGHT));
}

void Gamepads::OnEvent(const SDL_Event& event) {
  switch (event.type) {
    case SDL_CONTROLLERDEVICEADDED:
      if (SDL_GameController* opened = SDL_GameControllerOpen(event.cdevice.which)) {
        _opened.push_back(std::make_unique<Opened>(opened));
        if (!_current) Use(_opened.back()->id);
      }
      break;
    case SDL_CONTROLLERDEVICEREMOVED: {
      const bool wasCurrent = _current && _current->id == event.cdevice.which;
      // Must precede the erase, which destroys what _current points to: Use would read its id
      // afterwards.
      if (wasCurrent) _current = nullptr;
      std::erase_if(_opened, [&](const auto& opened) { return opened->id == event.cdevice.which; });
      // No controller has the id -1, so Use then finds none and reports a disconnection.
      if (wasCurrent) Use(_opened.empty() ? -1 : _opened.back()->id);
      break;
    }
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      // Comes before the report, as a switch clears Gamepad's state and would swallow this press.
      if (event.type == SDL_CONTROLLERBUTTONDOWN) Use(event.cbutton.which);
      if (const auto button = ButtonOf(event.cbutton.button);
          button && _current && _current->id == event.cbutton.which)
        Gamepad::ReportButton(*button, event.type == SDL_CONTROLLERBUTTONDOWN);
      break;
    case SDL_CONTROLLERAXISMOTION:
      if (_current && _current->id == event.caxis.which) ReportAxes();
      break;
    default: break;
  }
}

}  // namespace input
