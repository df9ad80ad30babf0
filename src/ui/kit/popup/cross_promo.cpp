/*
 * Builds a popup from two pictures, one behind everything in the panel and one that works as a
 * button with its own fade. That fade runs beside the popup's transition on a separate player, so
 * StopTransition has to stop both. A click on the picture passes from the view's event to the
 * controller's and doesn't close the popup by itself.
 */
#include "ui/kit/popup/cross_promo.h"

#include "engine/ui/enclosures.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/theme/widgets.h"

namespace ui {

CrossPromoView& CrossPromoView::Create() {
  constexpr float height = 1780, border = 8;
  // The empty title key hides the header, and the fixed height keeps the panel from stacking its
  // children, so both pictures can be placed freely.
  auto& view = PopupView::Create<CrossPromoView>("CrossPromoView", "", height);
  Image& background = theme::CreatePanel(view.Panel(), {}, Surface(core::Color::White, 44));
  background.GetRect().Fill(border, border, border, border);
  background.GetTransform().SetSiblingIndex(0);  // under the close button
  Image& button = theme::CreatePanel(view.Panel(), {}, Surface(core::Color::Clear, 28));
  theme::Pin(button, {0.5f, 0}, {0, 170}, {640, 180});
  button.GetObject().name = "Button";
  view._button = &button.GetObject().Add<AnimatedButton>();
  view._button->Clicked.Add<&CrossPromoView::Clicked>(&view);
  view._transitionBuyButton = &button.GetObject().Add<FxActionPlayer>();
  view._transitionBuyButton->AddAction({std::make_shared<FxAlphaEffect>(), &button.GetObject(), 0.3});
  button.GetObject().Add<Group>();
  view._valueBackground = &background;
  view._buttonBackground = &button;
  return view;
}

void CrossPromoView::SetVisuals(Texture backgroundImage, Texture buttonImage) {
  _valueBackground->texture = std::move(backgroundImage);
  _buttonBackground->texture = std::move(buttonImage);
}

void CrossPromoView::SetInteractable(bool interactable) {
  for (AnimatedButton* button : {_button.Get(), &CloseButton()}) button->SetInteractable(interactable);
}

void CrossPromoView::TransitionEnter(double delay, std::function<void()> onComplete) {
  Enter();
  _transitionBuyButton->Play(delay, std::move(onComplete));
  _button->GetObject().Get<Group>()->alpha = 0;  // until its effect begins
}

void CrossPromoView::StopTransition() {
  Transition().Stop();
  _transitionBuyButton->Stop();
}

}  // namespace ui
