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

// How operators dress the popup of a string. What a record leaves out is as here.
struct FeaturedStringPopupAssets {
  struct PopupCustomizableColors {
    core::Color RacquetColor{0, 0, 1}, GlowColor{0, 1, 1}, TextColor{0, 0, 0};
    core::Gradient ContentBackgroundGradient =
        core::Gradient::Even(std::array{core::Color{0, 0, 1}, core::Color{0, 1, 1}});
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

// Puts a string forward for some days: what it is good for, and the way to the shop.
class FeaturedStringPopupViewController : public PopupViewController<FeaturedStringPopupView> {
 public:
  FeaturedStringPopupViewController(const Services& services, const metagame::FeaturedString& string);

  core::Event<> GoesToShop;  // `Closed` comes first

 private:
  void OnShop();
};

std::shared_ptr<FeaturedStringPopupViewController> CreateFeaturedStringPopupViewController(
    const Services& services, const metagame::FeaturedString& string);

}  // namespace ui
