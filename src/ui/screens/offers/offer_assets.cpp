/*
 * Reads the look of an offer from a JSON record and supplies the values it starts from. The field
 * lists tie each JSON key to a member of OfferAssets or of its nested structs. The constructor
 * fills in the built-in colours first, so a record has to name just what differs. LoadOfferAssets
 * chooses the name of the default asset and passes it to the loader together with the asset that
 * was asked for.
 */
#include "ui/screens/offers/offer_assets.h"

#include "assets/factories/asset_loader.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/fields.h"
#include "ui/theme/colors.h"

using json::Optional;

// A member without an entry in these lists isn't read from a record, so a new one needs a key here
// as well as its declaration. Of all the keys, only a logo's Image isn't Optional.
FIELDS(ui::OfferAssets::ButtonCustomization, {"Background", &R::Background, Optional},
       {"Text", &R::Text, Optional}, {"Timer", &R::Timer, Optional}, {"Glow", &R::Glow, Optional},
       {"Image", &R::Image, Optional})
FIELDS(ui::OfferAssets::StoreCustomization, {"TitleBackground", &R::TitleBackground, Optional},
       {"TitleColor", &R::TitleColor, Optional}, {"SubtitleColor", &R::SubtitleColor, Optional},
       {"TitleImage", &R::TitleImage, Optional},
       {"RevampBackgroundImage", &R::RevampBackgroundImage, Optional})
FIELDS(ui::OfferAssets::Logo, {"Image", &R::Image}, {"Size", &R::Size, Optional},
       {"Offset", &R::Offset, Optional})
FIELDS(ui::OfferAssets::LayoutCustomization, {"Background", &R::Background, Optional},
       {"Border", &R::Border, Optional}, {"ValueImage", &R::ValueImage, Optional},
       {"TitleColor", &R::TitleColor, Optional}, {"DescriptionColor", &R::DescriptionColor, Optional},
       {"ContentTextColor", &R::ContentTextColor, Optional}, {"TimerTextColor", &R::TimerTextColor, Optional},
       {"ValueColor", &R::ValueColor, Optional}, {"BackgroundPattern", &R::BackgroundPattern, Optional},
       {"ThematicImage", &R::ThematicImage, Optional}, {"TitleImage", &R::TitleImage, Optional},
       {"IsTitleLeft", &R::IsTitleLeft, Optional}, {"BackgroundImage", &R::BackgroundImage, Optional},
       {"CropBackground", &R::CropBackground, Optional}, {"InfoImage", &R::InfoImage, Optional},
       {"CloseImage", &R::CloseImage, Optional})
FIELDS(ui::OfferAssets, {"HomeButtonCustomization", &R::HomeButtonCustomization, Optional},
       {"StoreSectionCustomization", &R::StoreSectionCustomization, Optional},
       {"OfferCustomization", &R::OfferCustomization, Optional})

namespace ui {

using core::Color;
using theme::Rgb;
using theme::Tone;

static core::Gradient Between(Color from, Color to) {
  const Color colors[] = {from, to};
  return core::Gradient::EvenlySpaced(colors);
}

// Members left out here keep the initialisers from their declarations, such as a logo Size of 600
// by 130 or the "burst" picture. Designated initialisers must follow the order in which the
// members are declared.
OfferAssets::OfferAssets()
    : HomeButtonCustomization{.Background = Between(Tone::Orange.light, Tone::Orange.dark),
                              .Text = Color::White,
                              .Timer = theme::PaleGold,
                              .Glow = Tone::Gold.light},
      StoreSectionCustomization{.TitleBackground = Between(Tone::Orange.light, Tone::Orange.dark),
                                .TitleColor = Color::White,
                                .SubtitleColor = theme::Pale},
      OfferCustomization{.Background = Between(Rgb(0x3B57E0), Rgb(0x1A1F78)),
                         .Border = Between(Tone::Gold.light, Tone::Gold.dark),
                         .TitleColor = Color::White,
                         .DescriptionColor = Rgb(0xCFE4FF),
                         .ContentTextColor = Color::White,
                         .TimerTextColor = Rgb(0xFFE07A),
                         .ValueColor = Color::White} {}

OfferAssetsPromise LoadOfferAssets(const Services& services, const metagame::Asset& asset) {
  // The promise stays valid without the loader.
  const auto loader = core::Make<assets::AssetLoader>(services->AssetBundleLibrary);
  // The revamped defaults need both the remote switch and a bundle library that contains them; if
  // either is missing, the name falls back to DefaultOfferAssets. The switch is tested first, so
  // the library isn't asked while it is off.
  constexpr const char* revamped = "DefaultOfferRevampAssets";
  const bool isRevamped = services->Configuration->RemoteConfiguration().EnableOffersRevamp &&
                          services->AssetBundleLibrary->BundleViewObjects()->ContainsAsset(revamped);
  return loader->LoadAssets<OfferAssets>(asset, isRevamped ? revamped : "DefaultOfferAssets");
}

}  // namespace ui
