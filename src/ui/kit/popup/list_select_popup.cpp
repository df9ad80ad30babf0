/*
 * Builds the scrolling list inside a selection popup and fits the panel's height to its content.
 * BuildList makes one template cell, ReloadData measures and resizes, and SetupCell binds a reused
 * cell to an element before the subclass fills it.
 */
#include "ui/kit/popup/list_select_popup.h"

#include "ui/theme/widgets.h"

namespace ui {

void ListSelectPopupList::BuildList() {
  constexpr float side = theme::Margin, foot = theme::Gap;
  _maxHeight = Panel().Size().y;
  _scroller = &CollectionView::Create(Panel());
  _scroller->GetScroll().GetRect().Fill(side, foot, side, HeaderHeight + theme::Gap + HeadHeight);
  _scroller->CellSize = CellViewSize;
  _scroller->Delegate = this;
  auto& cell = theme::CreatePanel(Panel(), {}, theme::Row).GetObject().Add<ListSelectPopupViewCell>();
  BuildCell(cell);
  _scroller->SetTemplate(cell.GetObject());
}

void ListSelectPopupList::BuildCell(ListSelectPopupViewCell& cell) {
  theme::CreateText(cell, "", theme::Strong(theme::Ink, 48)).GetRect().Fill(theme::Gap, 0, theme::Gap, 0);
}

void ListSelectPopupList::ReloadData() {
  _scroller->ReloadData();
  _scroller->GetScroll().SetPositionAlong(0);
  // The height passed to Create is the limit. With 1600, a need of 900 gives 900, a later 700
  // stays at 900, and 2000 gives 1600.
  _height =
      std::clamp(HeaderHeight + HeadHeight + 2 * theme::Gap + _scroller->HeightOfAll(), _height, _maxHeight);
  Panel().SetSize({theme::PopupWidth, _height});
}

void ListSelectPopupList::SetupCell(CollectionView&, core::SceneObject& object, int element) {
  auto& cell = *object.Get<ListSelectPopupViewCell>();
  // Cells are reused, and a second handler would report one click twice.
  if (!cell.Selected.HasHandlers()) cell.Selected.Add<&ListSelectPopupList::Select>(this);
  cell.ElementIndex = element;
  Fill(cell, element);
}

}  // namespace ui
