#include "ui/screens/mainhub/home/trophy_road_button.h"

#include "assets/factories/item_assets_factory.h"
#include "assets/factories/trophy_road_assets.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/framework/to_come.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/mainhub/main_menu_view.h"
#include "ui/theme/widgets.h"

namespace ui {

TrophyRoadButton::TrophyRoadButton(const HubRef& hub, MainMenuView& home)
    : HomePart(hub), _assets(core::Make<assets::TrophyRoadAssetsFactory>(hub->Services->AssetBundleLibrary)) {
  RectTransform& place = home.Place(HomePlace::TrophyRoad);
  Image& ground = theme::CreatePanel(place, {}, theme::ButtonSurface(theme::Tone::Player, 32));
  ground.GetRect().Fill(0, 10, 0, 10);
  ground.GetObject().name = "TrophyRoad";
  ground.GetObject().Add<AnimatedButton>().Clicked.Add<&TrophyRoadButton::EnterTrophyRoad>(this);
  _ground = &ground;
  constexpr float inner = 200;  // beside the picture
  _tourInfo = &theme::CreateText(ground, "", theme::Caption(theme::Tone::Player, 42).At(Align::Left));
  _tourInfo->GetRect().Fill(inner, 86, 240, 10);
  theme::Pin(theme::CreateIcon(ground, "trophy"), {1, 1}, {-175, -38}, {60, 60});
  _trophyAmount = &theme::CreateText(ground, "", theme::Caption(theme::Tone::Player, 42).At(Align::Left));
  theme::Pin(*_trophyAmount, {1, 1}, {-75, -38}, {130, 56});
  _progress = &theme::CreateProgressBar(ground, theme::Tone::Orange);
  _progress->GetRect().Fill(inner, 24, 33, 82);
  _newsBadge = &theme::CreateBadge(ground, "");

  _picture = &theme::CreatePortrait(place, "player", 172, theme::Tone::Common);
  theme::Pin(*_picture, {0, 0.5f}, {86, 0}, {172, 172});
}

void TrophyRoadButton::Present() {
  const auto caches = _hub->Services->Caches;
  Observe(caches->TrophyRoadCache->AddCacheObserverCallback([this](const auto&) { Setup(); }));
  Observe(caches->PlayerInventoryCache->AddCacheObserverCallback([this](const auto&) {
    const metagame::PlayerInventoryCache& inventory = *_hub->Services->Caches->PlayerInventoryCache;
    if (!inventory.GetDecks().empty())
      _picture->sprite =
          _hub->Services->ItemAssets->GetCharacterCardSprite(inventory.ActiveDeck().CharacterItemId());
  }));
  LoadTrophyRoadBundle().Forget();
}

void TrophyRoadButton::Setup() {
  const metagame::TrophyRoadCache& road = *_hub->Services->Caches->TrophyRoadCache;
  const metagame::TourConfig& tour = road.GetCurrentTour();
  const LocalizedString name =
      tour.IsGrandTour() ? Localizer::Localize("grand_tour") : MetagameUtil::GetTourLabel(tour.TourNumber);
  Localizer::ApplyLocalization(_tourInfo.Get(), ToUpper(name));
  _trophyAmount->SetText(std::to_string(road.RegularToursProgress().Trophies));
  const int32_t news = road.GetRegularToursMarkersAchieved() + road.GetExclusiveGrandTourMarkersAchieved();
  _newsBadge->GetObject().SetActive(news > 0);
  theme::CaptionOf(*_newsBadge).SetText(std::to_string(news));
  UpdateProgress();
  ApplyColors();
}

// Through the current tour; what the player had at his best shows pale.
void TrophyRoadButton::UpdateProgress() {
  const metagame::TrophyRoadCache& road = *_hub->Services->Caches->TrophyRoadCache;
  const metagame::MetagameTourConfigs& tours = *_hub->Services->Configs->TourConfig;
  const metagame::TourConfig& tour = road.GetCurrentTour();
  const int32_t first = tour.MinTrophies;
  int32_t last = first + 1;
  if (&tour != &tours.GetFinalTour(road.RegularToursIncludeGrandTour()))
    last = tours.GetTourByNumber(tour.TourNumber + 1).MinTrophies;
  else if (const auto markers = road.GetTourMarkers(tour.TourId); !markers.empty())
    last = markers.back()->TrophyCount;
  const auto share = [&](int32_t trophies) {
    return core::Clamp(float(trophies - first) / float(std::max(1, last - first)), 0, 1);
  };
  const metagame::TrophyRoadProgress& progress = road.RegularToursProgress();
  _progress->value = share(progress.Trophies);
  _progress->previous =
      progress.MaxTrophies > progress.Trophies ? std::optional(share(progress.MaxTrophies)) : std::nullopt;
}

core::Task<> TrophyRoadButton::LoadTrophyRoadBundle() {
  const core::Task<bool> bundle = _assets->LoadBundleAsync(_hub->Token);
  co_await bundle.Ended();
  ApplyColors();
}

void TrophyRoadButton::ApplyColors() {
  const auto colors =
      _assets->GetTourAssetsByArena(_hub->Services->Caches->TrophyRoadCache->GetCurrentTour().Arena);
  if (colors) _ground->surface.fill = {colors->Light, colors->Dark};
}

void TrophyRoadButton::EnterTrophyRoad() { ToCome("CreateTrophyRoadMainViewController"); }

}  // namespace ui
