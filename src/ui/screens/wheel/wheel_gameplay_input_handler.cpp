/*
 * Turns swipes over the wheel into a single serve and draws their trail on the court. Create puts
 * the handler and a gesture recognizer on the object of the wheel's animations. Each Update then
 * empties the recognizer, and ConsumeInputs draws the trail and tests a touch when it ends. The
 * flag _inputsEnabled joins the parts: the end of the intro rotation sets it, and the first serve
 * clears it before the animation starts and ServeInput is raised.
 */
#include "ui/screens/wheel/wheel_gameplay_input_handler.h"

#include "engine/core/folders.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/swipe_time_gameplay_parameters.h"
#include "presentation/input/swipe_trail.h"

namespace ui {

using core::Vector2;
using match::TouchPhase;

// Reads the swipe parameters of matches, so that gamepad swipes have the same length here.
static std::shared_ptr<match::SwipeTimeGameplayParameters> SwipesByGamepad(
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration) {
  const char* const name = "strokes.json";
  const match::ContentReader strokes(json::ParseFile(core::Folders::Content() / "gameplay" / name), name);
  return std::make_shared<match::SwipeTimeGameplayParameters>(strokes.At("swipe"), std::move(configuration));
}

WheelGameplayInputHandler& WheelGameplayInputHandler::Create(
    AceWheelAnimations& animations,
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration) {
  core::SceneObject& object = animations.GetObject();
  auto& handler = object.Add<WheelGameplayInputHandler>();
  handler._aceWheelAnimations = &animations;
  handler._gestureRecognizer = &object.Add<presentation::GestureRecognizer>();
  handler._gestureRecognizer->SetSwipeParameters(SwipesByGamepad(std::move(configuration)));
  auto& trail = core::SceneObject::Create("SwipeLineTrail").Add<presentation::SwipeLineTrail>();
  trail.GetTransform().SetParent(&object.GetTransform());  // keeps its place in the world, on the court
  trail.SetCamera(*animations.Stage().Camera);
  trail.SetGradient(core::Gradient({{0, core::Color::White}, {1, theme::Tone::Gold.light}}, {}));
  handler._swipeLineTrail = &trail;
  animations.IntroRotationCompleted.Add<&WheelGameplayInputHandler::EnableInputs>(&handler);
  return handler;
}

// Until this is called both limits are 0, and a swipe of any length that goes upwards at all
// counts as a serve.
void WheelGameplayInputHandler::SetSwipeConfigurations(float wheelMinSwipeAngle, float wheelMinSwipeUnits) {
  _wheelMinSwipeAngle = wheelMinSwipeAngle;
  _wheelMinSwipeUnits = wheelMinSwipeUnits;
}

void WheelGameplayInputHandler::EnableInputs() { _inputsEnabled = true; }

// Swipes before the inputs are enabled are discarded.
void WheelGameplayInputHandler::Update() {
  // Set anew in each Update, since a popup may come or go at any time. After a serve
  // _inputsEnabled is false, so the next Update lifts the suppression as well.
  presentation::GestureRecognizer::SetCursorSuppressed(_inputsEnabled && !IsCovered());
  for (auto inputs = _gestureRecognizer->Consume(); !inputs.empty(); inputs = _gestureRecognizer->Consume()) {
    // ConsumeInputs needs Began before Ended, or it would let go of the trail before showing it.
    std::ranges::reverse(inputs);  // Consume returns the newest first
    // The flag is tested per batch. If a serve clears it midway, the rest of the batch still moves
    // the trail, but OnServeInput ignores further serves.
    if (_inputsEnabled) ConsumeInputs(inputs);
  }
}

void WheelGameplayInputHandler::ConsumeInputs(const std::vector<match::RawInput>& inputs) {
  for (const match::RawInput& input : inputs) {
    if (input.Phase == TouchPhase::Began) {
      _swipeLineTrail->Show();
      _swipeLineTrail->Touch();
    }
    if (input.Phase == TouchPhase::Began || input.Phase == TouchPhase::Moved) ShowTrail(input);
    if (input.Phase != TouchPhase::Ended) continue;
    if (IsServe(input.StartPosition, input.Position)) OnServeInput();
    _swipeLineTrail->Untouch();
  }
}

// Shows the trail on the ground, and ends it in front of the button.
void WheelGameplayInputHandler::ShowTrail(const match::RawInput& input) {
  const core::Vector3 foot{0, 0, WheelStage::Button.z - 0.6f};
  // The viewport's y is a share of the screen's height, so 0.4 on a screen 1000 pixels high gives
  // 400, and a touch at 700 is drawn at 400. IsServe gets the positions without this limit.
  const float highest = _aceWheelAnimations->Stage()
                            .Camera->WorldToViewport(_aceWheelAnimations->GetTransform().ToWorld(foot))
                            .y *
                        input::Input::ScreenSize().y;
  const auto onGround = [&](Vector2 touch) { return Vector2{touch.x, std::min(touch.y, highest)}; };
  _swipeLineTrail->SetSwipePosition(onGround(input.Position), onGround(input.StartPosition));
}

bool WheelGameplayInputHandler::IsServe(Vector2 start, Vector2 end) const {
  const Vector2 way = end - start;
  const float length = way.Magnitude();
  // A tap has no length and is turned down before the division. A swipe by (30, 40) is 50 long
  // with a cosine of 0.8: it passes limits of 0.7 and 50, but not an angle limit of 0.8, which has
  // to be exceeded.
  return length > 0 && way.y / length > _wheelMinSwipeAngle && length >= _wheelMinSwipeUnits;
}

void WheelGameplayInputHandler::OnServeInput() {
  // Reads and clears the flag in one step, so a second call does nothing.
  if (!std::exchange(_inputsEnabled, false)) return;
  _aceWheelAnimations->StartServe();
  ServeInput();
}

}  // namespace ui
