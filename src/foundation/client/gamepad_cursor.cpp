/*
 * Turns gamepad input into touches and wheel movements. At each input poll, the cursor takes a
 * sample of the gamepad and the real pointers, lets GamepadCursorState work out the new state, and
 * reports the changes under its own touch id. Drawing only reads that state. A single instance
 * lives from CreateInstance to End, attached to the screen for that time.
 */
#include "foundation/client/gamepad_cursor.h"

#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/drawing.h"
#include "engine/ui/painter.h"
#include "engine/ui/scroll_view.h"
#include "foundation/client/gamepad_input.h"

namespace foundation {
namespace {

using core::Vector2;
using input::Input;
using input::TouchPhase;

constexpr std::string_view kNormal = "GamepadCursor/PointerNormal", kPressed = "GamepadCursor/PointerPressed";

std::shared_ptr<ui::Sprite> MakeArrow(core::Color inside) {
  auto arrow = std::make_shared<ui::Sprite>(Vector2{64, 80}, [inside](ui::Drawing& drawing) {
    drawing.PaintAndLine("M-24 -32L-24 22L-10 10L0 32L12 26L3 6L22 4Z", inside, 6, core::Color::Black);
  });
  // The path is drawn around the centre with y downwards, so its tip at −24, −32 lies 32 − 24 = 8
  // from the left and 40 + 32 = 72 from the bottom.
  arrow->pivot = {8 / 64.f, 72 / 80.f};  // the arrow's tip
  return arrow;
}

class Cursor final : public render::Layer {
 public:
  Cursor() {
    ui::Sprites::Provide(std::string(kNormal), [] { return MakeArrow(core::Color::White); });
    ui::Sprites::Provide(std::string(kPressed), [] { return MakeArrow({1, 0.85f, 0.3f}); });
    render::Screen::Attach(*this);
  }
  ~Cursor() {
    // Ends a click that is still held; otherwise widgets would wait for a release that never
    // comes.
    if (state.IsDown) Input::ReportTouch(GamepadCursor::TouchId, TouchPhase::Cancelled, state.Position);
    render::Screen::Detach(*this);
  }

  GamepadCursorState state;

 private:
  void Poll() {
    const float seconds = core::Time::UnscaledDelta();
    const Vector2 before = state.Position;
    state.Step(TakeSample(), seconds, Input::ScreenSize());
    // Movement is reported only while the button is down, as a touch has no hovering. A press or
    // release goes before movement and carries the new position.
    if (state.WentDown || state.WentUp || (state.IsDown && state.Position != before)) {
      const TouchPhase phase = state.WentDown ? TouchPhase::Began
                               : state.WentUp ? TouchPhase::Ended
                                              : TouchPhase::Moved;
      Input::ReportTouch(GamepadCursor::TouchId, phase, state.Position);
      // Without this, the next sample would take the jump for mouse movement and could end the
      // cursor's use.
      _lastMouse = Input::PointerPosition();  // our own touch has moved the pointer, not a mouse
    }
    // The time is capped as it is for the cursor's movement, so a long frame doesn't scroll far at
    // once.
    if (state.Scroll.SqrMagnitude() > 1e-10f) Scroll(std::min(seconds, GamepadCursorState::MaxDeltaTime));
  }

  GamepadCursorState::Sample TakeSample() {
    constexpr float kMoved = 2;  // pixels; smaller movements come from a shaking table
    GamepadCursorState::Sample sample;
    const Vector2 mouse = Input::PointerPosition();
    // The cursor's own touch is among the touches while it clicks and mustn't count as a finger.
    const bool isTouched = std::ranges::any_of(
        Input::Touches(), [](const input::Touch& touch) { return touch.id != GamepadCursor::TouchId; });
    sample.RealPointerUsed = isTouched || (mouse - _lastMouse).SqrMagnitude() > kMoved * kMoved;
    _lastMouse = mouse;
    // Without a gamepad the sample has nothing pressed, so a click in progress is first released
    // and the cursor is reset in the next step.
    const input::Gamepad* gamepad = GamepadCursor::Suppressed ? nullptr : GamepadInput::Current();
    if (!gamepad) return sample;
    sample.Move = GamepadCursorState::ApplyDeadZone(gamepad->LeftStick());
    sample.Scroll = GamepadCursorState::ApplyDeadZone(gamepad->RightStick());
    sample.Pressed = gamepad->IsDown(input::GamepadButton::South);
    sample.HasGamepad = true;
    return sample;
  }

  // At full stick, scrolls one and a half screens a second.
  void Scroll(float seconds) {
    // On a canvas 1000 units high, a frame of 0.02 s gives 1000 × 1.5 × 0.02 = 30 units, which are
    // then divided into wheel steps.
    const float notches = ui::Canvas::ScreenSize().y * 1.5f * seconds / ui::ScrollView::WheelStep;
    Input::ReportWheel(state.Scroll * notches, state.Position);
  }

  float LayerDepth() const override { return std::numeric_limits<float>::max(); }
  void DrawLayer(render::RenderTarget& picture) override {
    const Vector2 screen = Input::ScreenSize();
    const auto sprite = state.IsVisible ? ui::Sprites::Find(state.IsDown ? kPressed : kNormal) : nullptr;
    if (!sprite) return;
    const float height = GamepadCursor::HeightPixels();
    const Vector2 size{height * sprite->Size().x / sprite->Size().y, height};
    // Puts the tip on the position: an arrow of 32 by 40 pixels starts 4 to the left and 36 below.
    const Vector2 corner = state.Position - core::Scale(sprite->pivot, size);
    _painter.Begin(picture, {0, 0, screen.x, screen.y});
    if (!_painter.IsRecording()) return;
    _painter.Draw(core::Rect{corner.x, corner.y, size.x, size.y}, *sprite);
    _painter.End();
  }

  Vector2 _lastMouse = Input::PointerPosition();
  ui::Painter _painter;
  // Declared last, so it is made after the members that Poll uses and destroyed before them.
  core::Connection _polling = Input::Polling.Add([this] { Poll(); });
};

std::unique_ptr<Cursor>& Instance() {
  static std::unique_ptr<Cursor> cursor;
  return cursor;
}

}  // namespace

void GamepadCursor::CreateInstance() {
  if (!Instance()) Instance() = std::make_unique<Cursor>();
}

void GamepadCursor::End() { Instance().reset(); }

const GamepadCursorState& GamepadCursor::State() {
  // Callers get this idle state before CreateInstance and after End, so they needn't check for a
  // cursor. A reference to a real cursor's state is valid only until End.
  static const GamepadCursorState none;
  return Instance() ? Instance()->state : none;
}

// A fifth of an inch, but at least 24 pixels: 160 DPI gives 32, while 96 DPI would give 19.2 and
// so gets 24.
float GamepadCursor::HeightPixels() { return std::max(24.f, Input::Dpi() * 0.2f); }

}  // namespace foundation
