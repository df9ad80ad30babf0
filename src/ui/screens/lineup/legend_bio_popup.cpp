#include "ui/screens/lineup/legend_bio_popup.h"

#include "assets/factories/item_assets.h"
#include "engine/ui/image.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

LegendChampionBioPopupView& LegendChampionBioPopupView::Create() {
  auto& view = PopupView::Create<LegendChampionBioPopupView>("LegendChampionBioPopupView", "");
  view.AddText("").GetObject().name = "Bio";
  return view;
}

void LegendChampionBioPopupView::Setup(const assets::CharacterItemAsset& character) {
  SetTitle(Localizer::Localize("legend_bio_title", {Localizer::Localize(character.ItemNameKey).Text}));
  Text& bio = *Panel().Find("Bio")->GetObject().Get<Text>();
  Localizer::ApplyLocalization(&bio, character.CharacterLegendBioKey);
  if (!character.IsLegendary) return;
  Panel().GetObject().Get<Image>()->surface.fill = Fill(theme::Tone::Epic.dark, theme::Tone::Epic.line);
  bio.look.fill = core::Color::White;
}

std::shared_ptr<PopupViewController<LegendChampionBioPopupView>> CreateLegendChampionBioPopupViewController(
    const assets::CharacterItemAsset& character) {
  auto& view = LegendChampionBioPopupView::Create();
  view.Setup(character);
  return core::Make<PopupViewController<LegendChampionBioPopupView>>(view);
}

}  // namespace ui
