#include "ui/kit/popup/cross_promo.h"

#include "ui/kit/animated_button.h"
#include "ui/theme/widgets.h"

namespace ui {

CrossPromoView& CrossPromoView::Create() {
  constexpr float height = 1780, border = 8;
  auto& view = PopupView::Create<CrossPromoView>("CrossPromoView", "", height);
  Image& background = theme::CreatePanel(view.Panel(), {}, Surface(core::Color::White, 44));
  background.GetRect().Fill(border, border, border, border);
  background.GetTransform().SetSiblingIndex(0);  // under the close button
  Image& button = theme::CreatePanel(view.Panel(), {}, Surface(core::Color::Clear, 28));
  theme::Pin(button, {0.5f, 0}, {0, 170}, {640, 180});
  button.GetObject().name = "Button";
  button.GetObject().Add<AnimatedButton>().Clicked.Add<&CrossPromoView::Clicked>(&view);
  view._valueBackground = &background;
  view._buttonBackground = &button;
  return view;
}

void CrossPromoView::SetVisuals(Texture backgroundImage, Texture buttonImage) {
  _valueBackground->texture = std::move(backgroundImage);
  _buttonBackground->texture = std::move(buttonImage);
}

}  // namespace ui
