#include "ui/screens/lineup/legend_bio_popup.h"

#include "assets/factories/item_assets_factory.h"
#include "ui/cards/card_widgets.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

LegendChampionBioPopupView& LegendChampionBioPopupView::Create() {
  auto& view = PopupView::Create<LegendChampionBioPopupView>("LegendChampionBioPopupView", "");
  view.CloseOnBackgroundTouch();
  view._stage = &theme::CreateStage(view.Panel(), {873, 700}, theme::CardSurface(theme::Tone::Gold));
  theme::CreateIcon(*view._stage, "rays", 1500).color = core::Color::White.WithAlpha(0.3f);
  theme::CreateIcon(*view._stage, "glow", 900);
  view._bio = &view.AddText("");
  return view;
}

void LegendChampionBioPopupView::Setup(const Services& services,
                                       const assets::CharacterItemAsset& character) {
  SetTitle(Localizer::Localize("legend_bio_title", {Localizer::Localize(character.ItemNameKey).Text}));
  Localizer::ApplyLocalization(_bio.Get(), character.CharacterLegendBioKey);
  CharacterPicture::Create(*_stage, {800, 700}, {0.8f, 2.02f})
      .Setup(services->ItemAssets->GetLook(std::array{character.ItemId}, ""));
  if (!character.IsLegendary) return;
  Panel().GetObject().Get<Image>()->surface.fill = Fill(theme::Tone::Epic.dark, theme::Tone::Epic.line);
  _stage->GetTransform().Parent()->GetObject().Get<Image>()->surface.fill = LegendFill;
  _bio->look.fill = core::Color::White;
}

std::shared_ptr<PopupViewController<LegendChampionBioPopupView>> CreateLegendChampionBioPopupViewController(
    const Services& services, const assets::CharacterItemAsset& character) {
  auto& view = LegendChampionBioPopupView::Create();
  view.Setup(services, character);
  return core::Make<PopupViewController<LegendChampionBioPopupView>>(view);
}

}  // namespace ui
