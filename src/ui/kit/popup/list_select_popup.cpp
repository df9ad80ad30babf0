#include "ui/kit/popup/list_select_popup.h"

#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/theme/widgets.h"

namespace ui {

namespace {
constexpr float kSpacing = 16;
}

void ListSelectPopupBase::BuildList() {
  _most = Panel().Size().y;
  RectTransform& area = RectTransform::Create("list", &Panel());
  area.Fill(theme::Margin, theme::Margin - kSpacing, theme::Margin, HeaderHeight + theme::Gap);
  area.GetObject().Add<TouchArea>();
  area.GetObject().Add<RectMask>();
  _scroller = &area.GetObject().Add<RecyclingList>();
  _scroller->spacing = _scroller->insetEnd = kSpacing;
  RectTransform& content = RectTransform::Create("content", &area);
  content.SetAnchors({0, 1}, {1, 1});
  content.SetPivot({0.5f, 1});
  _scroller->SetDelegate(this);

  RectTransform& row = RectTransform::Create("row", &Panel());
  row.GetObject().SetActive(false);
  row.GetObject().Add<Row>(StackStyle{.spacing = kSpacing, .align = 0, .stretch = true});
  _original = &row.GetObject().Add<ListCell>();
  for (int i = 0; i < SlotsPerRow; ++i) {
    Image& plate = theme::CreatePanel(row, {}, theme::Row);
    plate.GetRect().SetHints({.preferred = {0, -1}, .flexible = {1, -1}});
    BuildSlot(plate.GetObject().Add<ListSelectPopupSlot>());
  }
}

void ListSelectPopupBase::BuildSlot(ListSelectPopupSlot& slot) {
  theme::CreateText(slot, "", theme::Strong(theme::Ink, 48)).GetRect().Fill(theme::Margin, 0, theme::Margin, 0);
}

void ListSelectPopupBase::ReloadData() {
  const float rows = float(GetNumberOfCells(*_scroller)) * (CellViewHeight + kSpacing) - kSpacing;
  _height = std::clamp(HeaderHeight + theme::Gap + rows + theme::Margin, _height, _most);
  Panel().SetSize({theme::PopupWidth, _height});
  _scroller->Reload();
}

int ListSelectPopupBase::GetNumberOfCells(RecyclingList&) {
  return (Count() + SlotsPerRow - 1) / SlotsPerRow;
}

ListCell* ListSelectPopupBase::GetCellView(RecyclingList& list, int row, int) {
  ListCell& cell = list.Take(*_original);
  int element = row * SlotsPerRow;
  for (core::Transform& place : cell.GetTransform().Children()) {
    auto& slot = *place.GetObject().Get<ListSelectPopupSlot>();
    if (!slot.Chosen.HasHandlers()) slot.Chosen.Add<&ListSelectPopupBase::Select>(this);
    // Those beyond the last element keep their room, so that the others stay as wide as above.
    slot.GetTransform().SetLocalScale(element < Count() ? core::Vector3::One : core::Vector3::Zero);
    slot.ElementIndex = element;
    if (element < Count()) Fill(slot, element);
    ++element;
  }
  return &cell;
}

}  // namespace ui
