#pragma once

#include "assets/characters/look.h"
#include "ui/screens/wheel/wheel_face.h"

namespace presentation {
class BallHitSplashVisual;
class CharacterCustomization;
}  // namespace presentation
namespace render {
class Camera;
class MeshRenderer;
class Renderer;
}  // namespace render

namespace ui {

// The wheel on its stand, the button that stops it, and the player who serves at it. In metres, from the
// ground below the wheel's middle; the player looks along z.
struct WheelStage {
  static constexpr core::Vector3 Center{0, 3.4f, 0}, Button{0, 0.7f, -1.7f}, Server{-0.7f, 0, -3.6f},
      Ball{0, 1.2f, -3.4f};
  static constexpr float Radius = 1.7f;

  core::Ref<core::SceneObject> Root;
  core::Ref<core::Transform> Turning;  // about its z
  core::Ref<WheelFace> Face;
  std::array<core::Ref<render::Renderer>, 2> Bulbs;  // light up in turns
  core::Ref<render::MeshRenderer> StopButton, ButtonGlow;
  core::Ref<presentation::BallHitSplashVisual> BallSplash;
  core::Ref<presentation::CharacterCustomization> Character;
  core::Ref<core::SceneObject> HeldBall, FreeBall;
  core::Ref<render::Camera> Camera;

  // Builds the stage behind the net of the current arena.
  static WheelStage Build(const WheelLook& look, const assets::Look& server);
};

}  // namespace ui
