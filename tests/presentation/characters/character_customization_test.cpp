#include "presentation/characters/character_customization.h"

#include "assets/characters/look.h"
#include "engine/animation/animator.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/render/renderer.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/characters/character_menu_visual.h"

namespace presentation {
namespace {

struct CharacterCustomizationTest : core::EngineTest {};

TEST_F(CharacterCustomizationTest, TheRacketHangsOnTheArmThatPlays) {
  for (const bool left : {false, true}) {
    assets::Look look;
    look.LeftHanded = left;
    const auto& custom = CharacterCustomization::Create(look);
    const auto playing = custom.GetArmChain(true), other = custom.GetArmChain(false);
    EXPECT_EQ(playing.hand.GetObject().name, left ? "L_Hand_JNT" : "R_Hand_JNT");
    EXPECT_EQ(playing.bendGoal.GetObject().name, left ? "L_ArmBendGoal_U" : "R_ArmBendGoal_U");
    EXPECT_TRUE(custom.RacketParent->IsChildOf(playing.hand));
    EXPECT_TRUE(custom.BallSlotOnHand->IsChildOf(other.hand));
    EXPECT_THROW(custom.Bone("Tail"), core::OutOfRange);
  }
}

TEST_F(CharacterCustomizationTest, WearsWhatIsEquippedOverItsOwnClothes) {
  assets::Look look = assets::Look::Named("Nils");
  look.Wear("33cdfa58-11a7-472b-a409-c3ce53375b81");  // strings with effects
  look.Wear("2e15278b-5da0-4a3c-b7a2-9cf44a65af54");  // shoes
  look.Wear("nothing known");
  EXPECT_EQ(look.Shoe, "green");
  EXPECT_EQ(look.Shirt, "sky");
  const auto& visual = CharacterGameplayVisual::Create(look, 1, nullptr);
  EXPECT_EQ(visual.GetStrongHitName(true), "Lightning");
  EXPECT_EQ(visual.GetStringSfxType(), StringSfxType::Gladiator);
}

TEST_F(CharacterCustomizationTest, WavesInTheMenusUnlessItMayNot) {
  auto& visual = CharacterMenuVisual::Create({});
  const auto state = [&] {
    core::Frame::Step(1 / 60.0, 5);
    return visual.Customization().Animator->Current().state;
  };
  visual.TriggerTaunt();
  EXPECT_EQ(state(), core::NameId("Taunt"));

  visual.Customization().DisableTaunt();
  visual.GetObject().SetActive(false);
  visual.GetObject().SetActive(true);
  visual.TriggerTaunt();
  EXPECT_EQ(state(), core::NameId("Idle"));
}

TEST_F(CharacterCustomizationTest, AnOverlayLiesOverTheBodyUntilItIsRemoved) {
  auto& visual = CharacterGameplayVisual::Create({}, 1, nullptr);
  const auto& body = *visual.Customization().CurrentBodyMeshRenderer;
  const auto before = body.SharedMaterials();
  const auto ice = std::make_shared<render::Material>(), gold = std::make_shared<render::Material>();
  visual.AddBodyMaterialOverlay([&](std::string_view mesh) { return mesh == "Body" ? ice : nullptr; });
  visual.AddBodyMaterialOverlay([&](std::string_view) { return gold; });  // one at a time
  ASSERT_EQ(body.SharedMaterials().size(), before.size() + 1);
  EXPECT_EQ(body.SharedMaterials().back(), ice);
  visual.RemoveBodyMaterialOverlay();
  EXPECT_EQ(body.SharedMaterials(), before);
}

}  // namespace
}  // namespace presentation
