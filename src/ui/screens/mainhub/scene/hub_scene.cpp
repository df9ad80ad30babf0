/*
 * Keeps the arena and the champion behind the hub in step with the player's progress and decks.
 * For the arena, a tour ID is chosen, its bundles are fetched, and SetupTourScene puts it up, if
 * need be while a picture covers the change. For the champion, a deck becomes a list of outfits,
 * their looks are loaded, and the camera gets the finished figures. Observers of the trophy road
 * and the inventory start both paths again. Since the waits can overlap with new requests, the
 * methods compare _tourId and _forms with what they need before they act.
 */
#include "ui/screens/mainhub/scene/hub_scene.h"

#include "analytics/rudara_analytics.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/downloader.h"
#include "assets/factories/item_assets_factory.h"
#include "assets/factories/sprite_promise_image_wrapper.h"
#include "assets/factories/tour_assets.h"
#include "configuration/runtime_configuration.h"
#include "engine/ui/drawing.h"
#include "engine/ui/sprite.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/progress/trophy_road_cache.h"
#include "presentation/assembly/match_art.h"
#include "presentation/boards/in_game_court_ads_handler.h"
#include "presentation/characters/character_menu_visual.h"
#include "presentation/effects/arena.h"
#include "ui/kit/background_scene_view.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/lineup/lineup.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"
#include "ui/theme/widgets.h"

namespace ui {

// Shows how much of the champion's look has been downloaded: beside the champion if visible, otherwise above
// the tab bar.
class LookDownloadPanel : public core::Behaviour {
 public:
  static LookDownloadPanel& Create(const HubRef& hub, std::vector<std::string> bundles) {
    Image& ground = theme::CreatePanel(hub->Hub->TView(), {}, Surface(theme::Night.WithAlpha(0.85f), 32));
    ground.GetObject().name = "LookDownload";
    // Touches go through to what lies below, such as the champion or the menu.
    ground.takesTouches = false;
    theme::Pin(ground, {0.5f, 0.5f}, {}, {401, 84});
    auto& loader = assets::CircularLoaderView::Create(ground.GetTransform(), 60);
    theme::Pin(loader, {0, 0.5f}, {50, 0}, {60, 60});
    loader.Present(std::move(bundles), hub->Services->AssetBundleLibrary);
    Text& text = theme::CreateText(ground, "", theme::Strong(core::Color::White, 34).At(Align::Left));
    text.GetRect().Fill(96, 0, 16, 0);
    Localizer::ApplyLocalization(&text, "downloading_sprite");
    auto& panel = ground.GetObject().Add<LookDownloadPanel>();
    panel._hub = hub;
    // Places the panel at once, so that it isn't seen in the wrong place before its first regular
    // update.
    panel.Update();
    return panel;
  }

 protected:
  void Update() override {
    // Follows its place in each frame, because the player may change tabs during the download.
    if (_hub && _hub->Hub) GetTransform().SetPosition(Place().Position());
  }

 private:
  // Each tab keeps a free spot of its own. The champions tab has one only while a lineup is open;
  // otherwise the hub's notice place serves.
  RectTransform& Place() const {
    const MainHubViewController& hub = *_hub->Hub;
    if (hub.IsShown(MainHubTab::MainMenu)) return _hub->Home->TView().Place(HomePlace::Downloading);
    const auto champions = hub.GetViewControllerByType<ChampionsViewController>();
    const LineupViewController* const lineup =
        champions && hub.IsShown(MainHubTab::Champions) ? champions->Lineup() : nullptr;
    return lineup ? lineup->TView().Downloading() : hub.TView().Notice();
  }

  HubRef _hub;
};

// The camera and the cover must exist before the arena is set up and the observers are added,
// because ShowNewArena uses both.
HubScene::HubScene(const HubRef& hub)
    : _hub(hub),
      _camera(&MainHubCamera::Create(
          hub->Services->Configuration->RemoteConfiguration().PanningMainHubCameraEnabled)),
      _cover(&BackgroundSceneView::Create(/*depth=*/-0.5f)) {
  SetupTourScene(true);
  _roadChanged = _hub->Services->Caches->TrophyRoadCache->AddCacheObserverCallback(
      [this](const auto&) { ShowNewArena().Forget(); }, /*addOnly=*/true);
  _inventoryChanged =
      _hub->Services->Caches->PlayerInventoryCache->AddCacheObserverCallback([this](const auto&) {
        // A deck that was chosen explicitly stays in view while the inventory changes.
        if (_followsActiveDeck) SetupCameraCharacter();
      });
}

// The panel, the camera and the cover are scene objects of their own, and would stay in the scene
// without this.
HubScene::~HubScene() {
  HideDownload();
  if (_camera) _camera->GetObject().Destroy();
  if (_cover) _cover->GetObject().Destroy();
}

// Operators may choose another tour's arena for the menus.
std::string HubScene::GetMainHubTourId() const {
  const std::string& wanted =
      _hub->Services->Configuration->RemoteConfiguration().MainHub.MenuArenaOverrideId;
  assets::TourAssetsCollection& tours = *_hub->Art->Tours;
  if (!wanted.empty() && tours.Contains(wanted)) {
    const assets::Downloader arena(tours.GetSceneAssetBundleById(wanted), _hub->Services->AssetBundleLibrary);
    // An arena that isn't on the device yet gives way to the player's own tour, so that the menus
    // needn't wait for it.
    if (!arena.WillNeedDownload()) return wanted;
    tours.GetArenaAssetsById(wanted);  // downloads the arena for the next time
  }
  return _hub->Services->Caches->TrophyRoadCache->GetCurrentTour().TourId;
}

// Does nothing while another tour is shown on request. _tourId is set before FetchArena, which
// reads it to know what to load.
void HubScene::ShowOwnTour() {
  const std::string own = GetMainHubTourId();
  if (_showsOther || own == _tourId) return;
  _tourId = own;
  FetchArena().Forget();
}

void HubScene::SetupTourScene(bool resetVisuals) {
  ShowOwnTour();
  presentation::ScenePool& arenas = _hub->Art->Arenas;
  const metagame::MetagameTourConfigs& tours = *_hub->Services->Configs->TourConfig;
  // Load tells whether the arena had to be put up anew. If the same arena is still there, the
  // costly steps below can be skipped.
  const bool isNew =
      arenas.Load(_hub->Art->Tours->GetArenaAssetsById(_tourId), tours.GetTerrainTypeByTourId(_tourId));
  presentation::InGameCourtAdsHandler::Choose(
      _hub->Services->Configuration->RemoteConfiguration().InGameAdsConfiguration.GetTourConfiguration(
          _tourId));
  // Logged only for a new arena, so that repeated calls don't add the same measurement again.
  if (isNew)
    _hub->Services->Analytics->LogDeviceMemory("MainScreen",
                                               _hub->Art->Tours->GetTourAssetsById(_tourId)->ArenaAssets);
  // An arena that is still there is turned and reset only on request, such as after a match has
  // used it.
  if (!isNew && !resetVisuals) return;
  presentation::TurnArena(arenas.Arena(), match::HalfCourtSide::Negative);
  presentation::ResetVisuals(arenas.Arena(), true);
}

bool HubScene::IsArenaLoaded() const {
  return _hub->Art->Arenas.IsArenaAssetsAlreadyLoaded(
      _hub->Art->Tours->GetArenaAssetsById(_tourId),
      _hub->Services->Configs->TourConfig->GetTerrainTypeByTourId(_tourId));
}

// Until the arena is downloaded, another one stands in for it.
core::Task<> HubScene::FetchArena() {
  // A failed download ends this wait too, and without an exception.
  const core::Task<> loading = _hub->Services->AssetBundleLibrary
                                   ->LoadAssetBundles(_hub->Art->Tours->GetSceneAssetBundleById(_tourId),
                                                      assets::BundleLoadIntent::ByDemand)
                                   .Ended();
  if (loading.IsEnded()) co_return;  // the caller shows the arena at once
  co_await loading;
  ShowNewArena().Forget();
}

// Creates a picture in a tour's colours.
static std::shared_ptr<Sprite> CreatePicture(const assets::TourCourtAssets& tour) {
  // The path below runs from -45 to 45 and from -98 to 98, which fills these 90 by 196 units
  // around the centre.
  constexpr core::Vector2 size{90, 196};
  return std::make_shared<Sprite>(size, [top = tour.LightColor, bottom = tour.DarkColor](Drawing& d) {
    d.Paint("M-45 -98H45V98H-45Z", Fill(top, bottom));
  });
}

// Building an arena takes a moment, so a picture covers it meanwhile. No-op during matches, which have their
// own arena.
core::Task<> HubScene::ShowNewArena() {
  // Comes first, so that the tests below see the tour that is wanted now.
  ShowOwnTour();
  // If the cover is up already, the call that raised it will set up the arena. It reads _tourId
  // only then, and so finds the newest one.
  if (!_camera->GetCameraActive() || IsArenaLoaded() || _cover->IsPresenting()) co_return;
  _cover->SetupImage(CreatePicture(*_hub->Art->Tours->GetTourAssetsById(_tourId)), /*lerp=*/false);
  core::CompletionSource<> source;
  // The task is taken before the source moves into the callback.
  const core::Task<> covered = source.GetTask();
  _cover->Present([source = std::move(source)] { source.Complete(); });
  co_await covered;
  if (!_cover) co_return;  // the hub has been closed
  // A match may have begun while the cover was closing. It has switched this camera off, and its
  // arena must not be replaced.
  if (_camera->GetCameraActive()) SetupTourScene(false);
  _cover->Dismiss();
}

// The ID is taken by value, because the caller's string may be gone after the wait.
core::Task<bool> HubScene::LoadTourArenaAsync(std::string tourId) {
  // Copied before the wait, so that it can still be asked after the hub has ended. Members may be
  // used only once it has been checked.
  const core::CancelToken token = _hub->Token;
  const bool isThere = co_await LoadTour(core::Ref<ViewController>(_hub->Hub), _hub->Services,
                                         *_hub->Art->Tours, tourId, TourDownloadReason::Match);
  if (!isThere || token.IsCancelled()) co_return false;
  _tourId = std::move(tourId);
  // Must be set before SetupTourScene, whose call of ShowOwnTour would otherwise switch back to
  // the player's tour. Asking for the player's own tour clears the flag, and the scene follows
  // their progress again.
  _showsOther = _tourId != GetMainHubTourId();
  SetupTourScene(true);
  co_return true;
}

void HubScene::SetupCameraCharacter() {
  _followsActiveDeck = true;
  const metagame::PlayerInventoryCache& inventory = *_hub->Services->Caches->PlayerInventoryCache;
  // Without decks nothing is shown yet, but the flag is set, so the inventory's observer shows the
  // first deck when it arrives.
  if (!inventory.GetDecks().empty()) ShowDeck(inventory.ActiveDeck());
}

void HubScene::SetupCameraCharacter(const metagame::Deck& deck) {
  _followsActiveDeck = false;
  ShowDeck(deck);
}

// Lists the first form before the second, whichever of them the deck belongs to. Both forms' decks
// therefore give equal lists and differ only in the index, by which ShowDeck recognises a mere
// change of form.
std::pair<HubScene::Forms, size_t> HubScene::FormsOf(const metagame::Deck& deck) const {
  const Outfit own{deck.ItemIds(), deck.Skin};
  const metagame::ItemConfigCollection& items = *_hub->Services->Configs->ItemsConfig;
  const metagame::PlayerInventoryCache& inventory = *_hub->Services->Caches->PlayerInventoryCache;
  // The deck may be that of either form, and this leads back to the first.
  const std::string_view first = items.ResolvePrimary(deck.CharacterItemId());
  const metagame::ItemConfig* second = items.GetSecondaryOf(first);
  if (!second || !_hub->Services->ItemAssets->GetCharacterItemAsset(first).IsDualCharacter) return {{own}, 0};
  const bool isSecond = deck.CharacterItemId() == second->Id;
  // Takes the other form's deck from the same tab as this one, so that the two outfits belong
  // together.
  const auto other =
      inventory.TryResolveFormDeck(isSecond ? first : second->Id, inventory.GetDeckTabIndex(deck.Id));
  // Without a deck for the other form, the champion is shown alone, and can't turn.
  if (!other) return {{own}, 0};
  const Outfit others{other->ItemIds(), other->Skin};
  return isSecond ? std::pair(Forms{others, own}, size_t(1)) : std::pair(Forms{own, others}, size_t(0));
}

void HubScene::ShowDeck(const metagame::Deck& deck) {
  const auto [forms, shown] = FormsOf(deck);
  // The index is stored even if the outfits have changed too, because ShowCharacter reads it when
  // the looks are ready.
  const bool hasTurned = std::exchange(_shownForm, shown) != shown;
  // With equal outfits nothing has to be loaded. Going from the first form's deck to the second's
  // changes the index from 0 to 1, and the camera just turns the champion; the same deck again
  // changes nothing.
  if (forms == _forms) {
    if (hasTurned) _camera->TurnToOtherForm();
    return;
  }
  // Set before Dress, which compares it with its own copy to find out whether it is still wanted.
  _forms = forms;
  HideDownload();
  Dress(forms).Forget();
}

// Until the look is downloaded, the champion wears what is on this device.
core::Task<> HubScene::Dress(Forms forms) {
  const auto assets = _hub->Services->ItemAssets;
  std::vector<core::Task<assets::Look>> loading;
  std::vector<assets::Look> looks;
  // Starts all downloads before waiting for the first, so that they run side by side.
  for (const Outfit& form : forms) loading.push_back(assets->LoadLook(form.ItemIds, form.SkinId));
  if (!std::ranges::all_of(loading, &core::Task<assets::Look>::IsEnded)) {
    for (const Outfit& form : forms) looks.push_back(assets->GetLook(form.ItemIds, form.SkinId));
    ShowCharacter(looks);
    ShowDownload(forms);
  }
  for (const core::Task<assets::Look>& look : loading) co_await look.Ended();
  // Another deck has been chosen during the wait. Its own call of Dress shows the champion, and
  // this one must not hide that call's panel.
  if (forms != _forms) co_return;
  HideDownload();  // also if the download has failed
  looks.clear();
  for (const core::Task<assets::Look>& look : loading) looks.push_back(look.Get());
  ShowCharacter(looks);
}

void HubScene::ShowDownload(const Forms& forms) {
  const Services& services = _hub->Services;
  std::vector<std::string> bundles;
  const auto add = [&](const std::string& itemId) {
    const std::string bundle = services->ItemAssets->GetItemBundleName(itemId);
    assets::IAssetBundleLibrary& library = *services->AssetBundleLibrary;
    // Items without a bundle of their own are passed over, and so are bundles that are on the
    // device.
    if (library.HasBundleDefinition(bundle) && library.WillNeedDownload(bundle)) bundles.push_back(bundle);
  };
  for (const Outfit& form : forms) {
    std::ranges::for_each(form.ItemIds, add);
    add(form.SkinId);
  }
  // Nothing to download means no panel, though the looks may still take a moment to load.
  if (!bundles.empty()) _download = &LookDownloadPanel::Create(_hub, std::move(bundles));
}

// Can be called at any time, with or without a panel.
void HubScene::HideDownload() {
  if (_download) _download->GetObject().Destroy();
  _download = nullptr;
}

// Reads _shownForm now, so a change of form during the download counts. With two looks, 1 -
// _shownForm is the other one; a single look always comes with index 0. The camera takes over the
// new figures and removes the former ones.
void HubScene::ShowCharacter(std::span<const assets::Look> looks) {
  using presentation::CharacterMenuVisual;
  CharacterMenuVisual& shown = CharacterMenuVisual::Create(looks[_shownForm]);
  _camera->SetupCharacter(shown,
                          looks.size() > 1 ? &CharacterMenuVisual::Create(looks[1 - _shownForm]) : nullptr);
}

}  // namespace ui
