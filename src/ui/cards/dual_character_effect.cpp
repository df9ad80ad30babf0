/*
 * Blends a card's picture between two forms of a champion, with moving light. DualCharacterDrive
 * produces a blend from 0 (first form) to 1 (second), either from the phone's motion or a pointer,
 * or by itself with random pauses. DualCharacterCardEffect reads it in Update and turns it into
 * opacities, a small shift and the place of the light. Several cards can share one drive and then
 * stay in step. DualCharacterSweep derives the light on the background from how fast the blend
 * moves. Play starts the effect and Stop restores the plain image.
 */
#include "ui/cards/dual_character_effect.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/numbers.h"
#include "engine/core/scene_object.h"
#include "engine/core/shared_random.h"
#include "engine/core/time.h"
#include "engine/ui/enclosures.h"
#include "foundation/client/quality_wrapper.h"
#include "metagame/model/items/item_config_collection.h"
#include "ui/theme/widgets.h"

namespace ui {

using configuration::DualCharacterEffectMode;
using core::Color;

static constexpr float kTurnDegrees = 12;  // how far players turn the phone to get from one form to the other

// The id is resolved to its primary first, so the order of the forms doesn't depend on which one
// the caller names. The result is empty if there is no secondary, if the asset isn't marked as
// dual, or if either sprite promise is null.
std::optional<DualCharacterForms> DualCharacterForms::Resolve(std::string_view characterId,
                                                              const metagame::ItemConfigCollection& items,
                                                              const assets::ItemAssetsFactory& assets,
                                                              const SpriteFor& spriteFor) {
  const std::string_view first = items.ResolvePrimary(characterId);
  const metagame::ItemConfig* second = items.GetSecondaryOf(first);
  if (!second || !assets.GetCharacterItemAsset(first).IsDualCharacter) return {};
  DualCharacterForms forms{spriteFor(first), spriteFor(second->Id)};
  return forms.FormA && forms.FormB ? std::optional(std::move(forms)) : std::nullopt;
}

// The choice between input and automatic play is made once, here. A drive that exists keeps it
// even if the settings change.
DualCharacterDrive::DualCharacterDrive()
    : _isInputDriven(DualCharacterSettings::Mode == DualCharacterEffectMode::Gyroscope &&
                     (DualCharacterSettings::Motion || DualCharacterSettings::Pointer) &&
                     foundation::QualityWrapper::EnableDualCharacterGyro()) {
  Hold();
}

// The first picture wins. With a shared drive, the pointer is thus measured against one card,
// whichever called first.
void DualCharacterDrive::MeasureOn(RectTransform& picture) {
  if (!_picture) _picture = &picture;
}

float DualCharacterDrive::Evaluate(float deltaTime) {
  // Advances at most once per frame. If three cards share the drive, the first call moves it and
  // the other two get the same blend; otherwise it would run three times as fast.
  if (std::exchange(_frame, core::Time::FrameCount()) == core::Time::FrameCount()) return _blend;
  if (_isInputDriven) {
    FollowPlayer(deltaTime);
  } else {
    Sweep(deltaTime);
    _blend = _autoProgress;
  }
  return _blend;
}

void DualCharacterDrive::Hold() {
  _isSweeping = false;
  _timer = 0;
  _duration = core::SharedRandom::Range(0.4f, 1.8f);
}

// Alternates between a pause and a move, both timed by _timer against a random _duration. A move
// starts from the current progress, which can lie between the ends when autoplay takes over from
// the player. From 0.3 towards the second form, half the time gives 0.3 + 0.7 * 0.5 = 0.65. At the
// end the direction flips and Hold starts the next pause.
void DualCharacterDrive::Sweep(float deltaTime) {
  _timer += deltaTime;
  if (!_isSweeping) {
    if (_timer < _duration) return;
    _isSweeping = true;
    _from = _autoProgress;
    _timer = 0;
    _duration = core::SharedRandom::Range(0.7f, 1.5f);
    return;
  }
  const float share = core::SmoothStep(0, 1, std::min(_timer / _duration, 1.f));
  _autoProgress = core::Lerp(_from, _towardsSecond ? 1 : 0, share);
  if (_timer < _duration) return;
  _towardsSecond = !_towardsSecond;
  Hold();
}

// Measures how far the phone has turned around the vertical, however the player holds it. Players may turn it
// a little beyond both ends, and must turn it back by as much before the picture changes again.
float DualCharacterDrive::Turn() {
  // The dot product with gravity, divided by its length, is the part of the rotation around the
  // vertical. Near-zero gravity gives no direction and is skipped. Travel is kept from -3 to 15
  // degrees: 6 degrees give 0.5, and from 15 the player turns back 3 before the result falls below
  // 1. The cap on the frame time stops a long frame from causing a large jump.
  constexpr float beyond = kTurnDegrees / 4, longestFrame = 0.25f;
  const device::Motion motion = DualCharacterSettings::Motion();
  const float gravity = motion.gravity.Magnitude();
  if (gravity > 0.001f)
    _yawTravelDegrees += Dot(motion.gravity, motion.rotationRate) / gravity * core::kRadiansToDegrees *
                         std::min(core::Time::UnscaledDelta(), longestFrame);
  _yawTravelDegrees = std::clamp(_yawTravelDegrees, -beyond, kTurnDegrees + beyond);
  return std::clamp(_yawTravelDegrees / kTurnDegrees, 0.f, 1.f);
}

// Gives 0 at the picture's left edge and 1 at its right. For a picture starting at 100 and 200
// wide, a pointer at 150 gives 0.25. The minimum width of 1 prevents division by zero.
float DualCharacterDrive::PointerPlace() const {
  if (!_picture) return 0;
  const core::Rect room = _picture->WorldRect();
  return std::clamp((DualCharacterSettings::Pointer().x - room.x) / std::max(room.width, 1.f), 0.f, 1.f);
}

void DualCharacterDrive::FollowPlayer(float deltaTime) {
  constexpr float moved = 0.12f, stillSeconds = 3, forgetting = 2, rate = 8;
  const float wanted = DualCharacterSettings::Motion ? Turn() : PointerPlace();
  // The exponential form makes the smoothing independent of the frame rate. At 60 frames per
  // second, about an eighth of the remaining distance is covered in one frame.
  _inputProgress += (wanted - _inputProgress) * (1 - std::exp(-rate * deltaTime));
  if (std::abs(_inputProgress - _activeBlend) > moved) {
    _stillSeconds = 0;
    // While autoplay ran, input and picture went separate ways. Both the smoothed input and the
    // phone's travel are set to the visible blend, or the picture would jump when the player takes
    // over.
    if (std::exchange(_isAutoplaying, false)) {  // goes on from the blend that is shown
      _inputProgress = _blend;
      _yawTravelDegrees = _blend * kTurnDegrees;
    }
    _activeBlend = _blend = _inputProgress;
    return;
  }
  _stillSeconds += deltaTime;
  // The reference slowly follows the input, so gradual sensor drift doesn't count as movement. A
  // steady drift of 0.05 per second settles at a gap of 0.05 * 2 = 0.1, below the threshold of
  // 0.12.
  _activeBlend += (_inputProgress - _activeBlend) * (1 - std::exp(-deltaTime / forgetting));
  if (!_isAutoplaying && _stillSeconds >= stillSeconds) {
    _isAutoplaying = true;
    _autoProgress = _blend;
    // Autoplay heads for the farther end: from 0.3 towards the second form, from 0.7 towards the
    // first.
    _towardsSecond = _blend < 0.5f;
    Hold();
  }
  if (_isAutoplaying) Sweep(deltaTime);
  _blend = _isAutoplaying ? _autoProgress : _inputProgress;
}

// The light trails the blend and brightens with its own speed. A step of 0.003 in 0.02 seconds is
// 0.15 per second, half of fullSpeed, so `wanted` is 0.5. Brightness rises at once but fades over
// time. `deltaTime` must be above zero, which Update ensures.
void DualCharacterSweep::Follow(float blend, float deltaTime) {
  constexpr float lag = 0.15f, release = 0.3f, fullSpeed = 0.3f;  // seconds; `fullSpeed`: blend per second
  if (!std::exchange(_isFollowing, true)) _laggedBlend = blend;
  const float moved = (blend - _laggedBlend) * (1 - std::exp(-deltaTime / lag));
  _laggedBlend += moved;
  const float wanted = std::min(std::abs(moved) / deltaTime / fullSpeed, 1.f);
  _motion += (wanted - _motion) * (wanted > _motion ? 1 : 1 - std::exp(-deltaTime / release));
  // The fade would otherwise approach zero without reaching it, and ShowSweep turns the light off
  // at exactly zero.
  if (_motion < 0.01f) _motion = 0;
}

// Even a fast move gives no light at either end. The factor is 1 at a lagged blend of 0.5 and 0 at
// 0 and 1.
float DualCharacterSweep::Strength() const {
  return _motion * core::SmoothStep(0, 1, 1 - std::abs(2 * _laggedBlend - 1));
}

// Creates a light right behind the image, as large as the background on which the image lies. Returns null if
// there is no background.
static Image* CreateBackgroundSheen(const Image& image) {
  core::Transform& parent = *image.GetTransform().Parent();
  const Image* const ground = parent.GetObject().Get<Image>();
  if (!ground) return nullptr;
  const float border = ground->surface.border;
  Image& sheen = theme::CreatePanel(parent, {}, Surface());
  // The light lies inside the border, so its corners are rounder by less: a radius of 30 with a
  // border of 8 becomes 22.
  for (size_t i = 0; i < 4; ++i) sheen.surface.radii[i] = std::max(ground->surface.radii[i] - border, 0.f);
  sheen.GetObject().name = "CardBackgroundSheen";
  sheen.takesTouches = false;
  sheen.GetRect().SetHints({.ignored = true});
  sheen.GetRect().Fill(border, border, border, border);
  // Taking the image's own index puts the light directly behind it and in front of earlier
  // siblings.
  sheen.GetTransform().SetSiblingIndex(image.GetTransform().SiblingIndex());
  return &sheen;
}

// Returns the existing effect if there is one, so calling it repeatedly adds no second set of
// layers. The second form is created after the first and covers it; the masked light comes last
// and lies over both.
DualCharacterCardEffect& DualCharacterCardEffect::Of(Image& image) {
  if (auto* effect = image.GetObject().Get<DualCharacterCardEffect>()) return *effect;
  auto& effect = image.GetObject().Add<DualCharacterCardEffect>();
  for (core::Ref<Image>* form : {&effect._first, &effect._second}) {
    *form = &theme::CreateIcon(image, "");
    (*form)->GetRect().Fill();
  }
  // The mask limits the light to the picture.
  RectTransform& area = RectTransform::Create("sheen", &image.GetTransform());
  area.Fill();
  area.GetObject().Add<RectMask>().softness = {20, 20};
  effect._sheen = &theme::CreatePanel(
      area, {},
      Surface(
          Fill({{0, Color::White.WithAlpha(0)}, {0.5f, Color::White}, {1, Color::White.WithAlpha(0)}}, 70)));
  effect._sheen->takesTouches = false;
  effect._backgroundSheen = CreateBackgroundSheen(image);
  effect.Stop();
  return effect;
}

void DualCharacterCardEffect::Play(const DualCharacterForms& forms,
                                   std::shared_ptr<DualCharacterDrive> sharedDrive) {
  if (DualCharacterSettings::Mode == DualCharacterEffectMode::Off) return Stop();
  _drive = sharedDrive ? std::move(sharedDrive) : std::make_shared<DualCharacterDrive>();
  _drive->MeasureOn(theme::RectOf(*this));
  _sweep = {};
  // Until the second sprite arrives, Update holds the blend at 0. The callback captures the
  // image's Ref and checks it, since loading can finish after the image is gone. FormA isn't used
  // here: the first layer copies whatever sprite the image itself has.
  _second->sprite = nullptr;
  _loading = std::make_shared<core::Connection>(
      forms.FormB->OnComplete([second = _second](const std::shared_ptr<Sprite>& sprite) {
        if (second) second->sprite = sprite;
      }));
  _first->GetObject().SetActive(true);
  _second->GetObject().SetActive(true);
  SetEnabled(true);
}

void DualCharacterCardEffect::Stop() {
  _loading = nullptr;
  _tint = Color::White;
  SetEnabled(false);
  _first->GetObject().SetActive(false);
  _second->GetObject().SetActive(false);
  _sheen->color = Color::White.WithAlpha(0);
  if (_backgroundSheen) _backgroundSheen->SetEnabled(false);
  // Update makes the original image transparent, so it has to be made visible again.
  GetObject().Get<Image>()->color = Color::White;
}

// The hue changes a little around 0.15 and 0.85, where one form begins to give way to the other.
static Color HueAt(float blend) {
  // At 0.15 the distance is 0 and the tint is full. At 0.5 it is 0.35, beyond the range of 0.25,
  // so the colour is plain white.
  const float distance = std::min(std::abs(blend - 0.15f), std::abs(blend - 0.85f));
  return core::Lerp(Color::White, Color(1, 0.86f, 1),
                    core::SmoothStep(0, 1, 1 - std::min(distance / 0.25f, 1.f)));
}

void DualCharacterCardEffect::Update() {
  if (DualCharacterSettings::Mode == DualCharacterEffectMode::Off) return Stop();
  Image& image = *GetObject().Get<Image>();
  const bool isShown = image.sprite && image.IsEnabled();
  // The lower bound protects the division by time in DualCharacterSweep, and the upper one keeps a
  // slow frame from skipping much of the movement.
  const float deltaTime = std::clamp(core::Time::UnscaledDelta(), 0.0001f, 1 / 15.f);
  const float blend = isShown && _second->sprite ? _drive->Evaluate(deltaTime) : 0;
  const float onTheWay = core::SmoothStep(0, 1, 1 - std::abs(2 * blend - 1));
  const Color color = HueAt(blend) * _tint;
  _second->color = color.WithAlpha(blend);
  _first->sprite = image.sprite;
  // The first form stays opaque until the halfway point, so that the background doesn't shine
  // through both layers. At 0.75 the second has opacity 0.75 and the first 0.5.
  _first->color = color.WithAlpha(isShown ? 1 - core::InverseLerp(0.5f, 1, blend) : 0);
  // The image remains the source of the sprite but is drawn by the two layers instead. Its own
  // colour is overwritten here in every update.
  image.color = Color::White.WithAlpha(0);
  _sheen->color = Color::White.WithAlpha(onTheWay * 0.7f * _tint.g);  // dark pictures reflect less
  const core::Vector2 size = theme::RectOf(*this).Size();
  // The champion shifts a little against the background.
  constexpr float parallax = 0.03f;
  // Both forms move together. At a width of 400 they go from -12 to 12.
  for (const auto& form : {_first, _second})
    form->GetRect().SetOffset({(2 * blend - 1) * parallax * size.x, 0});
  _sheen->GetRect().SetSize({size.x * 0.5f, size.y});
  // The band is half as wide as the picture. At a width of 400 its centre goes from -280 to 280,
  // and it is fully transparent at both ends.
  _sheen->GetRect().SetOffset({(blend - 0.5f) * size.x * 1.4f, 0});
  ShowSweep(blend, deltaTime);
}

void DualCharacterCardEffect::ShowSweep(float blend, float deltaTime) {
  constexpr float width = 0.3f;
  if (!_backgroundSheen) return;
  _sweep.Follow(blend, deltaTime);
  const float middle = _sweep.Place(), strength = _sweep.Strength();
  const Color clear = Color::White.WithAlpha(0);
  _backgroundSheen->SetEnabled(strength > 0);
  _backgroundSheen->surface.fill = Fill(
      {{middle - width, clear}, {middle, Color::White.WithAlpha(0.8f * strength)}, {middle + width, clear}},
      70);
}

// These layers belong to the copied picture, so the copy's references must lead to its own. The
// background light can be null and lies beside the image, not inside it.
void DualCharacterCardEffect::OnCloned(const core::Copies& copies) {
  copies.Follow(_first);
  copies.Follow(_second);
  copies.Follow(_sheen);
  copies.Follow(_backgroundSheen);
}

}  // namespace ui
