#include "ui/screens/trophyroad/road_progress_view.h"

#include "assets/factories/tour_label.h"
#include "assets/factories/trophy_road_assets.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/player_row.h"
#include "ui/screens/trophyroad/road_layout.h"
#include "ui/theme/widgets.h"

namespace ui {

RoadProgressView& RoadProgressView::Create(RectTransform& place) {
  auto& view = place.GetObject().Add<RoadProgressView>();
  Image& ground = theme::CreatePanel(place, {}, theme::ButtonSurface(theme::Tone::Player, 32));
  ground.GetRect().Fill(0, 10, 0, 10);
  ground.GetObject().name = "TrophyRoad";
  view._ground = &ground;
  RectTransform& content = RectTransform::Create("content", &ground.GetTransform());
  content.Fill();
  view._content = &content;
  constexpr float inner = 200;  // left edge of the texts, beside the picture
  view._tourInfo = &theme::CreateText(content, "", theme::Caption(theme::Tone::Player, 42).At(Align::Left));
  view._tourInfo->GetRect().Fill(inner, 86, 240, 10);
  theme::Pin(theme::CreateIcon(content, "trophy"), {1, 1}, {-175, -38}, {60, 60});
  view._trophyAmount =
      &theme::CreateText(content, "", theme::Caption(theme::Tone::Player, 42).At(Align::Left));
  theme::Pin(*view._trophyAmount, {1, 1}, {-75, -38}, {130, 56});
  view._progress = &theme::CreateProgressBar(content, theme::Tone::Orange);
  view._progress->GetRect().Fill(inner, 24, 33, 82);

  view._picture = &PlayerPictureView::Create(place, 172);
  theme::Pin(*view._picture, {0, 0.5f}, {86, 0}, {172, 172});
  view._picture->GetObject().name = "Profile";
  return view;
}

// Shows the regular road, never a grand tour that has its own road.
void RoadProgressView::Setup(const Services& services) {
  const metagame::TrophyRoadCache& road = *services->Caches->TrophyRoadCache;
  const int32_t trophies = road.RegularToursProgress().Trophies;
  const metagame::TourConfig& tour = services->Configs->TourConfig->GetHighestTourFromTrophies(
      trophies, road.RegularToursIncludeGrandTour());
  Localizer::ApplyLocalization(_tourInfo.Get(), ToUpper(assets::GetTourLabel(tour)));
  _trophyAmount->SetText(std::to_string(trophies));
  ShowProgress(services, tour);
  ShowLook(services, tour);
}

void RoadProgressView::ShowFullBar() {
  _progress->value = 1;
  _progress->previous.reset();
}

void RoadProgressView::SetupPicture(const Services& services) { _picture->SetupPlayer(services); }

// Shows the progress within the current tour, and the player's record in a paler colour.
void RoadProgressView::ShowProgress(const Services& services, const metagame::TourConfig& current) {
  const metagame::TrophyRoadCache& road = *services->Caches->TrophyRoadCache;
  const auto tours = GetTrophyRoadTours(road, *services->Configs, /*ofSeparateGrandTour=*/false);
  const auto tour = std::ranges::find(tours, current.TourId, &TrophyRoadTour::TourId);
  if (tour == tours.end()) return;
  const metagame::TrophyRoadProgress& progress = road.RegularToursProgress();
  _progress->value = tour->Share(progress.Trophies);
  _progress->previous = progress.MaxTrophies > progress.Trophies
                            ? std::optional(tour->Share(progress.MaxTrophies))
                            : std::nullopt;
}

// Each season of the grand tour may have a name and colours of its own.
void RoadProgressView::ShowLook(const Services& services, const metagame::TourConfig& tour) {
  _customization = {};
  if (!_assets) _assets = core::Make<assets::TrophyRoadAssetsFactory>(services->AssetBundleLibrary);
  ApplyColors(_assets->GetTourAssetsByArena(tour.Arena));
  const auto season =
      tour.IsGrandTour() ? services->Caches->TrophyRoadCache->CurrentGrandTourSeason() : std::nullopt;
  if (!season || !season->GrandTourSeasonAssets || season->GrandTourSeasonAssets->IsBundleEmpty()) return;
  const metagame::GrandTourSeasonAssets& its = *season->GrandTourSeasonAssets;
  if (!its.IsLocalizationEmpty())
    Localizer::ApplyLocalization(_tourInfo.Get(), ToUpper(Localizer::Localize(its.localizationKey)));
  _customization =
      _assets->GetGrandTourAssets(its)->ApplyToCallback([this](const auto& colors) { ApplyColors(colors); });
}

void RoadProgressView::ApplyColors(const std::shared_ptr<const assets::TrophyRoadTourAssets>& colors) {
  if (colors) _ground->surface.fill = {colors->Light, colors->Dark};
}

}  // namespace ui
