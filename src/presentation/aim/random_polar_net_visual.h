#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/core/rect.h"
#include "engine/core/ref.h"

namespace match {
class GroundArea;
}
namespace render {
class LineRenderer;
class MeshRenderer;
}  // namespace render

namespace presentation {

// Shows where a player's stroke may land. A disc is as large as the stroke's error, and coloured by how good
// the ball is for the stroke; it marks the parts lost to the net and outside the lines. A marker shows where
// the ball will land. Between strokes, all of this lies at the player's feet.
class RandomPolarNetVisual : public core::Behaviour {
 public:
  static constexpr core::Rect Everywhere{-100, -100, 200, 200};

  bool Visible() const;
  void SetVisible(bool visible);

  // The disc. Sizes are radii, but Scale returns the diameter.
  float Scale() const;
  void SetScale(float radius);
  bool ShowScoreCircle() const;
  void SetShowScoreCircle(bool shown);
  static core::Color GetColorWithScore(float score);  // 0 to 100: red, yellow, green
  void SetScore(int32_t score);

  // For a player who aims: the disc follows the swipe.
  void SetInnerRingSizeOnAim(float innerSize, bool serve, int32_t originalScore);
  // For a player to whom the ball comes. With `runAnimation` the disc shrinks to what the player's skills
  // make of the ball.
  void SetInnerRingSizeOnReceive(float fullSize, float innerSize, int32_t originalScore, int32_t finalScore,
                                 bool runAnimation);
  void DidReachFinalPosition();

  void ActiveLuckyScoreCircleVFX();  // instead of the disc
  void ClearLuckyScoreCircleVfx();

  // The marker
  core::Vector3 TargetPosition() const;
  void SetTargetPosition(core::Vector3 position);
  core::Vector3 TargetDirection() const;  // Euler angles
  void SetTargetDirection(core::Vector3 direction);
  bool TargetPositionVisible() const;
  void SetTargetPositionVisible(bool visible);

  // The area of the ground where strokes count. The disc marks its part that lies outside.
  const core::Rect& CourtInbounds() const { return _courtInbounds; }
  void SetCourtInbounds(const core::Rect& inbounds) { _courtInbounds = inbounds; }

  bool NetVisible() const;
  void SetNetVisible(bool visible);
  // The part of the disc that is lost to the net. The first function shows an exact area, the second the
  // strip between the net and its projected edge. The third cuts off a share of the disc on the net's side;
  // with `clearNet` it spares `position`, where the ball will land.
  void UpdateClosedNetProjection(const match::GroundArea& area);
  void UpdateNetProjection(std::span<const core::Vector3> edge);  // in the world
  void UpdateFakeNetProjection(float percentage, core::Vector3 position, float errorRadius, bool clearNet);

 protected:
  void Awake() override;
  void Update() override;
  void LateUpdate() override;

 private:
  using Renderer = core::Ref<render::MeshRenderer>;

  void ShowRenderers();
  void ShowGhost(float score);

  core::Ref<core::Transform> _targetTransform, _scoreCircle, _ghostEffect;
  core::Ref<core::SceneObject> _luckyVfxInstance;
  Renderer _courtShade, _courtEnemyShade, _errorShade, _netProjection;  // the disc's fillings
  Renderer _innerRing;
  core::Ref<render::LineRenderer> _ring;

  bool _touched = false;                       // the player is aiming
  bool _isRunning = false;                     // the disc and its ghost ring are shrinking
  float _ghostSize = 0, _ghostTargetSize = 0;  // diameters
  float _ghostSpeed = 0;                       // by how much the diameter changes per second
  float _ghostRest = 0;                        // seconds that the ghost still shows after shrinking
  int32_t _originalScore = 0, _finalScore = 0;

  core::Rect _courtInbounds = Everywhere;
  core::Rect _shownInbounds;  // where the disc is cut now, in its own space
};

}  // namespace presentation
