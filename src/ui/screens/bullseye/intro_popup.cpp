/*
 * Builds the popup that introduces the event: a stage with artwork, a free ticket label, a
 * description, the prizes and a button. A click passes from the button to the view's ButtonClicked
 * and on to the controller, which asks its owner to open the event and then closes the popup.
 */
#include "ui/screens/bullseye/intro_popup.h"

#include "ui/kit/glow_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/bullseye/prizes.h"

namespace ui {

BullseyeIntroPopupView& BullseyeIntroPopupView::Create(const Services& services) {
  auto& view = PopupView::Create<BullseyeIntroPopupView>("BullseyeIntroPopupView", "Super Bullseye");
  Image& stage = theme::CreateStage(
      view.Panel(), {873, 460},
      Surface({theme::Rgb(0xE8505A), theme::Rgb(0x6A1030)}, 44).Border(7, core::Color::White));
  // The pieces are created from back to front: the rays, wider than the stage at 1200 against 873,
  // then the target, the ball and the label.
  theme::Place(theme::CreateIcon(stage, "rays"), {}, {1200, 1200}).color = core::Color::White.WithAlpha(0.2f);
  theme::Place(theme::CreateIcon(stage, "target"), {}, {390, 390});
  theme::Place(theme::CreateIcon(stage, "ball"), {130, 90}, {130, 130});
  // Created with an empty caption, which the localizer fills from the key; the button below works
  // the same way.
  Image& pill = theme::Place(theme::CreatePill(stage, "", theme::Tone::Gold), {0, -178}, {460, 70});
  Localizer::ApplyLocalization(&theme::CaptionOf(pill), "bullseye_free_ticket");
  view.AddText("bullseye_intro_description");
  BullseyePrizeStrip::Create(view.Panel(), services).ShowClaimed();
  auto& button = theme::CreateButton<GlowButton>(view.Panel(), "", theme::ButtonStyle::Green);
  button.GetObject().name = "Go";
  theme::RectOf(button).SetSize({640, theme::ButtonHeight});
  button.Clicked.Add<&BullseyeIntroPopupView::ButtonClicked>(&view);
  Localizer::ApplyLocalization(&theme::CaptionOf(button), "event_open_button");
  return view;
}

BullseyeIntroPopupViewController::BullseyeIntroPopupViewController(const Services& services)
    : PopupViewController(BullseyeIntroPopupView::Create(services)) {
  TView().ButtonClicked.Add<&BullseyeIntroPopupViewController::OnButton>(this);
}

// The request goes out while the popup is still open, and closing follows whatever its handlers
// do.
void BullseyeIntroPopupViewController::OnButton() {
  GoToEventRequested();
  Close();
}

}  // namespace ui
