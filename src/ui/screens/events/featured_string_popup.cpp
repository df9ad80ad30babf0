/*
 * Presents one featured string in a popup: a racket strung with it, its name and attributes, and a
 * button that leads to the shop. The view is built at once from the string's id, with plain
 * images. The colours and sprites made for this string are loaded from an asset bundle, and
 * SetCustomization applies them when they arrive. The field tables below describe how these assets
 * are read.
 */
#include "ui/screens/events/featured_string_popup.h"

#include "assets/factories/asset_loader.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/fields.h"
#include "engine/ui/layout.h"
#include "metagame/inventory/featured_strings.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/consumables/consumable_info.h"

using json::Optional;

// Every field is optional, so an asset may set only some of the colours and sprites.
FIELDS(ui::FeaturedStringPopupAssets::PopupCustomizableColors, {"RacquetColor", &R::RacquetColor, Optional},
       {"GlowColor", &R::GlowColor, Optional}, {"TextColor", &R::TextColor, Optional},
       {"ContentBackgroundGradient", &R::ContentBackgroundGradient, Optional})
FIELDS(ui::FeaturedStringPopupAssets::PopupCustomizableSprites, {"BannerSprite", &R::BannerSprite, Optional},
       {"LogoSprite", &R::LogoSprite, Optional})
FIELDS(ui::FeaturedStringPopupAssets, {"PopupColors", &R::PopupColors, Optional},
       {"PopupSprites", &R::PopupSprites, Optional})

namespace ui {

FeaturedStringPopupView& FeaturedStringPopupView::Create(const Services& services,
                                                         const std::string& stringId) {
  auto& view = PopupView::Create<FeaturedStringPopupView>("FeaturedStringPopupView", "");
  view.CloseOnBackgroundTouch();

  constexpr float corner = 44;
  Image& stage = theme::CreateStage(view.Panel(), {873, 560}, Surface(theme::Night, corner).Border(7));
  // The image to recolour later belongs to the stage's parent, not to the stage that CreateStage
  // returns. Changing how that widget is nested would break this.
  view._background = stage.GetTransform().Parent()->GetObject().Get<Image>();
  // The order of creation is the order of drawing: rays, glow, racket, logo, banner, and the name
  // on top.
  view._racquetImage = &theme::Place(theme::CreateIcon(stage, "rays"), {0, 40}, {1200, 1200});
  view._racquetGlow = &theme::Place(theme::CreateIcon(stage, "glow"), {0, 40}, {820, 820});
  auto& racket = theme::Place(UIRacketBuilder::Create(stage, {860, 470}), {0, 46}, {860, 470});
  racket.Setup(RacketWith(services, stringId));
  view._logo = &theme::Pin(theme::CreateIcon(stage, ""), {0, 1}, {96, -96}, {140, 140});
  view._banner = &theme::Pin(theme::CreateIcon(stage, ""), {0.5f, 0}, {0, 84}, {800, 132});
  theme::Lettering name = theme::Strong(core::Color::White, 60);
  name.style.leastScale = 0.6f;
  // The banner spans 84 ± 66, so 18 to 150 above the stage's bottom, and the name 98 ± 45, so 53
  // to 143, which keeps it within the banner. It is a child of the stage, not of the banner, and
  // therefore stays when the banner is hidden.
  view._name = &theme::Pin(theme::CreateText(stage, "", name), {0.5f, 0}, {0, 98}, {600, 90});
  Localizer::ApplyLocalization(view._name.Get(), services->ItemAssets->GetItemName(stringId));

  RectTransform& attributes = RectTransform::Create("Attributes", &view.Panel());
  attributes.SetHints({.flexible = {1, -1}});
  attributes.GetObject().Add<Column>(StackStyle{.spacing = 14, .stretch = true});
  AddAttributeRows(attributes, services, stringId, view);
  view.AddButton("Shop", "featured_string_button", view.ShopClicked, theme::ButtonStyle::Green);
  return view;
}

void FeaturedStringPopupView::SetCustomization(const FeaturedStringPopupAssets& assets) {
  // This binds by position, so the names have to follow the order in which the colours are
  // declared.
  const auto& [racquet, glow, text, background] = assets.PopupColors;
  _background->surface.fill = Fill::Of(background);
  _racquetImage->color = racquet;
  _racquetGlow->color = glow;
  _name->look.fill = text;
  _banner->sprite = Sprites::Find(assets.PopupSprites.BannerSprite);
  // Without a sprite name the image is switched off, as it would have nothing to draw. The logo is
  // handled alike.
  _banner->GetObject().SetActive(!assets.PopupSprites.BannerSprite.empty());
  _logo->sprite = Sprites::Find(assets.PopupSprites.LogoSprite);
  _logo->GetObject().SetActive(!assets.PopupSprites.LogoSprite.empty());
}

FeaturedStringPopupViewController::FeaturedStringPopupViewController(const Services& services,
                                                                     const metagame::FeaturedString& string)
    : PopupViewController(FeaturedStringPopupView::Create(services, string.StringId)) {
  // The string's name is an argument of the title, so the translated text decides where it
  // appears.
  TView().SetTitle(
      Localizer::Localize(string.TitleLocalizationKey, {services->ItemAssets->GetItemName(string.StringId)}));
  TView().ShopClicked.Add<&FeaturedStringPopupViewController::OnShop>(this);
  const auto loader = core::Make<assets::AssetLoader>(services->AssetBundleLibrary);
  const metagame::Asset look{string.CustomizationBundleName, string.CustomizationAssetName};
  // The view owns the pending load, because the callback uses `this` and must not outlast the
  // popup.
  TView().Own(loader->LoadAssets<FeaturedStringPopupAssets>(look, "DefaultFeaturedStringAssets")
                  ->ApplyToCallback([this](const auto& assets) {
                    // If nothing could be loaded, the popup keeps the look that Create gave it.
                    if (assets) TView().SetCustomization(*assets);
                  }));
}

void FeaturedStringPopupViewController::OnShop() {
  // GoesToShop is raised from the callback of Close, not directly on the click. The controller may
  // be gone by then, so the callback holds a Ref and checks it.
  Close([self = core::Ref<FeaturedStringPopupViewController>(this)] {
    if (self) self->GoesToShop();
  });
}

std::shared_ptr<FeaturedStringPopupViewController> CreateFeaturedStringPopupViewController(
    const Services& services, const metagame::FeaturedString& string) {
  return core::Make<FeaturedStringPopupViewController>(services, string);
}

}  // namespace ui
