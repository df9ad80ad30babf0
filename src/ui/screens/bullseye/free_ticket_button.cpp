/*
 * Builds a red button with two icons and passes its clicks to a callback that the owner supplies.
 * Create wires the click first and Setup sets the callback, so a click before Setup does nothing.
 */
#include "ui/screens/bullseye/free_ticket_button.h"

#include "ui/kit/localized_widgets.h"

namespace ui {

BullseyeFreeTicketTourSelectionButtonView& BullseyeFreeTicketTourSelectionButtonView::Create(
    theme::Parent parent) {
  constexpr core::Vector2 size{560, 170};
  AnimatedButton& button =
      CreateTextButton(parent, "BullseyeFreeTicket", "bullseye_free_ticket", theme::ButtonStyle::Red);
  // Set both directly and as a layout hint, so the size is the same with or without a layout.
  theme::RectOf(button).SetSize(size);
  theme::RectOf(button).SetHints({.preferred = size});
  theme::CaptionOf(button).GetRect().Fill(170, 8, 30, 8);
  theme::Pin(theme::CreateIcon(button, "target"), {0, 0.5f}, {92, 4}, {130, 130});
  theme::Pin(theme::CreateIcon(button, "ball"), {0, 0.5f}, {134, 40}, {58, 58});
  auto& view = button.GetObject().Add<BullseyeFreeTicketTourSelectionButtonView>();
  button.Clicked.Add<&BullseyeFreeTicketTourSelectionButtonView::OnClick>(&view);
  return view;
}

void BullseyeFreeTicketTourSelectionButtonView::Setup(std::function<void()> bullseyeFreeTicketCallback) {
  _bullseyeFreeTicketCallback = std::move(bullseyeFreeTicketCallback);
}

void BullseyeFreeTicketTourSelectionButtonView::OnClick() {
  // Calls a copy, because the callback may replace the stored function or destroy this view while
  // it runs.
  if (const auto click = _bullseyeFreeTicketCallback) click();
}

}  // namespace ui
