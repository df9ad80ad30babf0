#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/enumeration.h"

namespace core {
class Tween;
}
namespace presentation {
class CharacterMenuVisual;
}
namespace render {
class Camera;
class CameraBrain;
class Composer;
class MixingCamera;
class OrbitalTransposer;
}  // namespace render

namespace ui {

// From where each kind of screen looks.
ENUM(MainHubCameraView, uint8_t, MainMenu, Deck, Shop, Inbox, Events, TourSelection, Skins, TourUnlock)

// Films what stands behind the hub: the arena, and before it the player's champion, who belongs to it.
class MainHubCamera : public core::Behaviour {
 public:
  static MainHubCamera& Create();

  void Show(MainHubCameraView view);  // wanders there
  // False while a screen lies over the hub that doesn't need the arena sharp.
  void ChangeTopHierarchy(bool isOnTopHierarchy);
  void SetCameraActive(bool active);  // with the champion
  bool GetCameraActive() const;

  // Alone with the arena: circles over it, and leads back to the home screen.
  void FlyAround(float seconds);
  void StopFlying();

  void SetupCharacter(presentation::CharacterMenuVisual& character);  // in place of the one before
  presentation::CharacterMenuVisual* Character() const { return _characterVisual.Get(); }
  void SetSkinsCameraOffsetX(float deltaOffsetX);  // walks around the champion, in degrees
  void ClearSkinsCameraOffset();

 private:
  void AddView(MainHubCameraView view);
  void UpdateBlurs();
  void Frame();
  core::Tween& AnimateTiltShiftBlur(float toStart, float toRange);

  core::Ref<render::Camera> _camera;
  core::Ref<render::CameraBrain> _brain;
  core::Ref<render::MixingCamera> _mixingCamera;
  core::Ref<core::Transform> _hips;  // at which all views look
  core::Ref<render::OrbitalTransposer> _mainMenuBody, _skinsBody, _tourUnlockBody;
  core::Ref<render::Composer> _mainMenuAim;
  core::Ref<presentation::CharacterMenuVisual> _characterVisual;
  core::Ref<core::Tween> _blendTween, _flight;
  bool _isOnTopHierarchy = true, _showsCharacter = true;
};

}  // namespace ui
