/*
 * Builds the hub's camera rig around the champion and moves it between the views of the screens.
 * Each row of kViews becomes a virtual camera that looks at the champion's hips, and a mixing
 * camera blends them by weight; Show shifts the weights, together with focus and shadow. The home
 * view is the exception, because Frame computes its distance and aim from the screen's size.
 * SetCameraActive switches the rig off for matches and on again, and ShowCharacter alone decides
 * from this and _showsCharacter whether the champion is visible.
 */
#include "ui/screens/mainhub/scene/main_hub_camera.h"

#include "assets/factories/tour_assets.h"
#include "engine/core/delay.h"
#include "engine/core/scene_object.h"
#include "engine/core/shared_random.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/rig/camera_aims.h"
#include "engine/render/rig/camera_bodies.h"
#include "engine/render/rig/camera_brain.h"
#include "engine/ui/canvas.h"
#include "foundation/client/quality_wrapper.h"
#include "presentation/characters/character_menu_visual.h"
#include "ui/screens/mainhub/scene/bias_update_behaviour.h"

namespace ui {

using core::SceneObject;
using core::Vector3;
using CameraView = MainHubCameraView;

namespace {

constexpr Vector3 kCharacter{1.5f, 0, -9};  // beside the middle line
// Heights in kViews count from the ground, but the cameras follow the hips, so kHips is subtracted
// wherever an offset is set.
constexpr float kHips = 1.043f, kFieldOfView = 30, kBlendTime = 0.6f;

// A camera's place relative to the champion, who faces it at heading 0.
struct ViewRow {
  CameraView view;
  float distance, height;  // metres, from the ground
  float heading;           // degrees around the champion
  float hips;              // the hips' place on the screen, 0 to 1 from the top
};
constexpr ViewRow kViews[] = {
    {CameraView::MainMenu, 9.2f, 0.9f, 0, 0.5f},  // MainHubCamera::Frame overrides distance and hips
    {CameraView::Deck, 11, 1.1f, 0, 0.27f},       {CameraView::Shop, 14, 2.2f, 24, 0.6f},
    {CameraView::Inbox, 14, 2.2f, -24, 0.6f},     {CameraView::Events, 16, 4, 12, 0.7f},
    {CameraView::TourSelection, 30, 12, 0, 0.5f}, {CameraView::Skins, 6, 1.2f, 0, 0.5f},
    {CameraView::TourUnlock, 30, 12, 0, 0.62f},
};
// The table is indexed by the view's value, so its rows must keep the order of the enum. This
// checks only their number.
static_assert(std::size(kViews) == core::MemberCount<CameraView>());

struct TiltShift {
  float start, range;
};
constexpr TiltShift kMainBlur{0.84f, 0.6f}, kDeckBlur{0.6f, 0.4f};
constexpr float kHardShadow = 1, kSoftShadow = 0.5f;  // shares of the sun's shadow

// The depth of field around the champion. It blurs the net's posts as much as the ground below them. Views of
// the arena itself use kEverything, and are sharp everywhere.
constexpr float kFocusSize = 5, kEverything = 400, kFocusFade = 6, kFocusBlur = 0.5f;

}  // namespace

MainHubCamera& MainHubCamera::Create(bool sways) {
  SceneObject& object = SceneObject::Create("MainHubCamera");
  auto& rig = object.Add<MainHubCamera>();
  core::Transform& place = object.GetTransform();
  // The rig stands where the champion does. Its children, and the champion later, are therefore
  // placed relative to this point.
  place.SetPosition(kCharacter);
  SceneObject& eye = SceneObject::Create("MainCamera", &place);
  eye.tag = "MainCamera";
  rig._camera = &eye.Add<render::Camera>();
  rig._camera->depth = -1;
  rig._camera->backgroundColor = {0.1f, 0.17f, 0.36f};  // as if the stands went on beyond the arena
  rig._camera->post.tiltShift = {.start = kMainBlur.start, .range = kMainBlur.range, .smoothstep = true};
  rig._camera->post.dof = {.focusSize = kFocusSize, .focusFade = kFocusFade, .blurRange = kFocusBlur};
  // These two enclose the drawing of this camera, so other cameras see the sun unchanged.
  rig._camera->BeforeCulling.Add<&MainHubCamera::SoftenShadow>(&rig);
  rig._camera->AfterRendering.Add<&MainHubCamera::RestoreShadow>(&rig);
  rig._brain = &eye.Add<render::CameraBrain>();
  rig._hips = &SceneObject::Create("Hips", &place).GetTransform();
  rig._hips->SetLocalPosition({0, kHips, 0});
  // Focuses right before drawing, because a new camera gets its place only after its first LateUpdate.
  rig.Own(rig._camera->BeforeCulling.Add([hips = rig._hips](render::Camera& camera) {
    camera.post.dof.focusDistance = Distance(camera.GetTransform().Position(), hips->Position());
  }));
  rig._mixingCamera = &SceneObject::Create("Views", &place).Add<render::MixingCamera>();
  // The order matters: a view's value also serves as the index of its weight in the mixing camera.
  for (const ViewRow& row : kViews) rig.AddView(row.view);
  // Only the home view sways. AddView has set its body just before.
  if (sways) rig._mainMenuBody->GetObject().Add<BiasUpdateBehaviour>();
  rig._mixingCamera->SetWeight(size_t(CameraView::MainMenu), 1);
  // Needs the bodies and aims that AddView has stored, and must run again when the screen changes.
  rig.Frame();
  Canvas::ScreenChanged.Add<&MainHubCamera::Frame>(&rig);
  rig.Own(foundation::QualityWrapper::QualityChanged.Add([&rig](auto...) { rig.UpdateBlurs(); }));
  rig.UpdateBlurs();
  return rig;
}

void MainHubCamera::AddView(CameraView view) {
  const ViewRow& row = kViews[size_t(view)];
  SceneObject& object = SceneObject::Create(std::string(core::Name(view)), &_mixingCamera->GetTransform());
  auto& camera = object.Add<render::VirtualCamera>();
  camera.follow = camera.lookAt = _hips;
  camera.lens.fieldOfView = kFieldOfView;
  auto& body = object.Add<render::OrbitalTransposer>();
  // The deck's view, for example, is 1.1 m above the ground, which is 0.057 m above the hips, and
  // 11 m in front of the champion.
  body.followOffset = {0, row.height - kHips, -row.distance};
  body.heading = row.heading;
  // Without damping, a view is at its place at once, and only the blending in Show moves the
  // picture.
  body.damping = 0;
  auto& aim = object.Add<render::Composer>();
  aim.screenY = row.hips;
  aim.damping = 0;
  // Keeps the parts that other methods adjust later; the other views stay as the table has them.
  if (view == CameraView::MainMenu) {
    _mainMenuBody = &body;
    _mainMenuAim = &aim;
  }
  if (view == CameraView::Deck) _deckAim = &aim;
  if (view == CameraView::Skins) _skinsBody = &body;
  if (view == CameraView::TourUnlock) _tourUnlockBody = &body;
}

// On the home screen, the champion's feet stand on the plate with the name, however high the screen is. Above a
// deck, the champion stands a little to the right, beside the attributes.
void MainHubCamera::Frame() {
  constexpr float besideAttributes = 79;
  // On a screen 1125 units wide, 79 units are 0.07 of the width, which puts the champion at 0.57.
  _deckAim->screenX = 0.5f + besideAttributes / Canvas::ScreenSize().x;
  constexpr float plate = 914, low = 2000, high = 2436;  // layout units; from the lower edge
  const float height = Canvas::ScreenSize().y;
  // The camera is 10.6 m away at a height of 2000 and 9.2 m at 2436. Higher screens bring it
  // nearer, down to 8.5 m from a height of 2654 on, where the limit of 1.5 applies. Lower screens
  // move it further away without a limit.
  const float distance = core::LerpUnclamped(10.6f, 9.2f, std::min((height - low) / (high - low), 1.5f));
  const float eyes = kViews[size_t(CameraView::MainMenu)].height;
  const float half = std::tan(kFieldOfView / 2 * core::kDegreesToRadians);
  // The safe area is measured from the middle of the screen, so half the height is added to get
  // the strip below it, on top of which the plate stands.
  const float covered = Canvas::SafeArea().y + height / 2;
  // The angle from the middle of the picture at which the feet should appear, negative below it.
  // With a height of 2436 and nothing covered, the plate is at 914 / 2436, or 0.375 from the lower
  // edge, which gives -3.8 degrees.
  const float feetShow = std::atan((2 * (plate + covered) / height - 1) * half);
  // Seen from the camera, the feet are this far below the horizontal, and the hips this far above
  // it. At 9.2 m, these are 5.6 and 0.9 degrees.
  const float feet = std::atan(eyes / distance), hips = std::atan((kHips - eyes) / distance);
  _mainMenuBody->followOffset.z = -distance;
  // The sum is the angle at which the hips appear above the middle: -3.8 + 5.6 + 0.9 is about 2.7
  // degrees, which puts them at about 0.41 from the top. The feet then land on the plate.
  _mainMenuAim->screenY = 0.5f - std::tan(feetShow + feet + hips) / half / 2;
}

void MainHubCamera::Show(CameraView view) {
  _view = view;
  // Stops a blend that is still running. The new one starts from the weights reached so far, so
  // the picture doesn't jump.
  if (_blendTween) _blendTween->Kill();
  std::array<float, std::size(kViews)> from;
  for (size_t i = 0; i < from.size(); ++i) from[i] = _mixingCamera->GetWeight(i);
  // These two views are about the arena, so the champion is hidden and everything is in focus.
  _showsCharacter = view != CameraView::TourSelection && view != CameraView::TourUnlock;
  const float toFocus = _showsCharacter ? kFocusSize : kEverything;
  // Views that aren't named here keep the shadow that was last asked for.
  if (view == CameraView::MainMenu) _shadowToCome = kHardShadow;
  if (view == CameraView::Deck || view == CameraView::Skins) _shadowToCome = kSoftShadow;
  const auto blend = [this, from, view, fromFocus = _camera->post.dof.focusSize, toFocus,
                      fromShadow = _shadow](float progress) {
    _camera->post.dof.focusSize = core::LerpUnclamped(fromFocus, toFocus, progress);
    _shadow = core::LerpUnclamped(fromShadow, _shadowToCome, progress);
    // Halfway from the deck to the shop, both have a weight of 0.5. As all weights move by the
    // same progress, their sum stays 1.
    for (size_t i = 0; i < from.size(); ++i)
      _mixingCamera->SetWeight(i, core::LerpUnclamped(from[i], i == size_t(view) ? 1.f : 0.f, progress));
  };
  _blendTween = &core::Tween::Run(*this, kBlendTime, blend).Eased(core::Ease::OutCubic);
  // Brings back the blur that FlyAround has turned off. The arena's views leave it as it is.
  if (_showsCharacter) ChangeTopHierarchy(true);
  if (view == CameraView::MainMenu) AnimateTiltShiftBlur(kMainBlur.start, kMainBlur.range);
  if (view == CameraView::Deck) AnimateTiltShiftBlur(kDeckBlur.start, kDeckBlur.range);
  // Comes after _showsCharacter has been set, because it also updates the champion's visibility.
  SetCameraActive(true);
}

void MainHubCamera::FlyAround(float seconds, const assets::CameraFlight& flight) {
  ChangeTopHierarchy(false);
  Show(CameraView::TourUnlock);
  // Ends the blend at once, so that the flight alone moves the camera.
  _blendTween->Complete();
  _flight = &core::Tween::Run(*this, seconds, [this, from = flight.From, to = flight.To](float progress) {
               // Blends one part of the view, given as a pointer to a member, from the flight's
               // start to its end.
               const auto blend = [&](float assets::CameraFlight::View::*part) {
                 return core::LerpUnclamped(from.*part, to.*part, progress);
               };
               _tourUnlockBody->followOffset = {0, blend(&assets::CameraFlight::View::Height) - kHips,
                                                -blend(&assets::CameraFlight::View::Distance)};
               _tourUnlockBody->heading = blend(&assets::CameraFlight::View::Heading);
             }).Eased(core::Ease::InOutSine);
}

void MainHubCamera::StopFlying() {
  if (_flight) _flight->Kill();
  Show(CameraView::MainMenu);
  // The home view is ready for the next time without a blend. Show has switched the camera on, so
  // switching it off must come last.
  _blendTween->Complete();
  SetCameraActive(false);
}

core::Tween& MainHubCamera::AnimateTiltShiftBlur(float toStart, float toRange) {
  render::TiltShiftBlur& blur = _camera->post.tiltShift;
  // Runs on the camera that owns the blur, since the callback keeps a reference to it.
  return core::Tween::Run(
      *_camera, kBlendTime,
      [&blur, from = TiltShift{blur.start, blur.range}, toStart, toRange](float progress) {
        blur.start = core::LerpUnclamped(from.start, toStart, progress);
        blur.range = core::LerpUnclamped(from.range, toRange, progress);
      });
}

// Changes the shadow for this camera only, because matches have the same sun.
void MainHubCamera::SoftenShadow(render::Camera&) {
  const render::Light* const sun = render::Light::Sun();
  // Sun() gives read-only access, so the light is fetched again through its object to change it.
  _softenedSun = sun ? sun->GetObject().Get<render::Light>() : nullptr;
  if (!_softenedSun) return;
  // Remembered for RestoreShadow. With an alpha of 0.8 and a share of 0.5, the shadow is drawn at
  // 0.4 and then set back to 0.8.
  _sunsShadow = _softenedSun->shadowColor.a;
  _softenedSun->shadowColor.a *= _shadow;
}
void MainHubCamera::RestoreShadow(render::Camera&) {
  if (_softenedSun) _softenedSun->shadowColor.a = _sunsShadow;
}

void MainHubCamera::LateUpdate() { WaveNowAndThen(); }

// The champion waves only on the home screen: when the player arrives, and every now and then.
void MainHubCamera::WaveNowAndThen() {
  constexpr float least = 8, most = 15;  // seconds
  const bool isAtHome = _view == CameraView::MainMenu && GetCameraActive() && _characterVisual &&
                        _characterVisual->GetObject().IsActive();
  // Away from home, the time is held at its starting value, so the first wave always comes equally
  // long after the player's arrival.
  _untilWave = isAtHome ? _untilWave - core::Time::Delta() : WaveOnArrival;
  if (_untilWave > 0) return;
  _untilWave = core::SharedRandom::Range(least, most);
  _characterVisual->TriggerTaunt();
}

// Concerns only the tilt-shift blur, which FlyAround turns off.
void MainHubCamera::ChangeTopHierarchy(bool isOnTopHierarchy) {
  _isOnTopHierarchy = isOnTopHierarchy;
  UpdateBlurs();
}
// Combines the player's quality settings with the state of the view, so it has to run when either
// changes.
void MainHubCamera::UpdateBlurs() {
  _camera->post.dof.enabled = foundation::BlurSettings::IsDepthOfFieldEnabled();
  _camera->post.tiltShift.enabled = _isOnTopHierarchy && foundation::BlurSettings::IsTiltShiftEnabled();
}

void MainHubCamera::SetCameraActive(bool active) {
  // When the camera comes back, it should start at its new place and not glide there from where it
  // was left. While it is active, there is no cut, or blends would be broken off.
  if (active && !GetCameraActive()) _brain->Cut();
  _camera->SetEnabled(active);
  _brain->SetEnabled(active);
  _mixingCamera->SetEnabled(active);
  ShowCharacter();
}
bool MainHubCamera::GetCameraActive() const { return _camera->IsEnabled(); }

// The flag is set only when the delay has passed, and so replaces what a call of Show has chosen
// in the meantime.
void MainHubCamera::DelayedCharacterActivation(bool active, float delay) {
  core::Delay(delay).Then(this, [this, active] {
    _showsCharacter = active;
    ShowCharacter();
  });
}

// Repeated calls add up: 10 and then 15 degrees turn the view by 25, until ClearSkinsCameraOffset
// returns to the table's heading.
void MainHubCamera::SetSkinsCameraOffsetX(float degrees) { _skinsBody->heading += degrees; }
void MainHubCamera::ClearSkinsCameraOffset() {
  _skinsBody->heading = kViews[size_t(CameraView::Skins)].heading;
}

void MainHubCamera::SetupCharacter(presentation::CharacterMenuVisual& character,
                                   presentation::CharacterMenuVisual* otherForm) {
  // A running turn would go on rotating the figures and swapping the two forms.
  if (_turning) _turning->Kill();
  _untilWave = WaveOnArrival;
  // Takes over both figures and destroys the former ones, except those that are passed in again,
  // perhaps in the other role.
  for (const auto& before :
       {std::exchange(_characterVisual, &character), std::exchange(_otherForm, otherForm)})
    if (before && before.Get() != &character && before.Get() != otherForm) before->GetObject().Destroy();
  for (const auto& form : {_characterVisual, _otherForm}) {
    if (!form) continue;
    form->GetTransform().SetParent(&GetTransform(), false);
    form->GetTransform().SetLocalPosition({});
    // The cameras stand on the negative side of the z axis, so half a turn makes the champion face
    // them.
    form->GetTransform().SetLocalRotation(core::Quaternion::Euler(0, 180, 0));
  }
  ShowCharacter();
}

void MainHubCamera::ShowCharacter() {
  if (_characterVisual) _characterVisual->GetObject().SetActive(GetCameraActive() && _showsCharacter);
  // The other form is kept ready but hidden until TurnToOtherForm swaps the two.
  if (_otherForm) _otherForm->GetObject().SetActive(false);
}

void MainHubCamera::TurnToOtherForm() {
  if (!_otherForm) return;
  // Finishes a turn that is still running, including its swap. Otherwise a second call could start
  // from the wrong form.
  if (_turning) _turning->Complete();
  _turning = &core::Tween::Run(*this, 0.7f, [this, hasChanged = false](float progress) mutable {
                // Swaps the forms once, in the middle of the turn. The heading is then 360, which
                // shows the champion's back and makes the change less obvious.
                if (progress >= 0.5f && !std::exchange(hasChanged, true)) {
                  std::swap(_characterVisual, _otherForm);
                  ShowCharacter();
                }
                // Goes from 180 to 540 degrees, a full turn, so the champion faces the camera
                // again at the end. After the swap, it applies to the new form.
                const float heading = 180 + 360 * progress;
                _characterVisual->GetTransform().SetLocalRotation(core::Quaternion::Euler(0, heading, 0));
              }).Eased(core::Ease::InOutSine);
}

}  // namespace ui
