#pragma once

#include "engine/core/gradient.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace metagame {
struct FeaturedString;
}

namespace ui {

class Image;
class UIRacketBuilder;

// The look that operators give to a string's popup. Fields that their record leaves out keep these defaults.
struct FeaturedStringPopupAssets {
  struct PopupCustomizableColors {
    core::Color RacquetColor{0, 0, 1}, GlowColor{0, 1, 1}, TextColor{0, 0, 0};
    core::Gradient ContentBackgroundGradient =
        core::Gradient::EvenlySpaced(std::array{core::Color{0, 0, 1}, core::Color{0, 1, 1}});
  };
  struct PopupCustomizableSprites {
    std::string BannerSprite, LogoSprite;
  };
  PopupCustomizableColors PopupColors;
  PopupCustomizableSprites PopupSprites;
};

class FeaturedStringPopupView : public PopupView {
 public:
  static FeaturedStringPopupView& Create(const Services& services, const std::string& stringId);

  core::Event<> ShopClicked;

  void SetCustomization(const FeaturedStringPopupAssets& assets);

 private:
  core::Ref<Image> _background, _racquetImage, _racquetGlow, _banner, _logo;
  core::Ref<Text> _name;
};

// Promotes a string for some days: shows what it is good for, and leads to the shop.
class FeaturedStringPopupViewController : public PopupViewController<FeaturedStringPopupView> {
 public:
  FeaturedStringPopupViewController(const Services& services, const metagame::FeaturedString& string);

  core::Event<> GoesToShop;  // raised after `Closed`

 private:
  void OnShop();
};

std::shared_ptr<FeaturedStringPopupViewController> CreateFeaturedStringPopupViewController(
    const Services& services, const metagame::FeaturedString& string);

}  // namespace ui
