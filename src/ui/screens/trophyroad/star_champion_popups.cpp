/*
 * Builds a popup for a new season and two guides, about level caps and about trophies per
 * champion. In the season popup, a click travels from the button through the view's ChangeClicked
 * to the controller, which notes the choice and closes. The guides fill their pages by index:
 * fixed texts come from a page table, and those with values are set once the view exists. Only the
 * trophies guide reports a tutorial step, when it is left through Back.
 */
#include "ui/screens/trophyroad/star_champion_popups.h"

#include "assets/factories/tour_assets.h"
#include "assets/factories/tour_label.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/trophyroad/change_star_champion.h"
#include "ui/screens/trophyroad/road_progress_view.h"
#include "ui/screens/trophyroad/star_champion_widgets.h"

namespace ui {

// A new season

StarChampionNewCyclePopupView& StarChampionNewCyclePopupView::Create(
    std::optional<metagame::PlayerGrandTourSeason> season) {
  auto& view = PopupView::Create<StarChampionNewCyclePopupView>("StarChampionNewCyclePopupView",
                                                                "star_new_cycle_title");
  theme::CreateIcon(CreateStarStage(view.Panel(), {873, 460}), "star", 330);
  view.AddText("star_new_cycle_description");
  auto& button = ButtonChangeStarChampionView::Create(view.Panel());
  button.Setup(std::move(season), /*isEnabledToChange=*/true);
  // The button's event is bound straight to the view's own event, so a click raises ChangeClicked
  // for the controller.
  button.Clicked.Add<&StarChampionNewCyclePopupView::ChangeClicked>(&view);
  return view;
}

StarChampionNewCyclePopupViewController::StarChampionNewCyclePopupViewController(const Services& services)
    : PopupViewController(StarChampionNewCyclePopupView::Create(
          services->Caches->TrophyRoadCache->CurrentGrandTourSeason())) {
  TView().ChangeClicked.Add<&StarChampionNewCyclePopupViewController::OnGoToChange>(this);
}

void StarChampionNewCyclePopupViewController::OnGoToChange() {
  // Set before Close, so that whoever waits for the popup to close finds the answer ready. Closing
  // it another way leaves the flag false.
  _goesToChange = true;
  Close();
}

std::shared_ptr<StarChampionNewCyclePopupViewController> CreateStarChampionNewCyclePopupViewController(
    const Services& services) {
  return core::Make<StarChampionNewCyclePopupViewController>(services);
}

// Level caps

std::shared_ptr<GuidePopupViewController> CreateLevelCapInfoPopupViewController(const Services& services,
                                                                                int32_t charLevel,
                                                                                int32_t charLevelCap) {
  // Page 0 stays empty here because its text contains the configured level shift, which isn't
  // known at compile time; SetText fills it below.
  static constexpr GuidePopupView::Page pages[] = {{},
                                                   {"lesson_level_cap_2", "level_cap_popup_info_page2"},
                                                   {"lesson_level_cap_3", "level_cap_popup_info_page3"}};
  auto& view = GuidePopupView::Create("LevelCapInfoPopupView", "level_cap_info_title", pages);
  view.SetText(
      0,
      Localizer::Localize(
          "level_cap_popup_info_page1",
          {services->Configuration->RemoteConfiguration().TrophiesPerChampionConfiguration.LevelCapShift}));
  // The level stands on the left and its cap on the right, each 190 from the centre. With tiles
  // 300 wide, that leaves a gap of 380 - 300 = 80.
  for (const auto& [icon, level, x] :
       {std::tuple("person", charLevel, -190.f), {"cards", charLevelCap, 190.f}}) {
    Image& tile = theme::Pin(theme::CreatePanel(view.SheetOf(0), {}, theme::LevelPlate), {0.5f, 0.66f},
                             {x, 0}, {300, 360});
    theme::Place(theme::CreateIcon(tile, icon), {0, 70}, {170, 170});
    theme::Place(theme::CreateText(tile, std::to_string(level), theme::Number(110)), {0, -90}, {260, 130});
  }
  return core::Make<GuidePopupViewController>(view);
}

// Trophies of each champion

static GuidePopupView& CreateTrophiesPerCharacterInfoPopupView(const Services& services) {
  // Only page 0 has a fixed picture and text; pages 1 and 2 get theirs below, from the player's
  // own data.
  static constexpr GuidePopupView::Page pages[] = {{"trophy", "trophies_per_character_info_pg1"}, {}, {}};
  auto& view =
      GuidePopupView::Create("TrophiesPerCharacterInfoPopupView", "trophies_per_character_info_title", pages);
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  ItemCardInfo card = StarChampionPowerCard(services, caches.CharacterTrophyCache->GetStarCharacterId());
  // card.Name has to be read here, since the card is moved into its view in the next statement.
  view.SetText(1, Localizer::Localize("trophies_per_character_info_pg2", {card.Name}));
  theme::Pin(ItemCardView::Create(view.SheetOf(1), {362, 484}), {0.5f, 0.66f}, {}, {362, 484})
      .Setup(ItemCardKind::Champion, std::move(card));

  // The tour is chosen by the trophies in PlayerCache, while the number in the text is the total
  // from CharacterTrophyCache.
  const metagame::TourConfig& tour = services->Configs->TourConfig->GetHighestTourFromTrophies(
      caches.PlayerCache->Trophies(), caches.TrophyRoadCache->RegularToursIncludeGrandTour());
  const LocalizedString city =
      Localizer::Localize(services->TourAssets->GetTourAssetsById(tour.TourId)->LocalizationKey);
  const LocalizedString where(assets::GetTourLabel(tour).Text + " - " + city.Text, city.Language);
  view.SetText(2, Localizer::Localize("trophies_per_character_info_pg3",
                                      {caches.CharacterTrophyCache->GetTotalTrophies(), where}));
  RectTransform& road = RectTransform::Create("Road", &view.SheetOf(2));
  road.SetAnchors({0.5f, 0.66f}, {0.5f, 0.66f});
  road.SetSize({760, 190});
  auto& progress = RoadProgressView::Create(road);
  progress.Setup(services);
  progress.SetupPicture(services);
  return view;
}

// The base is initialised before _services, so the view is built from the parameter and not from
// the member.
TrophiesPerCharacterInfoPopupViewController::TrophiesPerCharacterInfoPopupViewController(
    const Services& services)
    : PopupViewController(CreateTrophiesPerCharacterInfoPopupView(services)), _services(services) {}

// The check of IsLeaving keeps a second Back during closing from finishing the tutorial step
// again. The call isn't awaited, so the popup closes without waiting for its result.
void TrophiesPerCharacterInfoPopupViewController::Back() {
  if (IsLeaving()) return;
  CreateTutorialClient(_services)->FinishTutorialStep(metagame::Tutorials::StarChampionTutorial, 0).Forget();
  Close();
}

std::shared_ptr<TrophiesPerCharacterInfoPopupViewController>
CreateTrophiesPerCharacterInfoPopupViewController(const Services& services) {
  return core::Make<TrophiesPerCharacterInfoPopupViewController>(services);
}

}  // namespace ui
