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
  void SetInteractable(bool interactable);  // the picture button and the close button

  // The popup appears at once, its picture button after `delay` seconds. StopTransition shows both at once
  // and drops `onComplete`.
  void TransitionEnter(double delay, std::function<void()> onComplete = nullptr);
  void StopTransition();

 private:
  core::Ref<Image> _valueBackground, _buttonBackground;
  core::Ref<AnimatedButton> _button;
  core::Ref<FxActionPlayer> _transitionBuyButton;
};

// Advertises another game with two pictures, one of which is a button. The owner decides what a click does.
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
