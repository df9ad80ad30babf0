#pragma once

#include "assets/factories/asset_promise.h"
#include "assets/factories/sprite_promise_image_wrapper.h"
#include "ui/framework/client_services.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/offers/offer_assets.h"
#include "ui/theme/widgets.h"

namespace metagame {
struct Offer;
}

namespace ui {

// A button at the home screen's edge for something on offer, with a picture and the time left.
class OfferButtonView : public AnimatedButton {
 public:
  static constexpr core::Vector2 Size{182, 190};
  static OfferButtonView& Create(theme::Parent parent, std::string name);

  void SetTitle(const LocalizedString& title);
  void SetRemainingTime(int64_t seconds);
  void SetPrice(int32_t gems);  // instead of the time
  void SetPicture(assets::SpritePromise picture);
  void SetPicture(std::shared_ptr<Sprite> picture);
  void SetAmount(int32_t amount);  // of the items in the picture
  void SetCharacter(assets::SpritePromise picture, const core::Gradient& color, bool isLegendary);
  void SetCard(assets::SpritePromise picture, core::Color border);
  void Customize(const OfferAssets& assets);
  // Replaces the picture with an empty area, for content that isn't a flat picture.
  RectTransform& PictureArea();

 private:
  core::Ref<Image> _background, _backgroundPicture, _glow, _image, _gem;
  core::Ref<Text> _title, _footer, _amount;
  std::optional<assets::SpritePromiseImageWrapper> _sprite;
};

void DecorateForLegend(theme::Parent ground);  // behind legendary champions

// Gives the button the offer's title and look, and a picture of its most valuable item.
void SetupOffer(OfferButtonView& button, const Services& services, const metagame::Offer& offer);

}  // namespace ui
