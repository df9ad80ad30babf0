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

// Where a player's stroke may land: a disc as large as its error and coloured by how good the ball is for the
// stroke, a marker where it will land, and what the net and the lines take away. Waits at the player's feet.
class RandomPolarNetVisual : public core::Behaviour {
 public:
  static constexpr core::Rect Everywhere{-100, -100, 200, 200};

  bool Visible() const;
  void SetVisible(bool visible);

  // The disc. Sizes are its radius, but Scale gives the diameter.
  float Scale() const;
  void SetScale(float radius);
  bool ShowScoreCircle() const;
  void SetShowScoreCircle(bool shown);
  static core::Color GetColorWithScore(float score);  // 0 to 100: red, yellow, green
  void SetScore(int32_t score);

  // The player aims: the disc follows his swipe.
  void SetInnerRingSizeOnAim(float innerSize, bool serve, int32_t originalScore);
  // The ball comes. With an animation the disc shrinks to what the player's skills make of the ball.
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

  // Where strokes count, on the ground. The disc shows what of it lies outside.
  const core::Rect& CourtInbounds() const { return _courtInbounds; }
  void SetCourtInbounds(const core::Rect& inbounds) { _courtInbounds = inbounds; }

  bool NetVisible() const;
  void SetNetVisible(bool visible);
  // What the net takes away: all of it as it is, the strip below its projected edge, or one of the disc of the same
  // share, which leaves out the place where the ball will land when it clears the net.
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

  bool _touched = false;                                        // the player is aiming
  bool _isRunning = false;                                      // the ghost shrinks
  float _ghostSize = 0, _ghostTargetSize = 0, _ghostDelta = 0;  // diameters; the last one a frame
  float _ghostRest = 0;                                         // seconds that it still shows once it is done
  int32_t _originalScore = 0, _finalScore = 0;

  core::Rect _courtInbounds = Everywhere;
  core::Rect _shownInbounds;  // as the disc was cut, in its own space
};

}  // namespace presentation
