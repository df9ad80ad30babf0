#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/gradient.h"
#include "metagame/model/asset.h"
#include "ui/framework/client_services.h"

namespace ui {

// How an offer looks, wherever it is shown. Operators write one record for each kind of offer; offers refer
// to it by name. Missing fields keep the game's own look.
struct OfferAssets {
  // The button on the home screen.
  struct ButtonCustomization {
    core::Gradient Background;
    core::Color Text, Timer, Glow;
    std::string Image;  // on top of the background; empty: none
  };
  // The heading of its section in the shop.
  struct StoreCustomization {
    core::Gradient TitleBackground;
    core::Color TitleColor, SubtitleColor;
    std::string TitleImage;             // before the title; empty: none
    std::string RevampBackgroundImage;  // fills the heading, in the newer look
  };
  struct Logo {
    std::string Image;
    core::Vector2 Size{600, 130}, Offset;  // Offset: from the middle of the place for titles
  };
  // The offer itself.
  struct LayoutCustomization {
    core::Gradient Background, Border;
    core::Color TitleColor;
    std::optional<core::Color> DescriptionColor;  // of small texts; none: one that is readable on Background
    core::Color ContentTextColor, TimerTextColor, ValueColor;
    std::string ValueImage = "burst";              // behind the value
    std::string BackgroundPattern, ThematicImage;  // empty: none
    Logo TitleImage;                               // replaces title and description
    bool IsTitleLeft = false;                      // even in layouts that centre it
    std::string BackgroundImage;  // stretched to the offer's size, unless CropBackground is set
    bool CropBackground = false;
    std::string InfoImage = "info", CloseImage = "cross";  // on the info and close buttons
  };

  OfferAssets();  // the game's own look
  ButtonCustomization HomeButtonCustomization;
  StoreCustomization StoreSectionCustomization;
  LayoutCustomization OfferCustomization;
};

using OfferAssetsPromise = assets::AssetPromise<const OfferAssets>::Pointer;

// Gives the game's own look at once, and the offer's look once it is loaded.
OfferAssetsPromise LoadOfferAssets(const Services& services, const metagame::Asset& asset);

}  // namespace ui
