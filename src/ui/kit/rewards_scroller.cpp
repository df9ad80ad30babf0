/*
 * Builds a horizontal recycling list and serves as its delegate. When the list asks for a cell,
 * the card of that index is made or fetched and moved into it; when the cell is recycled, the card
 * goes back to a hidden holder. Until Setup is called the count is zero and the list has nothing
 * to ask for.
 */
#include "ui/kit/rewards_scroller.h"

#include "engine/ui/enclosures.h"

namespace ui {

RewardsScroller& RewardsScroller::Create(core::Transform& parent, float cellWidth) {
  RectTransform& area = RectTransform::Create("RewardsScroller", &parent);
  area.Fill();
  area.GetObject().Add<TouchArea>();
  area.GetObject().Add<RectMask>();
  auto& list = area.GetObject().Add<RecyclingList>();
  list.horizontal = true;
  list.vertical = false;
  list.spacing = list.insetStart = list.insetEnd = 20;
  RectTransform& content = RectTransform::Create("content", &area);
  content.SetAnchors({0, 0}, {0, 1});
  content.SetPivot({0, 0.5f});
  list.SetContent(content);

  auto& scroller = area.GetObject().Add<RewardsScroller>();
  scroller._cellWidth = cellWidth;
  const auto hidden = [&](const char* name) -> core::SceneObject& {
    core::SceneObject& object = RectTransform::Create(name, &area).GetObject();
    object.SetActive(false);
    return object;
  };
  scroller._cell = &hidden("cell").Add<ListCell>();
  scroller._disabledHolder = &hidden("disabled").GetTransform();
  list.CellRecycled.Add<&RewardsScroller::StoreCards>(&scroller);
  list.SetDelegate(&scroller);
  return scroller;
}

void RewardsScroller::Setup(int numberOfCells, GetRewardScrollerCell getRewardScrollerCell) {
  GetScroll().Clear();
  // Slots whose card never came into sight are still null. The exchange empties the vector, so the
  // resize below starts with null slots only.
  for (const auto& card : std::exchange(_cards, {}))
    if (card) card->GetObject().Destroy();
  _cards.resize(static_cast<size_t>(std::max(0, numberOfCells)));
  _getRewardScrollerCell = std::move(getRewardScrollerCell);
  // This comes last, since the list needs the new count and the new getter to fill itself.
  GetScroll().Reload();
}

ListCell* RewardsScroller::GetCellView(RecyclingList& list, int index, int) {
  ListCell& cell = list.Take(*_cell);
  core::Ref<RectTransform>& card = _cards[static_cast<size_t>(index)];
  // A new card begins under the inactive holder, then takes the same path into the cell as a kept
  // one.
  if (!card) card = RectTransform::Of(&_getRewardScrollerCell(*_disabledHolder, index).GetTransform());
  card->SetParent(&cell.GetTransform(), false);
  card->Fill();
  return &cell;
}

void RewardsScroller::StoreCards(ListCell& cell) {
  for (core::Transform& card : cell.GetTransform().Children()) card.SetParent(_disabledHolder.Get(), false);
}

}  // namespace ui
