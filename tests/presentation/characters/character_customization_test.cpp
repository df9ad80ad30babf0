/*
 * Dresses characters in looks and checks what that does to their meshes, materials, joints,
 * effects and animations. A Look gathers equipped items by id; creating a character from it, or
 * calling Wear on one that exists, turns it into scene objects, which the tests then search for by
 * component or by bone name. Effects that depend on time or speed are checked by moving the
 * character and stepping frames. The later tests cover menu props, lights, taunts and material
 * overlays.
 */
#include "presentation/characters/character_customization.h"

#include "assets/characters/look.h"
#include "engine/animation/animator.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene.h"
#include "engine/core/scene_object.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "presentation/ball/ghost_effect.h"
#include "presentation/characters/animation_event_receiver.h"
#include "presentation/characters/character_event_animation_broadcast.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/characters/character_light_toggle.h"
#include "presentation/characters/character_menu_visual.h"
#include "presentation/characters/racket_assembler.h"
#include "presentation/characters/racket_vfx_customization.h"

namespace presentation {
namespace {

struct CharacterCustomizationTest : core::EngineTest {};

TEST_F(CharacterCustomizationTest, TheRacketHangsOnTheArmThatPlays) {
  for (const bool left : {false, true}) {
    assets::Look look;
    look.LeftHanded = left;
    const auto& custom = CharacterCustomization::Create(look);
    // True asks for the arm that holds the racket and false for the one that holds the ball, so a
    // left-handed look swaps the two chains.
    const auto playing = custom.GetArmChain(true), other = custom.GetArmChain(false);
    EXPECT_EQ(playing.hand.GetObject().name, left ? "L_Hand_JNT" : "R_Hand_JNT");
    EXPECT_EQ(playing.bendGoal.GetObject().name, left ? "L_ArmBendGoal_U" : "R_ArmBendGoal_U");
    EXPECT_TRUE(custom.RacketParent->IsChildOf(playing.hand));
    EXPECT_TRUE(custom.BallSlotOnHand->IsChildOf(other.hand));
    // An unknown bone name throws instead of giving back something empty, so callers need no null
    // check but must know the name.
    EXPECT_THROW(custom.Bone("Tail"), core::OutOfRange);
  }
}

TEST_F(CharacterCustomizationTest, WearsWhatIsEquippedOverItsOwnClothes) {
  assets::Look look = assets::Look::Named("Nils");
  look.Wear("33cdfa58-11a7-472b-a409-c3ce53375b81");  // strings with effects
  look.Wear("1d15278b-5da0-4a3c-b7a2-9cf44a65af43");  // shoes
  // An id that is not known is passed over without an error and leaves the rest of the look alone.
  look.Wear("nothing known");
  EXPECT_EQ(look.Shoe, "green");
  EXPECT_EQ(look.Shirt, "sky");
  const auto& visual = CharacterGameplayVisual::Create(look, 1, nullptr);
  // The strings equipped above decide both the name of the strong hit and the kind of sound.
  EXPECT_EQ(visual.GetStrongHitName(true), "Lightning");
  EXPECT_EQ(visual.GetStringSfxType(), StringSfxType::Gladiator);
}

TEST_F(CharacterCustomizationTest, ChangesWhereItStands) {
  assets::Look look = assets::Look::Named("Nils");
  auto& custom = CharacterCustomization::Create(look);
  // Gathers the body's mesh first and then one for each mesh filter below the character. The
  // shared pointers keep the old meshes alive, so they can still be compared after new ones are
  // worn.
  const auto drawn = [&] {
    std::vector<std::shared_ptr<render::Mesh>> meshes{custom.CurrentBodyMeshRenderer->sharedMesh};
    for (const auto* filter : custom.GetObject().GetAllInChildren<render::MeshFilter>())
      meshes.push_back(filter->SharedMesh());
    return meshes;
  };
  const auto before = drawn();
  ASSERT_EQ(before.size(), 2u);                       // the body and the racket, whatever the character wears
  look.Wear("1d15278b-5da0-4a3c-b7a2-9cf44a65af43");  // shoes
  look.Wear("37f7510d-42fc-473c-b90d-60f4cf59480b");  // a racket
  custom.Wear(look);
  const auto after = drawn();
  ASSERT_EQ(after.size(), 2u);
  for (size_t i = 0; i < after.size(); ++i) {
    // A different number of vertices shows that the mesh was exchanged, while the same number of
    // bind poses shows that it still fits the joints it is bound to.
    EXPECT_NE(after[i]->vertices.size(), before[i]->vertices.size());
    EXPECT_EQ(after[i]->bindPoses.size(), before[i]->bindPoses.size());
  }
}

TEST_F(CharacterCustomizationTest, SomeRacketsShimmerTheFasterTheyMove) {
  assets::Look look = assets::Look::Named("Nils");
  auto& custom = CharacterCustomization::Create(look);
  // This reference is taken once and used after each change of look, so Wear has to keep the
  // renderer's object and exchange its materials.
  const auto& racket = *custom.CurrentRacketAssembler->GetObject().Get<render::MeshRenderer>();
  // Moves the character for two frames at the given speed, a sixtieth of it each frame, and reads
  // the shimmer. A material without that property gives nullopt, which is how plain rackets are
  // told apart.
  const auto glint = [&](float speed) {
    for (int i = 0; i < 2; ++i) {
      custom.GetTransform().SetPosition(custom.GetTransform().Position() + core::Vector3{speed / 60, 0, 0});
      core::Frame::Step(1 / 60.0);
    }
    const render::Material& material = *racket.SharedMaterials().front();
    return material.Has("_AnimGold") ? std::optional(material.GetFloat("_AnimGold")) : std::nullopt;
  };
  EXPECT_EQ(glint(20), std::nullopt);
  look.Wear("37f7510d-42fc-473c-b90d-60f4cf59480b");
  custom.Wear(look);
  // A missing property would throw here. The value stays from -1 to below 0 at a speed of 1 and
  // reaches 1 at 20.
  const float slow = glint(1).value();
  EXPECT_GE(slow, -1);
  EXPECT_LT(slow, 0);
  EXPECT_EQ(glint(20), 1);
  custom.Wear(assets::Look::Named("Nils"));
  EXPECT_EQ(glint(20), std::nullopt);
}

TEST_F(CharacterCustomizationTest, SomeKeepTheirOwnShoesAndBands) {
  assets::Look look = assets::Look::Named("Nils");
  // The lock has to be set before the items are tried on, since it is Wear that heeds it. The same
  // shoes turn an unlocked Nils's from "sky" to "green" and change nothing here.
  look.LockCustomizations = true;
  for (const char* item : {"1d15278b-5da0-4a3c-b7a2-9cf44a65af43", "8f6171dd-0bf2-585d-a910-e67b96a4bd00",
                           "37f7510d-42fc-473c-b90d-60f4cf59480b"})
    look.Wear(item);
  EXPECT_EQ(look.Shoe, "sky");
  EXPECT_EQ(look.Wrist, "white");
  EXPECT_EQ(look.Armband, "");
  EXPECT_EQ(look.Frame, "steel");
}

TEST_F(CharacterCustomizationTest, OnlySomeStringsLeaveAfterImages) {
  assets::Look look;
  auto& custom = CharacterCustomization::Create(look);
  const auto ghosts = [&] { return custom.GetObject().GetAllInChildren<GhostEffectVisual>().size(); };
  custom.RunGhostEffect(1);
  EXPECT_EQ(ghosts(), 0u);
  look.Wear("33cdfa58-11a7-472b-a409-c3ce53375b81");
  custom.Wear(look);
  custom.RunGhostEffect(1);
  EXPECT_EQ(ghosts(), 1u);
  custom.Wear({});  // while ghosts are still fading
  EXPECT_EQ(ghosts(), 0u);
  // Steps on after the removal, so that anything still working on the ghosts that were fading
  // would show itself.
  core::Frame::Step(1 / 60.0, 5);
}

TEST_F(CharacterCustomizationTest, SomeAfterImagesGoOnUntilTheirObjectIsGone) {
  auto& custom = CharacterCustomization::Create({});
  // Sits on the body's own object, so destroying the character destroys the effect with it.
  auto& ghost = custom.CurrentBodyMeshRenderer->GetObject().Add<GhostEffectVisual>();
  ghost.Setup(GhostEffectData::Of(core::Color::White), *custom.CurrentBodyMeshRenderer);
  // Runs an effect of 0.2 s and keeps the character moving for a full second, five times as long.
  // The frames are looked for by name in the whole scene, and one that still runs means that the
  // effect went on.
  const auto isLeftAfter = [&](bool runOnce) {
    ghost.Run(0.2f, runOnce);
    for (int i = 0; i < 60; ++i) {
      custom.GetTransform().SetPosition(custom.GetTransform().Position() + core::Vector3{0.3f, 0, 0});
      core::Frame::Step(1 / 60.0);
    }
    return std::ranges::any_of(core::Scene::FindAll<render::MeshRenderer>(), [](const auto* frame) {
      return frame->GetObject().name == "GhostFrame" && frame->IsRunning();
    });
  };
  EXPECT_FALSE(isLeftAfter(true));
  EXPECT_TRUE(isLeftAfter(false));
  custom.GetObject().Destroy();
  core::Frame::Step(1 / 60.0, 2);
  // The frames must go along with the effect that made them, so an endless effect leaves nothing
  // behind in the scene.
  EXPECT_TRUE(core::Scene::AllObjects().empty());
}

TEST_F(CharacterCustomizationTest, ItsStringsCarryAPictureUnlessThatIsHidden) {
  auto& strings = *CharacterCustomization::Create({}).CurrentRacketVfxCustomization;
  const auto shown = [&] { return strings.GetObject().GetAllInChildren<render::MeshRenderer>().size(); };
  const auto paint = std::make_shared<render::Material>();
  strings.SetVisible(false);
  strings.SetDecalMaterial(paint);
  strings.SetShadowMaterial(paint);
  EXPECT_EQ(shown(), 0u);
  strings.SetVisible(true);
  // Only the decal is set again once the strings are visible, yet two renderers have to be there.
  strings.SetDecalMaterial(paint);
  EXPECT_EQ(shown(), 2u);
}

TEST_F(CharacterCustomizationTest, MeshesMadeApartMoveWithItsJoints) {
  auto& custom = CharacterCustomization::Create({});
  core::SceneObject& shoes = core::SceneObject::Create("Shoes");
  auto& mesh = core::SceneObject::Create("Mesh", &shoes.GetTransform()).Add<render::SkinnedMeshRenderer>();
  // One bone has no counterpart in the character and the other has, which covers both outcomes of
  // matching by name.
  for (const char* bone : {"Tail", "L_Toe_JNT"})
    mesh.bones.emplace_back(&core::SceneObject::Create(bone, &shoes.GetTransform()).GetTransform());
  // This reference turns false once its object is destroyed, which shows that attaching uses up
  // the object it is given. The mesh itself is moved and not copied, so the reference to it stays
  // good while the one to the shoes does not.
  const core::Ref<core::SceneObject> before(&shoes);
  const core::SceneObject& worn = custom.AttachSkinnedMeshes(shoes);
  EXPECT_FALSE(before);
  EXPECT_EQ(worn.name, "Shoes");
  ASSERT_EQ(worn.GetInChildren<render::SkinnedMeshRenderer>(), &mesh);
  // A bone without a counterpart becomes null and keeps its place in the list, so the indices of
  // the others still hold.
  EXPECT_EQ(mesh.bones[0], nullptr);
  EXPECT_EQ(mesh.bones[1], custom.GetToes()[1]);
  EXPECT_EQ(mesh.WorldBounds().center, custom.CurrentBodyMeshRenderer->WorldBounds().center);
}

TEST_F(CharacterCustomizationTest, TellsOfItsServe) {
  auto& custom = CharacterCustomization::Create({});
  core::SceneObject& rig = custom.RigRoot->GetObject();
  auto& receiver = rig.Add<AnimationEventReceiver>(2);
  std::string heard;
  const auto hit = custom.EventAnimationBroadcast->OnFootstep.Add([&] { heard += "hit "; });
  const auto toss = custom.EventAnimationBroadcast->OnBallServe.Add([&] { heard += "toss "; });
  const auto second = receiver.OnAnimationTriggered[1].Add([&] { heard += "second "; });
  // The events are raised by hand, so no clip has to play. Five of them give three words: the hit
  // is heard once although a footstep and a stroke contact are both raised, and of the two
  // numbered triggers just one reaches index 1.
  for (const animation::ClipEvent& event :
       std::initializer_list<animation::ClipEvent>{{0, "LeaveHand"},
                                                   {0, "Footstep"},
                                                   {0, "StrokeContactPoint"},
                                                   {0, "TriggerEvent", 1},
                                                   {0, "TriggerEvent", 2}})
    custom.Animator->ClipEventReached.Raise(event);
  EXPECT_EQ(heard, "toss hit second ");
}

TEST_F(CharacterCustomizationTest, HasPropsInMenus) {
  for (const auto& [name, prop, joint] : {std::tuple("Maya", "Ball", "BallOnHips_U"),
                                          {"Tarek", "Bottle", "L_Hand_JNT"},
                                          {"Ines", "Ball", "R_Hand_JNT"}}) {
    CharacterCustomization& custom = CharacterMenuVisual::Create(assets::Look::Named(name)).Customization();
    custom.ScanForBones();
    // Bone throws for a name it does not know, so a prop that is missing fails the test as well.
    EXPECT_TRUE(custom.Bone(prop).IsChildOf(custom.Bone(joint))) << name;
    custom.DisableMenuBall();
    // Only the ball on Maya's hips is switched off. The ball in Ines's hand and Tarek's bottle
    // stay, although Ines's prop is also named "Ball".
    EXPECT_EQ(custom.Bone(prop).GetObject().IsActive(), std::string_view(name) != "Maya");
  }
}

TEST_F(CharacterCustomizationTest, MenusHaveTheirOwnLight) {
  auto& menu = core::SceneObject::Create("Menu").Add<render::Light>();
  auto& match = core::SceneObject::Create("Match").Add<render::Light>();
  auto& toggle = core::SceneObject::Create("Lights").Add<CharacterLightToggle>(menu, match);
  EXPECT_EQ(render::Light::Sun(), &match);
  toggle.ToggleToMenuLight();
  EXPECT_EQ(render::Light::Sun(), &menu);
  toggle.ToggleToGameplayLight();
  EXPECT_EQ(render::Light::Sun(), &match);
}

TEST_F(CharacterCustomizationTest, WavesInTheMenusUnlessItMayNot) {
  auto& visual = CharacterMenuVisual::Create({});
  // Each call also moves time on by five frames, so asking for the state twice may give two
  // answers.
  const auto state = [&] {
    core::Frame::Step(1 / 60.0, 5);
    return visual.Customization().Animator->Current().state;
  };
  int ended = 0;
  visual.TriggerTaunt([&] { ++ended; });
  EXPECT_EQ(state(), core::NameId("Taunt"));
  EXPECT_EQ(ended, 0);
  // Waits in steps of five frames for the taunt to end. The limit of 60 rounds, or five seconds,
  // turns an endless taunt into a failed check instead of a test that hangs.
  for (int i = 0; i < 60 && state() == core::NameId("Taunt"); ++i) continue;
  EXPECT_EQ(ended, 1);

  visual.Customization().DisableTaunt();
  // Switching the object off and on again must not bring the taunt back.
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
  // The function is asked with the name of a mesh and answers with the material to lay over it, or
  // null for none.
  visual.AddBodyMaterialOverlay([&](std::string_view mesh) { return mesh == "Body" ? ice : nullptr; });
  // Ignored, as there is an overlay already.
  visual.AddBodyMaterialOverlay([&](std::string_view) { return gold; });
  ASSERT_EQ(body.SharedMaterials().size(), before.size() + 1);
  // The overlay comes last, after the body's own materials, so taking it away leaves the list just
  // as it was.
  EXPECT_EQ(body.SharedMaterials().back(), ice);
  visual.RemoveBodyMaterialOverlay();
  EXPECT_EQ(body.SharedMaterials(), before);
}

}  // namespace
}  // namespace presentation
