#pragma once

#include "engine/core/color.h"
#include "engine/core/object.h"
#include "engine/core/quaternion.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace core {
class Transform;
}
namespace render {
class Camera;
}
namespace ui {
class RectTransform;
}

namespace presentation {

// The layout of a bubble on its player's side, in layout units.
struct EmojiBubbleSetup {
  core::Vector2 rootPivot, rootAnchorMax, rootAnchorMin, rootAnchoredPosition;
  core::Vector2 backgroundPivot, backgroundAnchorMax, backgroundAnchorMin;
  core::Vector2 backgroundAnchoredPosition{21, 6.7f};
  core::Quaternion triangleRotation = core::Quaternion::Euler({0, 0, -45});
  core::Vector3 triangleAnchoredPosition{-62, -57, 0};
};

struct SpeechBubbleSetup {
  core::Vector2 rootPivot, rootAnchorMax, rootAnchorMin, rootAnchoredPosition;
  core::Vector2 speechPanelPivot, speechPanelAnchoredPosition;
  core::Vector2 backgroundPivot, backgroundAnchoredPosition{21, 6.7f};
  core::Vector3 backgroundLocalScale = core::Vector3::One;
  core::Vector2 messagePivot, messageAnchorMax, messageAnchorMin, messageAnchoredPosition{40, 30};
  core::Color messageColor = core::Color::FromBytes(59, 145, 248);
};

// Says where a player's bubbles belong, and how large they are.
class IBubblePositionCalculator {
 public:
  virtual ~IBubblePositionCalculator() = default;
  virtual EmojiBubbleSetup GetEmojiBubbleSetup() const = 0;
  virtual SpeechBubbleSetup GetSpeechBubbleSetup() const = 0;
  virtual core::Vector2 CalculateBubblePosition() const = 0;  // relative to the root anchors in the setups
  virtual float CalculateBubbleScale() const = 0;
};

class NullBubblePositionCalculator final : public IBubblePositionCalculator {
 public:
  EmojiBubbleSetup GetEmojiBubbleSetup() const override { return {}; }
  SpeechBubbleSetup GetSpeechBubbleSetup() const override { return {}; }
  core::Vector2 CalculateBubblePosition() const override { return {}; }
  float CalculateBubbleScale() const override { return 1; }
};

// Places bubbles over a character on the court.
class WorldBubblePositionCalculator : public IBubblePositionCalculator {
 public:
  void Setup(render::Camera& camera, core::Transform& characterTransform,
             float height);  // of the character's head in the world

 protected:
  // A point between the character's feet, 0, and its head, 1, in layout units.
  core::Vector2 PlaceAt(float height, float pixelsToTheRight = 0) const;
  float Distance() const;
  core::Vector2 ScreenSize() const;  // in layout units

 private:
  float UnitsPerPixel() const;

  core::Ref<render::Camera> _camera;
  core::Ref<core::Transform> _characterTransform;
  float _height = 0;
};

class GameplayPlayerBubblePositionCalculator final : public WorldBubblePositionCalculator {
 public:
  EmojiBubbleSetup GetEmojiBubbleSetup() const override { return {}; }
  SpeechBubbleSetup GetSpeechBubbleSetup() const override { return {}; }
  core::Vector2 CalculateBubblePosition() const override { return PlaceAt(1.025f); }
  float CalculateBubbleScale() const override { return 15 / Distance(); }
};

class GameplayOpponentBubblePositionCalculator final : public WorldBubblePositionCalculator {
 public:
  EmojiBubbleSetup GetEmojiBubbleSetup() const override;
  SpeechBubbleSetup GetSpeechBubbleSetup() const override;
  core::Vector2 CalculateBubblePosition() const override { return PlaceAt(1.005f, -50); }
  float CalculateBubbleScale() const override { return 25 / Distance(); }
};

class VictoryBubblePositionCalculator final : public WorldBubblePositionCalculator {
 public:
  EmojiBubbleSetup GetEmojiBubbleSetup() const override { return {}; }
  SpeechBubbleSetup GetSpeechBubbleSetup() const override { return {}; }
  core::Vector2 CalculateBubblePosition() const override;
  float CalculateBubbleScale() const override { return 1; }
};

// Places bubbles beside a player's part of a screen.
class RectBubblePositionCalculator : public IBubblePositionCalculator {
 public:
  void Setup(ui::RectTransform& characterTransform);
  float CalculateBubbleScale() const override { return 1; }

 protected:
  // Returns the rectangle's middle, moved up and to the right by this share of the rectangle's size.
  core::Vector2 PlaceAt(float shareOfSize) const;

 private:
  core::Ref<ui::RectTransform> _characterTransform;
};

class RectPlayerBubblePositionCalculator final : public RectBubblePositionCalculator {
 public:
  EmojiBubbleSetup GetEmojiBubbleSetup() const override;
  SpeechBubbleSetup GetSpeechBubbleSetup() const override;
  core::Vector2 CalculateBubblePosition() const override { return PlaceAt(0.14f); }
};

class RectOpponentBubblePositionCalculator final : public RectBubblePositionCalculator {
 public:
  EmojiBubbleSetup GetEmojiBubbleSetup() const override;
  SpeechBubbleSetup GetSpeechBubbleSetup() const override;
  core::Vector2 CalculateBubblePosition() const override { return PlaceAt(-0.14f); }
};

}  // namespace presentation
