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

// From where each kind of screen looks.
ENUM(MainHubCameraView, uint8_t, MainMenu, Deck, Shop, Inbox, Events, TourSelection, Skins, TourUnlock)

// Films what stands behind the hub: the arena, and before it the player's champion, who belongs to it.
class MainHubCamera : public core::Behaviour {
 public:
  static MainHubCamera& Create(bool sways);  // before the home screen

  void Show(MainHubCameraView view);  // wanders there
  // False while a screen lies over the hub that doesn't need the arena sharp.
  void ChangeTopHierarchy(bool isOnTopHierarchy);
  void SetCameraActive(bool active);  // with the champion
  bool GetCameraActive() const;
  void DelayedCharacterActivation(bool active, float delay);  // seconds; until another view is shown

  // Further around the champion in the outfits' view, and back to its usual place.
  void SetSkinsCameraOffsetX(float degrees);
  void ClearSkinsCameraOffset();

  // Alone with the arena, until it is led back to the home screen.
  void FlyAround(float seconds, const assets::CameraFlight& flight);
  void StopFlying();

  // In place of the one before. Some champions have another form, which comes when he turns.
  void SetupCharacter(presentation::CharacterMenuVisual& character,
                      presentation::CharacterMenuVisual* otherForm = nullptr);
  void TurnToOtherForm();
  presentation::CharacterMenuVisual* Character() const { return _characterVisual.Get(); }

 protected:
  void LateUpdate() override;

 private:
  static constexpr float WaveOnArrival = 0.8f;  // seconds later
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
  core::Ref<core::Transform> _hips;  // at which all views look
  core::Ref<render::OrbitalTransposer> _mainMenuBody, _skinsBody, _tourUnlockBody;
  core::Ref<render::Composer> _mainMenuAim;
  core::Ref<presentation::CharacterMenuVisual> _characterVisual, _otherForm;
  core::Ref<core::Tween> _blendTween, _flight, _turning;
  float _shadow = 1, _shadowToCome = 1;  // shares of what the sun throws
  core::Ref<render::Light> _softenedSun;
  float _sunsShadow = 0;
  bool _isOnTopHierarchy = true, _showsCharacter = true;
  MainHubCameraView _view = MainHubCameraView::MainMenu;
  float _untilWave = WaveOnArrival;
};

}  // namespace ui
