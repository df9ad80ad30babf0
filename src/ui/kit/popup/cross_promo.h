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
  void SetInteractable(bool interactable);  // its buttons

  // The card comes at once, its button after so many seconds. Who stops both sees them as they are, and isn't called
  // back.
  void TransitionEnter(double delay, std::function<void()> onComplete = nullptr);
  void StopTransition();

 private:
  core::Ref<Image> _valueBackground, _buttonBackground;
  core::Ref<AnimatedButton> _button;
  core::Ref<FxActionPlayer> _transitionBuyButton;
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

 protected:
  void Present() override { TView().TransitionEnter(0); }
};

}  // namespace ui
