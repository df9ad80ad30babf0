#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/enumeration.h"

namespace assets {
struct CameraFlight;
}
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
class Light;
class MixingCamera;
class OrbitalTransposer;
}  // namespace render

namespace ui {

// The camera's views for the different kinds of screens.
ENUM(MainHubCameraView, uint8_t, MainMenu, Deck, Shop, Inbox, Events, TourSelection, Skins, TourUnlock)

// Films the scene behind the hub: the arena, and in front of it the player's champion, who belongs to this
// object.
class MainHubCamera : public core::Behaviour {
 public:
  static MainHubCamera& Create(bool sways);  // `sways`: on the home screen

  void Show(MainHubCameraView view);  // the camera glides there
  // False switches off the tilt-shift blur until the next view that includes the champion is shown.
  void ChangeTopHierarchy(bool isOnTopHierarchy);
  void SetCameraActive(bool active);  // and the champion
  bool GetCameraActive() const;
  void DelayedCharacterActivation(bool active, float delay);  // after `delay` seconds, until the next Show

  // Moves the camera further around the champion in the outfits' view, and back to its usual place.
  void SetSkinsCameraOffsetX(float degrees);
  void ClearSkinsCameraOffset();

  // Flies through the arena without the champion. StopFlying leads back to the home screen's view.
  void FlyAround(float seconds, const assets::CameraFlight& flight);
  void StopFlying();

  // Replaces the previous character. Some champions have another form, to which TurnToOtherForm changes.
  void SetupCharacter(presentation::CharacterMenuVisual& character,
                      presentation::CharacterMenuVisual* otherForm = nullptr);
  void TurnToOtherForm();
  presentation::CharacterMenuVisual* Character() const { return _characterVisual.Get(); }

 protected:
  void LateUpdate() override;

 private:
  static constexpr float WaveOnArrival = 0.8f;  // seconds after arrival
  void AddView(MainHubCameraView view);
  void UpdateBlurs();
  void Frame();
  void ShowCharacter();
  void WaveNowAndThen();
  core::Tween& AnimateTiltShiftBlur(float toStart, float toRange);
  void SoftenShadow(render::Camera&);
  void RestoreShadow(render::Camera&);

  core::Ref<render::Camera> _camera;
  core::Ref<render::CameraBrain> _brain;
  core::Ref<render::MixingCamera> _mixingCamera;
  core::Ref<core::Transform> _hips;  // the point at which all views look
  core::Ref<render::OrbitalTransposer> _mainMenuBody, _skinsBody, _tourUnlockBody;
  core::Ref<render::Composer> _mainMenuAim, _deckAim;
  core::Ref<presentation::CharacterMenuVisual> _characterVisual, _otherForm;
  core::Ref<core::Tween> _blendTween, _flight, _turning;
  float _shadow = 1, _shadowToCome = 1;  // strength of the sun's shadow: now, and in the next view
  core::Ref<render::Light> _softenedSun;
  float _sunsShadow = 0;
  bool _isOnTopHierarchy = true, _showsCharacter = true;
  MainHubCameraView _view = MainHubCameraView::MainMenu;
  float _untilWave = WaveOnArrival;
};

}  // namespace ui
