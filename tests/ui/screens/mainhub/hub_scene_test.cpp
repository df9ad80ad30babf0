#include "ui/screens/mainhub/scene/hub_scene.h"

#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_assets.h"
#include "engine/animation/animator.h"
#include "engine/core/json.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "presentation/characters/character_customization.h"
#include "presentation/characters/character_menu_visual.h"
#include "ui/kit/background_scene_view.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/late_downloads.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/main_menu_view.h"
#include "ui/screens/mainhub/scene/animator_randomizer.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"

namespace ui {
namespace {

TEST_F(HubTest, AChampionTurnsIntoTheOtherFormAndBack) {
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  const std::string first(inventory.ActiveDeck().CharacterItemId());
  std::string second;
  for (const metagame::ItemConfig* character : inventory.GetAllCharacters())
    if (character->Id != first) second = character->Id;
  ChangeItems([&](json::Value& items) {
    json::Value form = items[second], metagame = form["metagame"];
    metagame.Set("linkedTo", first);
    form.Set("metagame", metagame);
    items.Set(second, form);
  });
  const_cast<assets::CharacterItemAsset&>(services->ItemAssets->GetCharacterItemAsset(first))
      .IsDualCharacter = true;
  Show();
  HubScene& scene = *hub->Context()->Scene;
  const presentation::CharacterMenuVisual* const usual = scene.Camera().Character();
  scene.SetupCameraCharacter(*inventory.GetDecksByCharacter(second).front());
  t.Step(1);
  const presentation::CharacterMenuVisual* const other = scene.Camera().Character();
  EXPECT_NE(other, usual);
  EXPECT_TRUE(other->GetObject().IsActive());
  EXPECT_FALSE(usual->GetObject().IsActive());
  scene.SetupCameraCharacter();
  t.Step(1);
  EXPECT_EQ(scene.Camera().Character(), usual) << "nobody was dressed anew";
}

TEST_F(HubTest, ItsOwnCourtStandsAtOnceAfterAMatchOnAnother) {
  Show();
  const auto art = hub->Context()->Art;
  const std::string own = hub->Context()->Scene->MainHubTourId();
  ASSERT_NE(own, "Tour1");
  art->Arenas.Load(art->Tours->GetArenaAssetsById("Tour1"), match::TerrainType::Hard);
  hub = CreateMainHubViewController(services, art);
  hub->Context()->Popups->Popups = {};
  services->Wireframe->PresentViewController(hub);
  t.Step(0.1);
  EXPECT_FALSE(t.Get<BackgroundSceneView>("BackgroundSceneView").IsPresenting());
  EXPECT_TRUE(art->Arenas.IsArenaAssetsAlreadyLoaded(
      art->Tours->GetArenaAssetsById(own), services->Configs->TourConfig->GetTerrainTypeByTourId(own)));
}

TEST_F(LateDownloadsTest, HomeShowsHowFarTheChampionsLookHasComeUntilItIsHereOrCannotBeHad) {
  HubScene& scene = *hub->Context()->Scene;
  const auto wear = [&](const char* outfit) {
    metagame::Deck deck = services->Caches->PlayerInventoryCache->ActiveDeck();
    deck.Skin = outfit;
    scene.SetupCameraCharacter(deck);
    t.Step();
  };
  for (const bool comes : {false, true}) {
    wear("");
    EXPECT_FALSE(t.Shown("LookDownload"));
    wear(Outfit);
    ASSERT_TRUE(t.Shown("LookDownload"));
    EXPECT_EQ(t.Find("LookDownload").Position(),
              hub->Context()->Home->TView().Place(HomePlace::Downloading).Position());
    hub->Show(MainHubTab::Shop);
    t.Step(1);
    EXPECT_EQ(t.Find("LookDownload").Position(), hub->TView().Notice().Position());
    hub->Show(MainHubTab::MainMenu);
    t.Step(1);
    const core::Ref<presentation::CharacterMenuVisual> inUsualClothes(scene.Camera().Character());
    comes ? library->AllowQueuedDownloads(true) : library->CancelAssetBundleDownload(Bundle);
    EXPECT_TRUE(Until([&] { return !t.Shown("LookDownload"); }));
    EXPECT_EQ(services->ItemAssets->IsSkinDownloaded(Outfit), comes);
    EXPECT_NE(scene.Camera().Character(), inUsualClothes.Get());
  }
}

TEST_F(LateDownloadsTest, AnOutfitArrivesEvenIfItsChampionsArtIsWithdrawn) {
  metagame::Deck deck = services->Caches->PlayerInventoryCache->ActiveDeck();
  const assets::CharacterItemAsset& champion =
      services->ItemAssets->GetCharacterItemAsset(deck.CharacterItemId());
  const_cast<assets::CharacterItemAsset&>(champion).CharacterBundleName = "withdrawnassetbundle";
  deck.Skin = Outfit;
  HubScene& scene = *hub->Context()->Scene;
  scene.SetupCameraCharacter(deck);
  t.Step();
  EXPECT_TRUE(t.Shown("LookDownload"));
  const core::Ref<presentation::CharacterMenuVisual> inUsualClothes(scene.Camera().Character());
  library->AllowQueuedDownloads(true);
  EXPECT_TRUE(Until([&] { return !t.Shown("LookDownload"); }));
  EXPECT_NE(scene.Camera().Character(), inUsualClothes.Get());
}

TEST_F(HubTest, TheCameraGoesAroundTheChampionWhoMayStepAside) {
  Show();
  MainHubCamera& camera = hub->Context()->Scene->Camera();
  render::Camera& eye = *render::Camera::Main();
  float seen = 0;
  const core::Connection seeing =
      eye.BeforeCulling.Add([&seen](render::Camera&) { seen = render::Light::Sun()->shadowColor.a; });
  const auto shadow = [&] {
    eye.Render();
    return seen;
  };
  const float hardShadow = shadow();
  camera.Show(MainHubCameraView::Skins);
  t.Step(1);
  EXPECT_LT(shadow(), hardShadow);
  EXPECT_EQ(render::Light::Sun()->shadowColor.a, hardShadow) << "matches have the same sun";
  const core::Vector3 before = eye.GetTransform().Position(), champion = camera.GetTransform().Position();
  for (const float degrees : {30.f, 60.f}) camera.SetSkinsCameraOffsetX(degrees);
  t.Step();
  const core::Vector3 aside = eye.GetTransform().Position();
  EXPECT_NEAR(
      Dot(core::Vector3{before.x, 0, before.z} - champion, core::Vector3{aside.x, 0, aside.z} - champion), 0,
      0.1f);
  camera.ClearSkinsCameraOffset();
  t.Step();
  EXPECT_NEAR(Distance(eye.GetTransform().Position(), before), 0, 0.01f);

  camera.DelayedCharacterActivation(false, 0.5f);
  const auto isThere = [&] { return camera.Character()->GetObject().IsActive(); };
  t.Step(0.3);
  EXPECT_TRUE(isThere());
  t.Until([&] { return !isThere(); });
  camera.Show(MainHubCameraView::MainMenu);
  t.Step(1);
  EXPECT_TRUE(isThere());
  EXPECT_EQ(shadow(), hardShadow);
}

TEST_F(HubTest, TheChampionIsInFocusFromTheFirstPictureOn) {
  MainHubCamera::Create(/*sways=*/false);
  render::Camera& eye = *render::Camera::Main();
  const auto focus = [&] {
    t.Step();
    eye.Render();
    return eye.post.dof.focusDistance;
  };
  const float first = focus();
  EXPECT_NEAR(first, focus(), 0.01f);
}

TEST_F(HubTest, TheChampionWavesAtHomeAlone) {
  Show();
  MainHubCamera& camera = hub->Context()->Scene->Camera();
  const auto wavesDuring = [&](int seconds) {
    int waves = 0;
    bool isWaving = false;
    for (int step = 0; step < seconds * 4; ++step) {
      core::Frame::Step(0.25);
      const auto state = camera.Character()->Customization().Animator->Current().state;
      if (!std::exchange(isWaving, state == core::NameId("Taunt")) && isWaving) ++waves;
    }
    return waves;
  };
  camera.Show(MainHubCameraView::Deck);
  wavesDuring(3);  // lets the greeting end
  EXPECT_EQ(wavesDuring(16), 0);
  camera.Show(MainHubCameraView::MainMenu);
  EXPECT_EQ(wavesDuring(4), 1);
  const int waves = wavesDuring(45);
  EXPECT_TRUE(waves >= 3 && waves <= 5) << waves;
}

TEST_F(HubTest, AGroupDoesntMoveInStep) {
  animation::Controller controller;
  controller.layers = {
      {.states = {{.name = "Wave", .motion = std::make_shared<animation::Clip>("Wave", 2, true)}}}};
  AnimatorRandomizer& group = core::SceneObject::Create("Group").Add<AnimatorRandomizer>();
  group.minSpeed = group.maxSpeed = 0.5f;
  std::set<float> rounds;
  for (int i = 0; i < 5; ++i)
    group.animators.emplace_back(
        &core::SceneObject::Create("One", &group.GetTransform())
             .Add<animation::Animator>(std::make_shared<animation::Controller>(controller)));
  t.Step();
  for (const auto& animator : group.animators) {
    EXPECT_EQ(animator->speed, 0.5f);
    rounds.insert(animator->Current().rounds);
  }
  EXPECT_GT(rounds.size(), 1u);
  group.GetObject().Destroy();
}

}  // namespace
}  // namespace ui
