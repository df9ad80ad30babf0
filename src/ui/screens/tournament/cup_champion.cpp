/*
 * Shows a character who lifts a cup, as a picture in the layout. Create() sets up the figure, its
 * animations and the cup, then frames the figure. From there the animator moves the hands, and
 * HeldCup derives the cup's place, lean and size from them in each frame, so Hold() needs no code
 * for the cup.
 */
#include "ui/screens/tournament/cup_champion.h"

#include "assets/characters/character.h"
#include "assets/characters/character_controller.h"
#include "engine/animation/animator.h"
#include "engine/core/scene_object.h"
#include "presentation/characters/character_customization.h"
#include "presentation/characters/racket_assembler.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

using core::Vector3;

namespace {

// Keeps the cup between the champion's hands. While the hands are low, the cup is smaller and leans forward,
// to leave the face free. The cup grows as it is lifted.
class HeldCup final : public core::Behaviour {
 public:
  core::Ref<core::Transform> Left, Right;

 protected:
  void LateUpdate() override {
    core::Transform& cup = GetTransform();
    const Vector3 hands = cup.Parent()->ToLocal((Left->Position() + Right->Position()) * 0.5f);
    constexpr float low = 0.84f, high = 1.7f;
    // SmoothStep makes the change start and end gently. With the hands at 1.055, a quarter of the
    // way, `lifted` is only about 0.16 and the scale 0.68.
    const float lifted = core::SmoothStep(0, 1, core::InverseLerp(low, high, hands.y));
    cup.SetLocalPosition(hands + Vector3{0, 0.05f, -0.05f} * lifted);
    cup.SetLocalRotation(core::Quaternion::Euler(core::Lerp(34, 19, lifted), 0, 0));
    cup.SetLocalScale(Vector3::One * core::Lerp(0.62f, 1, lifted));
  }
};

}  // namespace

CupChampion& CupChampion::Create(theme::Parent parent, const assets::Look& look) {
  constexpr ModelPicture::Framing framing{-0.3f, 3.1f, /*hasGround=*/true};
  constexpr core::Vector2 size{1.9f * Meter, (framing.top - framing.bottom) * Meter};
  RectTransform& rect = RectTransform::Create("Champion", &parent.transform);
  auto& champion = rect.GetObject().Add<CupChampion>();

  auto& figure = presentation::CharacterCustomization::Create(look);
  figure.Animator->SetController(assets::CupController(look.LeftHanded));
  // The racket would otherwise stay in a hand that now holds the cup.
  figure.CurrentRacketAssembler->GetObject().SetActive(false);
  champion._animator = figure.Animator;
  auto& cup = assets::CreateProp(assets::Prop::Cup, &figure.GetTransform()).Add<HeldCup>();
  // Both bones must be set before the cup's first LateUpdate(), which uses them unchecked.
  cup.Left = &figure.Bone("L_Hand_JNT");
  cup.Right = &figure.Bone("R_Hand_JNT");

  CharacterPicture& picture = CharacterPicture::Create(rect, size, framing);
  // Lifts the picture by 1.4 * 490 = 686 units, the middle of its framing, so that height 0 lies
  // at the rect's centre.
  theme::RectOf(picture).SetOffset({0, (framing.top + framing.bottom) / 2 * Meter});
  picture.Setup(figure);
  picture.Turn(12);  // so that the champion looks straight ahead
  champion._picture = &picture;
  return champion;
}

void CupChampion::Hold() { _animator->Play("Held"); }
void CupChampion::SetShade(core::Color color) { _picture->SetShade(color); }

}  // namespace ui
