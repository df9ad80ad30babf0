#include "ui/screens/trophyroad/grand_tour_unlocked.h"

#include "assets/factories/trophy_road_assets.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/trophyroad/road_style.h"

namespace ui {

GrandTourUnlockedPopupView& GrandTourUnlockedPopupView::Create(int32_t trophiesReset) {
  auto& view = PopupView::Create<GrandTourUnlockedPopupView>("GrandTourUnlockedPopupView",
                                                             "grand_tour_unlocked_title");
  Image& stage = CreateTourGround(view.Panel(), Surface(theme::Tone::Unique.Fill(), 36));
  stage.GetObject().name = "Stage";
  stage.GetRect().SetSize({theme::PopupWidth - 2 * 64, 460});
  Image& rays = theme::Place(theme::CreateIcon(stage, "rays"), {}, {440, 440});
  rays.color = core::Color::White.WithAlpha(0.6f);
  theme::Place(theme::CreateIcon(stage, "crown"), {}, {260, 260});
  Localizer::ApplyLocalization(&view.AddText(""), "grand_tour_unlocked_description", {trophiesReset});
  view.AddButton("GotIt", "button_got_it", view.CloseClicked, theme::ButtonStyle::Green);
  return view;
}

std::shared_ptr<GrandTourUnlockedPopupViewController> CreateGrandTourUnlockedPopupViewController(
    const Services& services) {
  const auto season = services->Caches->TrophyRoadCache->CurrentGrandTourSeason();
  return core::Make<GrandTourUnlockedPopupViewController>(
      GrandTourUnlockedPopupView::Create(season ? season->MinTrophiesToReset : 0));
}

}  // namespace ui
