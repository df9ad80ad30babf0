#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/gradient.h"
#include "metagame/model/asset.h"
#include "ui/framework/client_services.h"

namespace ui {

// How an offer looks, wherever it shows. Operators make such a record for each kind of offer, and one says its
// name. What it leaves out is the game's own.
struct OfferAssets {
  // The button on the home screen.
  struct ButtonCustomization {
    core::Gradient Background;
    core::Color Text, Timer, Glow;
    std::string Image;  // over its background; empty: none
  };
  // The heading of its section in the shop.
  struct StoreCustomization {
    core::Gradient TitleBackground;
    core::Color TitleColor, SubtitleColor;
    std::string TitleImage;             // before the title; empty: none
    std::string RevampBackgroundImage;  // behind the whole heading, in the newer look
  };
  struct Logo {
    std::string Image;
    core::Vector2 Size{600, 130}, Offset;  // from the middle of the titles' place
  };
  // The offer itself.
  struct LayoutCustomization {
    core::Gradient Background, Border;
    core::Color TitleColor, DescriptionColor, ContentTextColor, TimerTextColor, ValueColor;
    std::string ValueImage = "burst";              // behind what it is worth
    std::string BackgroundPattern, ThematicImage;  // empty: none
    Logo TitleImage;                               // in place of title and description
    bool IsTitleLeft = false;                      // also where it would stand in the middle
    std::string BackgroundImage;                   // stretched over the offer, or cropped to it
    bool CropBackground = false;
    std::string InfoImage = "info", CloseImage = "cross";  // on these buttons
  };

  OfferAssets();  // the game's own
  ButtonCustomization HomeButtonCustomization;
  StoreCustomization StoreSectionCustomization;
  LayoutCustomization OfferCustomization;
};

using OfferAssetsPromise = assets::AssetPromise<const OfferAssets>::Pointer;

// At once the game's own look, later the offer's.
OfferAssetsPromise LoadOfferAssets(const Services& services, const metagame::Asset& asset);

}  // namespace ui
