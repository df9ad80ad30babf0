#include "ui/screens/events/sale_popup.h"

#include "ui/kit/glow_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

BlackFridayPopupView& BlackFridayPopupView::Create(int32_t maxDiscountPercent) {
  auto& view = PopupView::Create<BlackFridayPopupView>("BlackFridayPopupView", "sale_popup_title");
  Image& stage = theme::CreateStage(
      view.Panel(), {873, 520},
      Surface({theme::Rgb(0x3A2A7A), theme::Rgb(0x0B0722)}, 44).Border(7, theme::Tone::Gold.dark));
  for (const auto& [sprite, size, alpha] : {std::tuple("rays", 1300.f, 0.3f), {"glow", 900.f, 0.6f}})
    theme::Place(theme::CreateIcon(stage, sprite), {}, {size, size}).color =
        theme::Tone::Gold.light.WithAlpha(alpha);
  theme::Place(theme::CreateIcon(stage, "gem_chest"), {-250, 20}, {230, 230});
  theme::Place(theme::CreateIcon(stage, "burst"), {120, 0}, {500, 500});
  theme::Lettering discount = theme::Title(84).Wrapped();
  discount.style.leastScale = 0.5f;
  Text& offer = theme::Place(theme::CreateText(stage, "", discount), {120, 0}, {330, 300});
  Localizer::ApplyLocalization(&offer, "sale_popup_headline", {maxDiscountPercent});

  view.AddText("sale_popup_description");
  auto& button = theme::CreateButton<GlowButton>(view.Panel(), "", theme::ButtonStyle::Green);
  button.GetObject().name = "Store";
  theme::RectOf(button).SetSize({640, theme::ButtonHeight});
  button.Clicked.Add<&BlackFridayPopupView::StoreClicked>(&view);
  Localizer::ApplyLocalization(&theme::CaptionOf(button), "sale_popup_button");
  return view;
}

BlackFridayPopupViewController::BlackFridayPopupViewController(int32_t maxDiscountPercent)
    : PopupViewController(BlackFridayPopupView::Create(maxDiscountPercent)) {
  TView().StoreClicked.Add<&BlackFridayPopupViewController::OnStore>(this);
}

void BlackFridayPopupViewController::Back() {
  if (!IsLeaving()) Declined();
  PopupViewController::Back();
}

void BlackFridayPopupViewController::OnStore() {
  Close([self = core::Ref<BlackFridayPopupViewController>(this)] {
    if (self) self->GoesToStore();
  });
}

std::shared_ptr<BlackFridayPopupViewController> CreateBlackFridayPopupViewController(
    int32_t maxDiscountPercent) {
  return core::Make<BlackFridayPopupViewController>(maxDiscountPercent);
}

}  // namespace ui
