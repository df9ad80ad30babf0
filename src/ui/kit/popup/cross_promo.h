#pragma once

#include "ui/kit/popup/popup.h"

namespace render {
class Texture;
}

namespace ui {

class Image;

class CrossPromoView : public PopupView {
 public:
  using Texture = std::shared_ptr<render::Texture>;
  static CrossPromoView& Create();

  core::Event<> Clicked;
  void SetVisuals(Texture backgroundImage, Texture buttonImage);

 private:
  core::Ref<Image> _valueBackground, _buttonBackground;
};

// Another game's card: two pictures, of which one is a button. Whoever shows it says where that leads.
class CrossPromoViewController : public PopupViewController<CrossPromoView> {
 public:
  core::Event<> Clicked;

  CrossPromoViewController() : PopupViewController(CrossPromoView::Create()) {
    TView().Clicked.Add<&CrossPromoViewController::Clicked>(this);
  }
  void SetVisuals(CrossPromoView::Texture backgroundImage, CrossPromoView::Texture buttonImage) {
    TView().SetVisuals(std::move(backgroundImage), std::move(buttonImage));
  }
};

}  // namespace ui
