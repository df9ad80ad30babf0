#include "engine/ui/recycling_list.h"

#include "engine/core/error.h"
#include "engine/core/time.h"
#include "engine/input/input.h"

namespace ui {

using core::Rect;
using core::Ref;
using core::Vector2;

void RecyclingList::OnEnable() {
  ScrollView::OnEnable();
  if (std::exchange(_listens, true)) return;
  GetRect().Resized.Add<&RecyclingList::PlaceAll>(this);
  PlaceAll();  // the list may have been filled before its size was known
}

float RecyclingList::StartOf(int row) const {
  return row > 0 ? _ends.at(size_t(row) - 1) + spacing : insetStart;
}
float RecyclingList::SizeOf(int row) const { return _ends.at(size_t(row)) - StartOf(row); }

ListCell* RecyclingList::CellAt(int row) const {
  return row >= _first && row <= LastShown() ? _shown[size_t(row - _first)].Get() : nullptr;
}

void RecyclingList::MeasureRows() {
  const int count = _delegate ? std::max(0, _delegate->GetNumberOfCells(*this)) : 0;
  _ends.clear();
  float end = insetStart - spacing;
  for (int row = 0; row < count; ++row)
    _ends.push_back(end += spacing + std::max(0.f, _delegate->GetCellViewSize(*this, row)));
  if (RectTransform* content = Content())
    content->SetSizeDelta(Along(count > 0 ? end + insetEnd : insetStart + insetEnd));
}

void RecyclingList::Reload(float share) {
  if (_isFilling) throw core::InvalidOperation("a list can't be reloaded while it asks for its cells");
  Stop();
  ParkAll();
  MeasureRows();
  SetPosition(core::Scale(End(), Along(share)));
  Fill();
}

void RecyclingList::Clear() {
  Stop();
  ParkAll();
  _ends.clear();
  if (RectTransform* content = Content()) content->SetSizeDelta({});
  SetPosition({});
  Fill();
}

void RecyclingList::RemeasureRows() {
  if (_shown.empty()) return Reload(ShareAlong());
  const int row = _first;
  const float into = PositionAlong() - StartOf(row);
  MeasureRows();
  if (_first + int(_shown.size()) > Count()) return Reload(ShareAlong());
  SetPositionAlong(StartOf(row) + into);
  PlaceAll();
}

void RecyclingList::Refresh() {
  for (size_t i = 0; i < _shown.size(); ++i)
    if (ListCell* cell = _shown[i].Get()) cell->Refresh();
}

// Makes cells for the visible rows and parks all others. Cells may scroll the list while they are filled in.
void RecyclingList::Fill() {
  _fillsAgain = true;
  if (std::exchange(_isFilling, true)) return;
  struct Done {
    bool& flag;
    ~Done() { flag = false; }
  } done{_isFilling};
  while (std::exchange(_fillsAgain, false) && IsAlive()) {
    const float from = PositionAlong(), to = from + ViewSize();
    // The first row that ends beyond the view's beginning, and the last that begins before its end.
    int first = int(std::ranges::upper_bound(_ends, from) - _ends.begin());
    int last = first - 1;
    while (last + 1 < Count() && StartOf(last + 1) < to) ++last;
    if (first >= Count()) first = last = -1;  // pulled far beyond the end
    _firstVisible = last < first ? -1 : first;
    _lastVisible = last < first ? -1 : last;

    while (!_shown.empty() && (first < 0 || LastShown() > last)) {
      const Ref<ListCell> cell = _shown.back();
      _shown.pop_back();
      Park(cell);
    }
    while (!_shown.empty() && _first < first) {
      const Ref<ListCell> cell = _shown.front();
      _shown.erase(_shown.begin());
      ++_first;
      Park(cell);
    }
    if (first < 0 || last < first) continue;
    if (_shown.empty()) _first = first;
    while (_first > first && !_fillsAgain) Add(_first - 1, true);
    while (LastShown() < last && !_fillsAgain) Add(LastShown() + 1, false);
  }
}

void RecyclingList::Add(int row, bool atFront) {
  Ref<ListCell> cell =
      _delegate ? _delegate->GetCellView(*this, row, atFront ? 0 : int(_shown.size())) : nullptr;
  _shown.insert(atFront ? _shown.begin() : _shown.end(), cell);
  if (atFront) --_first;
  if (!cell) return;
  cell->_dataIndex = row;
  cell->_isShown = true;
  RectTransform& rect = static_cast<RectTransform&>(cell->GetTransform());
  atFront ? rect.SetAsFirst() : rect.SetAsLast();
  rect.SetOffset({});
  Place(*cell);
  CellShown(*cell);
}

void RecyclingList::Place(ListCell& cell) {
  const float start = StartOf(cell._dataIndex), size = SizeOf(cell._dataIndex);
  const Vector2 all = Content()->Size();
  static_cast<RectTransform&>(cell.GetTransform())
      .SetSlot(horizontal ? Rect{start, -all.y, size, all.y} : Rect{0, -start - size, all.x, size});
}

void RecyclingList::PlaceAll() {
  Fill();
  for (const Ref<ListCell>& cell : _shown)
    if (cell) Place(*cell);
}

void RecyclingList::Park(const Ref<ListCell>& cell) {
  if (!cell) return;
  CellRecycled(*cell);
  if (!cell) return;
  cell->_isShown = false;
  CellHidden(*cell);
  if (!cell) return;
  cell->GetObject().SetActive(false);
  _parked.push_back(cell);
}

void RecyclingList::ParkAll() {
  while (!_shown.empty()) {
    const Ref<ListCell> cell = _shown.back();
    _shown.pop_back();
    Park(cell);
  }
}

ListCell* RecyclingList::TakeParked(core::Life original) {
  for (size_t i = _parked.size(); i-- > 0;) {
    ListCell* cell = _parked[i].Get();
    if (cell && cell->_original != original) continue;
    _parked.erase(_parked.begin() + ptrdiff_t(i));
    if (!cell) continue;  // somebody destroyed it
    cell->GetObject().SetActive(true);
    return cell;
  }
  return nullptr;
}

ListCell& RecyclingList::Adopt(ListCell& cell, const ListCell& original) {
  if (!RectTransform::Of(&cell.GetTransform()))
    throw core::InvalidOperation(original.GetObject().name + " has no rectangle, so no list can place it");
  cell._original = original.GetLife();
  cell.GetObject().SetActive(true);
  return cell;
}

// Returns the list's position after a jump to `row`.
float RecyclingList::PlaceOf(int row, const JumpOptions& way) const {
  const float gap = way.withSpacing ? spacing : 0;
  const float place =
      StartOf(row) - gap + (SizeOf(row) + 2 * gap) * way.cellOffset - ViewSize() * way.listOffset;
  const Vector2 end = End();
  return core::Clamp(place, 0, horizontal ? end.x : end.y);
}

void RecyclingList::Jump(int row, const JumpOptions& way, std::function<void()> done) {
  if (Count() == 0) {
    if (done) done();
    return;
  }
  row = core::Clamp(row, 0, Count() - 1);
  ScrollTo(Along(PlaceOf(row, way)), way.seconds, way.ease, std::move(done));
}

int RecyclingList::MiddleRow() const {
  const float middle = PositionAlong() + ViewSize() * snapping.listOffset;
  return std::min(int(std::ranges::lower_bound(_ends, middle) - _ends.begin()), Count() - 1);
}

void RecyclingList::Snap() { Jump(MiddleRow(), SnappingWay()); }

bool RecyclingList::OnWheel(Vector2 notches) {
  _wheelTime = core::Time::UnscaledNow();
  return ScrollView::OnWheel(notches);
}

void RecyclingList::Settling() {
  if (!snapping.on || Count() == 0 || Velocity().Magnitude() > snapping.below) return;
  if (Velocity() == Vector2::Zero) {
    // Not while a finger holds the list, nor between notches of the wheel: the next row may be several away.
    constexpr double betweenNotches = 0.5;
    if (!input::Input::Touches().empty() || core::Time::UnscaledNow() < _wheelTime + betweenNotches) return;
    if (std::abs(PlaceOf(MiddleRow(), SnappingWay()) - PositionAlong()) <= 1) return;
  }
  Snap();
}

}  // namespace ui
