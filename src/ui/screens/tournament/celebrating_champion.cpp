/*
 * Builds a character, shows it as a picture in the layout, and animates what it has won.
 * CreateWithCup() and CreateForCrown() prepare the figure, then hand it to Create(), which frames
 * it and keeps its animator. Small behaviours on the figure and its props do the work of each
 * frame: one follows the hands with the cup, one floats the crown, one restarts the leaps. Cheer()
 * needs the crown, which only CreateForCrown() sets.
 */
#include "ui/screens/tournament/celebrating_champion.h"

#include "assets/characters/character.h"
#include "assets/characters/character_controller.h"
#include "engine/animation/animator.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/render/renderer.h"
#include "presentation/animation/animator_hash.h"
#include "presentation/characters/character_customization.h"
#include "presentation/characters/racket_assembler.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/rewards/bags/ornaments.h"

namespace ui {

using core::Vector3;
using presentation::CharacterCustomization;

namespace {

// Keeps the cup between the champion's hands. While the hands are low, the cup is smaller and leans forward,
// to leave the face free. The cup grows as it is lifted.
class HeldCup final : public core::Behaviour {
 public:
  core::Ref<core::Transform> Left, Right;

 protected:
  void LateUpdate() override {
    core::Transform& cup = GetTransform();
    // The middle between the hands is converted to the space of the cup's parent, so the heights
    // below don't depend on where the figure stands.
    const Vector3 hands = cup.Parent()->ToLocal((Left->Position() + Right->Position()) * 0.5f);
    constexpr float low = 0.84f, high = 1.7f;
    // With the hands at 1.27, halfway between low and high, `lifted` is 0.5: the cup leans by 26.5
    // degrees, has a scale of 0.81, and sits 0.025 above the middle of the hands.
    const float lifted = core::SmoothStep(0, 1, core::InverseLerp(low, high, hands.y));
    cup.SetLocalPosition(hands + Vector3{0, 0.05f, -0.05f} * lifted);
    cup.SetLocalRotation(core::Quaternion::Euler(core::Lerp(34, 19, lifted), 0, 0));
    cup.SetLocalScale(Vector3::One * core::Lerp(0.62f, 1, lifted));
  }
};

// The crown from the King's bag. It floats over the champion's hands, and turns a little to both sides.
class FloatingCrown final : public core::Behaviour {
 public:
  static FloatingCrown& Create(core::Transform& figure) {
    constexpr core::Vector2 size{0.42f, 0.31f};  // as on the bag
    render::Solids solids;
    bags::Crown(solids, bags::Face::Back({}), size, bags::Diamond);
    core::SceneObject& object = core::SceneObject::Create("Crown", &figure);
    object.Add<render::MeshFilter>(std::make_shared<render::Mesh>(solids.Take("Crown")));
    object.Add<render::MeshRenderer>(std::make_shared<render::Material>());
    return object.Add<FloatingCrown>();
  }

 protected:
  void Update() override {
    // The bob takes about 2.4 seconds and the turn about 3.7, so the two drift apart and the
    // movement doesn't look like a short loop. Only position and rotation are set here. The scale
    // is left to the tween in Cheer().
    constexpr float height = 2.62f, bob = 0.025f, turn = 16;
    _second += core::Time::Delta();
    GetTransform().SetLocalPosition({0, height + bob * std::sin(2.6f * _second), 0});
    GetTransform().SetLocalRotation(core::Quaternion::Euler(0, turn * std::sin(1.7f * _second), 0));
  }

 private:
  float _second = 0;
};

// Leaps again soon after landing. After a match, champions rest longer between their leaps.
class EagerLeaps final : public core::Behaviour {
 public:
  core::Ref<animation::Animator> Animator;

 protected:
  void Update() override {
    // Times are given as parts of a round of 1.6 seconds: `landed` is 0.8125 and `crouching`
    // 0.03125.
    constexpr float seconds = 1.6f, landed = 1.3f / seconds, crouching = 0.05f / seconds;
    static const core::NameId cheer("CelebrationFinal");
    const animation::Animator::Playing playing = Animator->Current();
    // Cuts off the rest after landing and begins again just inside the crouch, which gives a leap
    // about every 1.25 seconds. Nothing happens until the animator has entered this state by
    // itself, after Cheer().
    if (playing.state == cheer && playing.rounds >= landed) Animator->Play(cheer, 0, crouching);
  }
};

CharacterCustomization& CreateWithoutRacket(const assets::Look& look) {
  auto& figure = CharacterCustomization::Create(look);
  // Both celebrations need free hands. The racket stays part of the figure and is only switched
  // off.
  figure.CurrentRacketAssembler->GetObject().SetActive(false);
  return figure;
}

}  // namespace

CelebratingChampion& CelebratingChampion::Create(theme::Parent parent, CharacterCustomization& figure) {
  constexpr ModelPicture::Framing framing{-0.3f, 3.1f, /*hasGround=*/true};
  constexpr core::Vector2 size{1.9f * Meter, (framing.top - framing.bottom) * Meter};
  RectTransform& rect = RectTransform::Create("Champion", &parent.transform);
  auto& champion = rect.GetObject().Add<CelebratingChampion>();
  champion._animator = figure.Animator;
  CharacterPicture& picture = CharacterPicture::Create(rect, size, framing);
  // The picture shows heights from -0.3 to 3.1, so its middle is at 1.4. Moving it up by 1.4 * 490
  // = 686 units puts height 0, the feet, at the centre of the rect.
  theme::RectOf(picture).SetOffset({0, (framing.top + framing.bottom) / 2 * Meter});
  picture.Setup(figure);
  picture.Turn(12);  // so that the champion looks straight ahead
  champion._picture = &picture;
  return champion;
}

CelebratingChampion& CelebratingChampion::CreateWithCup(theme::Parent parent, const assets::Look& look) {
  CharacterCustomization& figure = CreateWithoutRacket(look);
  figure.Animator->SetController(assets::CupController(look.LeftHanded));
  auto& cup = assets::CreateProp(assets::Prop::Cup, &figure.GetTransform()).Add<HeldCup>();
  // HeldCup reads both hands in each LateUpdate() without a check, so they must be set before its
  // first one.
  cup.Left = &figure.Bone("L_Hand_JNT");
  cup.Right = &figure.Bone("R_Hand_JNT");
  return Create(parent, figure);
}

CelebratingChampion& CelebratingChampion::CreateForCrown(theme::Parent parent, const assets::Look& look) {
  CharacterCustomization& figure = CreateWithoutRacket(look);
  core::Transform& crown = FloatingCrown::Create(figure.GetTransform()).GetTransform();
  // The crown already floats from the start, but at scale zero it can't be seen until Cheer() lets
  // it grow.
  crown.SetLocalScale(Vector3::Zero);
  // Stays idle while the champion just stands there, as it reacts to the cheering state alone.
  figure.GetObject().Add<EagerLeaps>().Animator = figure.Animator;
  CelebratingChampion& champion = Create(parent, figure);
  champion._crown = &crown;
  return champion;
}

void CelebratingChampion::Hold() { _animator->Play("Held"); }

void CelebratingChampion::Cheer() {
  constexpr float leaping = 0.42f, growing = 0.45f, size = 2.3f;  // the first two in seconds
  _animator->SetBool(presentation::AnimatorHash::Player::CelebrationFinal, true);
  // Growth starts after 0.21 seconds, in the middle of the first leap, and ends at 0.66. OutBack
  // overshoots the final size a little before it settles.
  core::TweenLocalScale(*_crown, Vector3::One * size, growing)
      .Eased(core::Ease::OutBack)
      .Delayed(leaping / 2);
}

void CelebratingChampion::SetShade(core::Color color) { _picture->SetShade(color); }

}  // namespace ui
