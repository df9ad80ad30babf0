#include "presentation/hud/expressions/bubble_position_calculator.h"

#include "engine/render/camera.h"
#include "engine/ui/canvas.h"

namespace presentation {

using core::Quaternion;
using core::Vector2;
using core::Vector3;

namespace {

constexpr Vector2 kMiddle{0.5f, 0.5f}, kLowerRight{1, 0}, kUpperRight{1, 1};
constexpr core::Color kOpponentColor = core::Color::FromBytes(247, 101, 37);

}  // namespace

void WorldBubblePositionCalculator::Setup(render::Camera& camera, core::Transform& characterTransform,
                                          float height) {
  _camera = &camera;
  _characterTransform = &characterTransform;
  _height = height;
}

Vector2 WorldBubblePositionCalculator::PlaceAt(float height, float pixelsToTheRight) const {
  const Vector3 place = _characterTransform->Position();
  const Vector3 feet = _camera->WorldToScreen(place);
  const Vector3 head = _camera->WorldToScreen({place.x, _height, place.z});
  return Vector2{feet.x + pixelsToTheRight, feet.y + (head.y - feet.y) * height} * UnitsPerPixel();
}

float WorldBubblePositionCalculator::UnitsPerPixel() const {
  const Vector2 units = ui::Canvas::ScreenSize(), pixels = _camera->PixelSize();
  return std::max(units.x / pixels.x, units.y / pixels.y);
}

Vector2 WorldBubblePositionCalculator::ScreenSize() const { return _camera->PixelSize() * UnitsPerPixel(); }

float WorldBubblePositionCalculator::Distance() const {
  return _camera->WorldToScreen(_characterTransform->Position()).z;
}

EmojiBubbleSetup GameplayOpponentBubblePositionCalculator::GetEmojiBubbleSetup() const {
  EmojiBubbleSetup setup;
  setup.rootPivot = kLowerRight;
  setup.backgroundPivot = setup.backgroundAnchorMax = setup.backgroundAnchorMin = kLowerRight;
  setup.triangleRotation = Quaternion::Euler({0, 0, 45});
  setup.triangleAnchoredPosition = {62, -57, 0};
  return setup;
}

SpeechBubbleSetup GameplayOpponentBubblePositionCalculator::GetSpeechBubbleSetup() const {
  SpeechBubbleSetup setup;
  setup.rootPivot = setup.speechPanelPivot = setup.backgroundPivot = kLowerRight;
  setup.backgroundAnchoredPosition = {};
  setup.backgroundLocalScale = {-1, 1, 1};
  setup.messageColor = kOpponentColor;
  return setup;
}

Vector2 VictoryBubblePositionCalculator::CalculateBubblePosition() const {
  const Vector2 place = PlaceAt(0.98f), screen = ScreenSize();
  const bool isOnScreen = place.x >= 0 && place.x < screen.x && place.y >= 0 && place.y < screen.y;
  return isOnScreen ? place : Vector2{0, screen.y / 2};
}

void RectBubblePositionCalculator::Setup(ui::RectTransform& characterTransform) {
  _characterTransform = &characterTransform;
}

Vector2 RectBubblePositionCalculator::PlaceAt(float shareOfSize) const {
  const Vector3 middle = _characterTransform->Position();  // canvases have their middle at the origin
  return Vector2{middle.x, middle.y} + _characterTransform->Size() * shareOfSize;
}

EmojiBubbleSetup RectPlayerBubblePositionCalculator::GetEmojiBubbleSetup() const {
  EmojiBubbleSetup setup;
  setup.rootAnchorMax = setup.rootAnchorMin = kMiddle;
  setup.backgroundAnchoredPosition = {};
  return setup;
}

SpeechBubbleSetup RectPlayerBubblePositionCalculator::GetSpeechBubbleSetup() const {
  SpeechBubbleSetup setup;
  setup.rootAnchorMax = setup.rootAnchorMin = kMiddle;
  return setup;
}

EmojiBubbleSetup RectOpponentBubblePositionCalculator::GetEmojiBubbleSetup() const {
  EmojiBubbleSetup setup;
  setup.rootPivot = kUpperRight;
  setup.rootAnchorMax = setup.rootAnchorMin = kMiddle;
  setup.backgroundPivot = setup.backgroundAnchorMax = setup.backgroundAnchorMin = kUpperRight;
  setup.backgroundAnchoredPosition = {};
  setup.triangleRotation = Quaternion::Euler({0, 0, 135});
  setup.triangleAnchoredPosition = {62, 57, 0};
  return setup;
}

SpeechBubbleSetup RectOpponentBubblePositionCalculator::GetSpeechBubbleSetup() const {
  SpeechBubbleSetup setup;
  setup.rootPivot = setup.backgroundPivot = kUpperRight;
  setup.rootAnchorMax = setup.rootAnchorMin = kMiddle;
  setup.backgroundAnchoredPosition = {};
  setup.backgroundLocalScale = {-1, -1, 1};
  setup.messagePivot = setup.messageAnchorMax = setup.messageAnchorMin = kUpperRight;
  setup.messageAnchoredPosition = {-40, -30};
  setup.messageColor = kOpponentColor;
  return setup;
}

}  // namespace presentation
