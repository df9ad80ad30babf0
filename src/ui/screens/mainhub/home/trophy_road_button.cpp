#include "ui/screens/mainhub/home/trophy_road_button.h"

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "assets/factories/trophy_road_assets.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/common/player_row.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/mainhub/trophy_road_home.h"
#include "ui/screens/profile/profile_hub.h"
#include "ui/screens/trophyroad/road_layout.h"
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
  _circularLoaderView = &assets::CircularLoaderView::Create(ground.GetTransform(), 110);
  RectTransform& content = RectTransform::Create("content", &ground.GetTransform());
  content.Fill();
  _trophyRoadContent = &content;
  constexpr float inner = 200;  // beside the picture
  _tourInfo = &theme::CreateText(content, "", theme::Caption(theme::Tone::Player, 42).At(Align::Left));
  _tourInfo->GetRect().Fill(inner, 86, 240, 10);
  theme::Pin(theme::CreateIcon(content, "trophy"), {1, 1}, {-175, -38}, {60, 60});
  _trophyAmount = &theme::CreateText(content, "", theme::Caption(theme::Tone::Player, 42).At(Align::Left));
  theme::Pin(*_trophyAmount, {1, 1}, {-75, -38}, {130, 56});
  _progress = &theme::CreateProgressBar(content, theme::Tone::Orange);
  _progress->GetRect().Fill(inner, 24, 33, 82);
  _newsBadge = &theme::CreateBadge(content, "");

  _picture = &PlayerPictureView::Create(place, 172);
  theme::Pin(*_picture, {0, 0.5f}, {86, 0}, {172, 172});
  _picture->GetObject().name = "Profile";
  _picture->GetObject().Add<AnimatedButton>().Clicked.Add<&TrophyRoadButton::OpenProfile>(this);
}

void TrophyRoadButton::Present() {
  const Services& services = _hub->Services;
  const auto caches = services->Caches;
  Observe(caches->TrophyRoadCache->AddCacheObserverCallback([this](const auto&) { Setup(); }));
  const auto showPicture = [this](const auto&) { SetupProfilePicture(); };
  Observe(caches->PlayerCache->AddCacheObserverCallback(showPicture));
  Observe(caches->PlayerInventoryCache->AddCacheObserverCallback(showPicture, /*addOnly=*/true));
  ToggleLoading(services->Configuration->RemoteConfiguration().NonPopupDownloads.TrophyRoadDownload &&
                services->AssetBundleLibrary->WillNeedDownload(_assets->AssetBundleName()));
  LoadTrophyRoadBundle().Forget();
}

void TrophyRoadButton::SetupProfilePicture() { _picture->SetupPlayer(_hub->Services); }

// Of the regular road: a grand tour with a road of its own isn't the one that this button is about.
const metagame::TourConfig& TrophyRoadButton::CurrentTour() const {
  const metagame::TrophyRoadCache& road = *_hub->Services->Caches->TrophyRoadCache;
  return _hub->Services->Configs->TourConfig->GetHighestTourFromTrophies(road.RegularToursProgress().Trophies,
                                                                         road.RegularToursIncludeGrandTour());
}

void TrophyRoadButton::Setup() {
  const metagame::TrophyRoadCache& road = *_hub->Services->Caches->TrophyRoadCache;
  const metagame::TourConfig& tour = CurrentTour();
  const LocalizedString name =
      tour.IsGrandTour() ? Localizer::Localize("grand_tour") : MetagameUtil::GetTourLabel(tour.TourNumber);
  Localizer::ApplyLocalization(_tourInfo.Get(), ToUpper(name));
  _trophyAmount->SetText(std::to_string(road.RegularToursProgress().Trophies));
  const int32_t news = road.GetRegularToursMarkersAchieved() + road.GetExclusiveGrandTourMarkersAchieved();
  _newsBadge->GetObject().SetActive(news > 0);
  theme::CaptionOf(*_newsBadge).SetText(std::to_string(news));
  UpdateProgress();
  ApplyCustomization();
}

// Through the current tour; what the player had at his best shows pale.
void TrophyRoadButton::UpdateProgress() {
  const metagame::TrophyRoadCache& road = *_hub->Services->Caches->TrophyRoadCache;
  const auto tours = GetTrophyRoadTours(road, *_hub->Services->Configs, /*ofSeparateGrandTour=*/false);
  const auto tour = std::ranges::find(tours, CurrentTour().TourId, &TrophyRoadTour::TourId);
  if (tour == tours.end()) return;
  const metagame::TrophyRoadProgress& progress = road.RegularToursProgress();
  _progress->value = tour->Share(progress.Trophies);
  _progress->previous = progress.MaxTrophies > progress.Trophies
                            ? std::optional(tour->Share(progress.MaxTrophies))
                            : std::nullopt;
}

core::Task<> TrophyRoadButton::LoadTrophyRoadBundle() {
  const core::Ref<TrophyRoadButton> self = this;
  const core::Task<bool> bundle = _assets->LoadBundleAsync(_hub->Token);
  co_await bundle.Ended();
  if (!self || !_ground) co_return;
  ToggleLoading(false);
  ApplyCustomization();
}

void TrophyRoadButton::ToggleLoading(bool isLoading) {
  _isLoading = isLoading;
  _trophyRoadContent->GetObject().SetActive(!isLoading);
  if (isLoading)
    _circularLoaderView->Present({_assets->AssetBundleName()}, _hub->Services->AssetBundleLibrary);
  else
    _circularLoaderView->Dismiss();
}

// Each season of the grand tour may have a name and colours of its own.
void TrophyRoadButton::ApplyCustomization() {
  const metagame::TrophyRoadCache& road = *_hub->Services->Caches->TrophyRoadCache;
  const metagame::TourConfig& tour = CurrentTour();
  _customization = {};
  ApplyColors(_assets->GetTourAssetsByArena(tour.Arena));
  const auto season = tour.IsGrandTour() ? road.CurrentGrandTourSeason() : std::nullopt;
  if (!season || !season->GrandTourSeasonAssets || season->GrandTourSeasonAssets->IsBundleEmpty()) return;
  const metagame::GrandTourSeasonAssets& its = *season->GrandTourSeasonAssets;
  if (!its.IsLocalizationEmpty())
    Localizer::ApplyLocalization(_tourInfo.Get(), ToUpper(Localizer::Localize(its.localizationKey)));
  _customization =
      _assets->GetGrandTourAssets(its)->ApplyToCallback([this](const auto& colors) { ApplyColors(colors); });
}

void TrophyRoadButton::ApplyColors(const std::shared_ptr<const assets::TrophyRoadTourAssets>& colors) {
  if (colors) _ground->surface.fill = {colors->Light, colors->Dark};
}

void TrophyRoadButton::EnterTrophyRoad() {
  const Services& services = _hub->Services;
  const auto tell = [&](const char* key) { services->Wireframe->ShowMessage(Localizer::Localize(key).Text); };
  if (_isLoading) return tell("downloading_sprite");
  if (services->Configuration->RemoteConfiguration().TrophyRoadConfiguration.FallbackEnabled ||
      !services->Caches->TrophyRoadCache->IsTrophyRoadInstanceOn())
    return tell("unavailable_error");
  _hub->Home->Popups().ShowAfterRemoteCharacters([hub = _hub, opening = _opening] {
    if (hub && !hub->Hub->Presenting()) opening.Start([&] { return OpenTrophyRoad(*hub); });
  });
}

void TrophyRoadButton::OpenProfile() {
  _hub->Hub->PresentViewController(CreateProfilePopupHubViewController(_hub->Services, ProfileTab::Profile));
}

}  // namespace ui
