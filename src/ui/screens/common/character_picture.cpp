/*
 * Shows 3D models inside flat screens by filming each on a stage of its own and putting the result
 * into an image. A derived class places its model under Stage and then calls Film, which assigns
 * the layer and stores the callback that shows or hides the model around its camera's rendering.
 * From then on, Update checks whether the picture can be seen, fits the camera if so, and switches
 * the stage on or off. The camera itself is made at the first fit.
 */
#include "ui/screens/common/character_picture.h"

#include "assets/characters/look.h"
#include "engine/core/numbers.h"
#include "engine/core/tween.h"
#include "engine/render/camera.h"
#include "foundation/client/scene/scene_visibility.h"
#include "presentation/characters/character_customization.h"
#include "presentation/characters/character_menu_visual.h"
#include "presentation/characters/racket_assembler.h"
#include "ui/kit/character_details_adjustment.h"
#include "ui/screens/common/film.h"

namespace ui {

using core::SceneObject;
using core::Transform;
using core::Vector3;

namespace {

constexpr int kModelLayer = 8;          // a layer of its own, apart from the arena
constexpr float kFieldOfView = 18;      // a distant camera doesn't distort
constexpr float kBeforeScreens = -100;  // draws the model before the screens that show its picture

}  // namespace

// The stage is created without a parent, so it wouldn't disappear together with the picture.
ModelPicture::~ModelPicture() {
  if (_stage) _stage->Destroy();
}

void ModelPicture::Build(const Framing& framing) {
  _shade = &theme::CreateIcon(*this, "glow");
  _shade->preserveAspect = false;
  _shade->color = theme::Shade;
  _image = &theme::CreateIcon(*this, "");
  _image->GetRect().Fill();
  _image->SetEnabled(false);  // until the model has been drawn
  SetFraming(framing);
}

// For FullBody the height is 2.35 m, which puts the ground at 0.15 / 2.35, about 6% up the
// picture. In a picture 1000 units high, a metre is about 426 units and the shade about 553 wide.
// The shade's size is computed only here, so call this again after a resize; the camera reads the
// framing at each fit.
void ModelPicture::SetFraming(const Framing& framing) {
  _framing = framing;
  const float height = framing.top - framing.bottom, ground = -framing.bottom / height;
  _shade->GetObject().SetActive(framing.hasGround);
  const core::Vector2 size = core::Vector2{1.3f, 0.26f} * (theme::RectOf(*this).Size().y / height);
  theme::Pin(*_shade, {0.5f, ground}, {}, size);
}

void ModelPicture::Adjust(const CharacterDetailsAdjustment& adjustment) { adjustment.AdjustImage(*_image); }

Transform& ModelPicture::Stage() {
  if (!_stage) {
    _stage = &SceneObject::Create("Stage of " + GetObject().name);
    _stage->GetTransform().SetLocalRotation(
        core::Quaternion::Euler(0, 180, 0));  // puts the sun behind the stage's camera
    _stage->SetActive(false);
  }
  return _stage->GetTransform();
}

void ModelPicture::Film(std::function<void(bool)> setVisible) {
  // Only parts that are on the stage now get the layer, so the model must be attached first, and
  // Film called again for a new one.
  for (SceneObject* part : Stage().GetObject().Tree()) part->layer = kModelLayer;
  _setVisible = std::move(setVisible);
  _setVisible(false);
}

// The shadow is the same picture in black, a little lower.
void ModelPicture::ToggleShadow(bool enabled) {
  if (enabled && !_shadow) {
    _shadow = &theme::CreateIcon(*this, "");
    _shadow->GetTransform().SetAsFirst();
    // A picture 400 or more high gets the full offsets of 14 and 20; at 200 they are halved to 7
    // and 10.
    const float scale = std::min(1.f, theme::RectOf(*this).Size().y / 400);
    _shadow->GetRect().Fill(14 * scale, -20 * scale, -14 * scale, 20 * scale);
    _shadow->color = theme::Shade.WithAlpha(0.5f);
    _shadow->SetEnabled(false);  // until the model has been drawn
  }
  if (_shadow) _shadow->GetObject().SetActive(enabled);
}

Vector3 ModelPicture::LooksAt() const { return {0, (_framing.bottom + _framing.top) / 2, 0}; }

// Tweens may show a screen after this frame's Update. Its models must still move and be drawn in the same
// frame, or their pictures would be missing in it.
void ModelPicture::OnEnable() {
  _isNew = true;
  if (_stage) _stage->SetActive(true);
}

void ModelPicture::LateUpdate() {
  // The exchange clears the flag, so this extra update happens once after each enabling.
  if (std::exchange(_isNew, false)) ModelPicture::Update();
}

void ModelPicture::Update() {
  if (!_stage) return;
  const bool isSeen = CanBeSeen(theme::RectOf(*this));
  // Runs before the stage is switched on, so the camera is already in place when the stage becomes
  // active.
  if (isSeen) FitCamera();
  _stage->SetActive(isSeen);
}

void ModelPicture::OnDisable() {
  if (_stage) _stage->SetActive(false);
}

void ModelPicture::FitCamera() {
  if (!_camera) {
    SceneObject& object = SceneObject::Create("Camera", &_stage->GetTransform());
    // Inactive while its components are added and configured, so that they start with their final
    // settings.
    object.SetActive(false);
    _camera = &object.Add<render::Camera>();
    _camera->fieldOfView = kFieldOfView;
    _camera->depth = kBeforeScreens;
    _camera->cullingMask = 1u << kModelLayer;
    _camera->backgroundColor = core::Color::Clear;
    // Reads the stored callback at each call, so a later Film takes effect without a new camera.
    // The reference is checked because the picture may be gone by then.
    object.Add<foundation::VisibleDuringRenderSetter>().SetTargetVisibleCallback(
        [self = core::Ref<ModelPicture>(this)](bool visible) {
          if (self && self->_setVisible) self->_setVisible(visible);
        });
    object.SetActive(true);
    _image->SetEnabled(true);
  }
  ui::Film(*_camera, *_image);
  if (_shadow) {
    // Copied at every fit, so the shadow keeps up if the image is given another texture.
    _shadow->texture = _image->texture;
    _shadow->SetEnabled(_image->texture != nullptr);
  }
  Transform& place = _camera->GetTransform();
  // Half the height divided by the tangent of half the angle is the distance at which the framing
  // just fills the view. FullBody gives 1.175 / tan 9°, about 7.4 m, at a height of 1.025 m.
  const float height = _framing.top - _framing.bottom;
  place.SetLocalPosition({0, (_framing.top + _framing.bottom) / 2,
                          height / 2 / std::tan(core::kDegreesToRadians * kFieldOfView / 2)});
  place.LookAt(_stage->GetTransform().ToWorld(LooksAt()));
}

presentation::CharacterMenuVisual& CharacterPicture::Setup(const assets::Look& look, bool forceLookAt) {
  auto& visual = presentation::CharacterMenuVisual::Create(look, &Stage());
  Setup(visual.Customization(), forceLookAt);
  return visual;
}

void CharacterPicture::Setup(presentation::CharacterCustomization& character, bool forceLookAt) {
  // The picture owns its character, so a replaced one is destroyed. Setting up the same one again
  // keeps it.
  if (_character && _character != &character) _character->GetObject().DestroyNow();
  _character = &character;
  _forceLookAt = forceLookAt;
  Transform& transform = character.GetTransform();
  transform.SetParent(&Stage(), false);
  transform.SetLocalPosition({0, character.UIHeightAdjust, 0});
  transform.SetLocalScale(Vector3::One);
  // Adds nothing to the heading, but applies the one reached so far to the new character.
  Turn(0);
  character.ToggleShadow(false);
  Film([character = _character](bool visible) {
    if (character) character->SetVisible(visible);
  });
}

void CharacterPicture::Turn(float degrees) {
  _heading += degrees;
  if (_character) _character->GetTransform().SetLocalRotation(core::Quaternion::Euler(0, _heading, 0));
}

Vector3 CharacterPicture::LooksAt() const {
  // Without a head to follow, the camera looks at the middle of the framing.
  if (!_forceLookAt || !_character || !_character->HeadGizmo) return ModelPicture::LooksAt();
  return _character->GetTransform().ToLocal(_character->HeadGizmo->Position());
}

void UIRacketBuilder::Setup(const assets::Look& look, float alpha, bool shadowEnabled) {
  Show(look, alpha, shadowEnabled, 0);
}
void UIRacketBuilder::SetupAlternate(const assets::Look& look, float alpha, bool shadowEnabled) {
  Show(look, alpha, shadowEnabled, 180);
}

void UIRacketBuilder::Show(const assets::Look& look, float alpha, bool shadowEnabled, float turn) {
  constexpr float lean = 28, half = 0.34f;  // `lean` is in degrees; `half` is half the racket's length
  // Animate spins this container, while the lean is set on the racket inside it. A new racket
  // therefore doesn't disturb a running spin.
  if (!_container) _container = &SceneObject::Create("Racket container", &Stage()).GetTransform();
  if (_racket) _racket->GetObject().DestroyNow();
  _racket = &presentation::RacketAssembler::Create(look, _container.Get());
  // Turning the offset by the same angle as the racket keeps its middle on the container's origin,
  // so it spins in place. A lean of 28 degrees moves it by about (0.16, -0.30).
  _racket->GetTransform().SetLocalPosition(core::Quaternion::Euler(0, 0, lean + turn) * Vector3{0, -half, 0});
  _racket->GetTransform().SetLocalRotation(core::Quaternion::Euler(0, 0, lean + turn));
  _racket->ToggleShadow(shadowEnabled);
  ToggleShadow(shadowEnabled);
  _racket->SetAlpha(alpha);
  Film([racket = _racket](bool visible) {
    if (racket) racket->SetVisible(visible);
  });
}

void UIRacketBuilder::Animate() {
  if (!_container) return;
  // Two spins at once would both set the container's rotation.
  if (_spinning) _spinning->Kill();
  // OutBack runs a little past the full turn and settles back at 360 degrees, which is the pose it
  // started from.
  _spinning = &core::Tween::Run(*_container, 0.9f, [container = _container](float progress) {
                 container->SetLocalRotation(core::Quaternion::Euler(0, 360 * progress, 0));
               }).Eased(core::Ease::OutBack);
}

}  // namespace ui
