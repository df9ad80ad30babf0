/*
 * Builds a shop card with a button below it and reports touches on either one through the same
 * event. Create() lays the parts out, SetupCell() fills them, and SetLocked() can then mark the
 * cell as locked.
 */
#include "ui/screens/consumables/consumable_cell.h"

#include "ui/kit/localized_widgets.h"

namespace ui {

ShopConsumableViewCell& ShopConsumableViewCell::Create(theme::Parent parent, std::string_view buttonKey) {
  // The card gets the height that the button and a gap leave: 470 - 96 - 12 = 362.
  constexpr float buttonHeight = 96, cardHeight = Size.y - buttonHeight - 12;
  RectTransform& rect = RectTransform::Create("ShopConsumableViewCell", &parent.transform);
  rect.SetSize(Size);
  auto& cell = rect.GetObject().Add<ShopConsumableViewCell>();
  cell._card = &ConsumableCardView::Create(rect, {Size.x, cardHeight});
  theme::Pin(*cell._card, {0.5f, 1}, {0, -cardHeight / 2}, {Size.x, cardHeight});
  cell._button = &CreateTextButton(rect, "Button", buttonKey);
  theme::Pin(*cell._button, {0.5f, 0}, {0, buttonHeight / 2}, {Size.x, buttonHeight});
  theme::CaptionOf(*cell._button).SetSize(44);
  cell._button->Clicked.Add<&ShopConsumableViewCell::Clicked>(&cell);
  return cell;
}

void ShopConsumableViewCell::SetupCell(ConsumableCardKind kind, ConsumableCardInfo card) {
  // The id is read before the card is moved away in the next line.
  GetObject().name = card.Id;
  _card->Setup(kind, std::move(card));
  _card->SetupClickCallback([this] { Clicked(); });
  // This also undoes the grey of an earlier SetLocked(), so that call has to come after
  // SetupCell().
  theme::Dress(*_button, theme::ButtonStyle::Blue);
}

void ShopConsumableViewCell::SetLocked(const LocalizedString& tourLabel) {
  _card->SetupLockedCard(tourLabel);
  theme::Dress(*_button, theme::ButtonStyle::Grey);
}

}  // namespace ui
