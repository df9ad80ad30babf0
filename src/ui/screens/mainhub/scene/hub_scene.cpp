#include "ui/screens/mainhub/scene/hub_scene.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/downloader.h"
#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_assets.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/progress/trophy_road_cache.h"
#include "presentation/assembly/match_art.h"
#include "presentation/characters/character_menu_visual.h"
#include "presentation/effects/arena.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"

namespace ui {

HubScene::HubScene(const HubRef& hub) : _hub(hub), _camera(&MainHubCamera::Create()) {
  SetupTourScene(true);
  _roadChanged = _hub->Services->Caches->TrophyRoadCache->AddCacheObserverCallback(
      [this](const auto&) { UpdateTourScene(); }, /*addOnly=*/true);
  _inventoryChanged =
      _hub->Services->Caches->PlayerInventoryCache->AddCacheObserverCallback([this](const auto&) {
        if (_followsActiveDeck) SetupCameraCharacter();
      });
}

HubScene::~HubScene() {
  if (_camera) _camera->GetObject().Destroy();
}

// Operators may want another one behind the menus.
std::string HubScene::GetMainHubTourId() const {
  const std::string& wanted =
      _hub->Services->Configuration->RemoteConfiguration().MainHub.MenuArenaOverrideId;
  assets::TourAssetsCollection& tours = *_hub->Art->Tours;
  if (!wanted.empty() && tours.Contains(wanted)) {
    const assets::Downloader arena(tours.GetSceneAssetBundleById(wanted), _hub->Services->AssetBundleLibrary);
    if (!arena.WillNeedDownload()) return wanted;
    tours.GetArenaAssetsById(wanted);  // comes for the next time
  }
  return _hub->Services->Caches->TrophyRoadCache->GetCurrentTour().TourId;
}

void HubScene::SetupTourScene(bool resetVisuals) {
  if (const std::string own = GetMainHubTourId(); !_showsOther && own != _tourId) {
    _tourId = own;
    FetchArena().Forget();
  }
  presentation::ScenePool& arenas = _hub->Art->Arenas;
  const metagame::MetagameTourConfigs& tours = *_hub->Services->Configs->TourConfig;
  const bool isNew =
      arenas.Load(_hub->Art->Tours->GetArenaAssetsById(_tourId), tours.GetTerrainTypeByTourId(_tourId));
  if (!isNew && !resetVisuals) return;
  presentation::TurnArena(arenas.Arena(), match::HalfCourtSide::Negative);
  presentation::ResetVisuals(arenas.Arena(), true);
}

// Another one stands in for it until it is there.
core::Task<> HubScene::FetchArena() {
  std::vector<std::string> bundles = _hub->Art->Tours->GetSceneAssetBundleById(_tourId);
  co_await _hub->Services->AssetBundleLibrary->LoadAssetBundles(std::move(bundles),
                                                                assets::BundleLoadIntent::ByDemand);
  UpdateTourScene();
}

// Matches have their own.
void HubScene::UpdateTourScene() {
  if (_camera->GetCameraActive()) SetupTourScene(false);
}

core::Task<bool> HubScene::LoadTourArenaAsync(std::string tourId) {
  const core::CancelToken token = _hub->Token;
  const bool isThere = co_await LoadTour(core::Ref<ViewController>(_hub->Hub), _hub->Services,
                                         *_hub->Art->Tours, tourId, TourDownloadReason::Match);
  if (!isThere || token.IsCancelled()) co_return false;
  _tourId = std::move(tourId);
  _showsOther = _tourId != GetMainHubTourId();
  SetupTourScene(true);
  co_return true;
}

void HubScene::SetupCameraCharacter() {
  _followsActiveDeck = true;
  const metagame::PlayerInventoryCache& inventory = *_hub->Services->Caches->PlayerInventoryCache;
  if (!inventory.GetDecks().empty()) ShowDeck(inventory.ActiveDeck());
}

void HubScene::SetupCameraCharacter(const metagame::Deck& deck) {
  _followsActiveDeck = false;
  ShowDeck(deck);
}

void HubScene::ShowDeck(const metagame::Deck& deck) {
  const std::vector<std::string> itemIds = deck.ItemIds();
  if (itemIds == _itemIds && deck.Skin == _skinId) return;
  _itemIds = itemIds;
  _skinId = deck.Skin;
  Dress(_itemIds, _skinId).Forget();
}

// At first in what is on this device.
core::Task<> HubScene::Dress(std::vector<std::string> itemIds, std::string skinId) {
  const auto assets = _hub->Services->ItemAssets;
  core::Task<assets::Look> whole = assets->LoadLook(itemIds, skinId);
  if (!whole.IsEnded()) ShowCharacter(assets->GetLook(itemIds, skinId));
  const assets::Look look = co_await whole;
  if (itemIds == _itemIds && skinId == _skinId) ShowCharacter(look);
}

void HubScene::ShowCharacter(const assets::Look& look) {
  _camera->SetupCharacter(presentation::CharacterMenuVisual::Create(look));
}

}  // namespace ui
