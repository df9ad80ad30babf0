#include "ui/screens/mainhub/scene/hub_scene.h"

#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_assets.h"
#include "engine/core/json.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "presentation/characters/character_menu_visual.h"
#include "ui/kit/background_scene_view.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"

namespace ui {
namespace {

TEST_F(HubTest, AChampionTurnsIntoHisOtherFormAndBack) {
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

}  // namespace
}  // namespace ui
