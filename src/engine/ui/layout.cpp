/*
 * Works out how much room a group of children needs and gives each its slot, in rows, columns,
 * grids or wrapping lines. Widths are settled first, because the height a child wants depends on
 * the width it gets; that is why HeightWanted takes a width. Arrange repeats the same calculation
 * for the real room and then calls SetSlot. Measuring and arranging must follow the same rules, or
 * the children won't fit the height that was asked for: Stack and Grid share helpers for this,
 * while Flow repeats its line breaking in both methods.
 */
#include "engine/ui/layout.h"

namespace ui {

using core::Rect;
using core::Vector2;

void Layout::StyleChanged() { static_cast<RectTransform&>(GetTransform()).ContentChanged(); }

// Also called when the object is switched on or off. Only the layout's own switch matters here.
void Layout::OnEnable() {
  // The new state is stored even when nothing is reported. As _wasEnabled starts as true, the
  // first enabling of a layout reports nothing.
  if (!std::exchange(_wasEnabled, IsEnabled())) static_cast<RectTransform&>(GetTransform()).LayoutSwitched();
}
void Layout::OnDisable() {
  // While the layout's own switch is on, the exchange is skipped and _wasEnabled stays true, so
  // the next OnEnable reports nothing either.
  if (!IsEnabled() && std::exchange(_wasEnabled, false))
    static_cast<RectTransform&>(GetTransform()).LayoutSwitched();
}

// Totals over the children. Lengths along the axis add up; across it, the largest child counts.
struct Stack::Sums {
  int count = 0;
  float least = 0, preferred = 0, flexible = 0;  // along the axis, without spacing
  float yields = 0, spares = 0;  // how much children can shrink: those with shrinksFirst, and the others
  LayoutSize across;

  void Add(const LayoutSize& along, bool shrinksFirst) {
    ++count;
    least += along.least;
    preferred += along.preferred;
    flexible += along.flexible;
    (shrinksFirst ? yields : spares) += along.preferred - along.least;
  }
  void AddAcross(const LayoutSize& extent) {
    across.least = std::max(across.least, extent.least);
    across.preferred = std::max(across.preferred, extent.preferred);
    across.flexible = std::max(across.flexible, extent.flexible);
  }
  // Gives one child its length in the room that all share, gaps already taken off. Room left over
  // is divided by flexible shares. If room is short, children with shrinksFirst give up all they
  // can before the others lose anything. Example: A wants 100, at least 60, and shrinks first; B
  // wants 100, at least 50; the room is 140. Of the 60 too many, A loses 40 and gets 60, B loses
  // 20 and gets 80.
  float Share(const LayoutSize& one, bool shrinksFirst, float room) const {
    const float left = room - preferred;
    if (left >= 0) return one.preferred + (flexible > 0 ? left * one.flexible / flexible : 0);
    const float yielded = std::min(-left, yields), spared = std::min(-left - yielded, spares);
    // No more than all is taken from a group, so its children stop at their least lengths even if
    // the room is smaller still.
    const float all = shrinksFirst ? yields : spares, lost = shrinksFirst ? yielded : spared;
    return one.preferred - (all > 0 ? (one.preferred - one.least) * lost / all : 0);
  }
};

// For a row, the widths end up in the totals along the axis and the heights in across; for a
// column it is the other way round.
Stack::Sums Stack::Sum(const RectTransform& rect, float width) const {
  Sums sums;
  const bool isRow = _axis == Axis::Row;
  rect.ForEachLaidOut([&](RectTransform& child) {
    const LayoutSize wide = child.WidthWanted();
    if (isRow)
      sums.Add(wide, child.Hints().shrinksFirst);
    else
      sums.AddAcross(wide);
  });
  if (width < 0) return sums;  // the caller needs only widths
  // The heights need a second pass: a child's width in a row is known only when the widths of all
  // its neighbours have been added up.
  Sums row = sums;
  if (isRow) width -= _style.spacing * float(std::max(0, row.count - 1));
  rect.ForEachLaidOut([&](RectTransform& child) {
    const LayoutSize high = child.HeightWanted(ChildWidth(child, width, row));
    if (isRow)
      sums.AddAcross(high);
    else
      sums.Add(high, child.Hints().shrinksFirst);
  });
  return sums;
}

float Stack::ChildWidth(const RectTransform& child, float room, const Sums& row) const {
  const LayoutSize wide = child.WidthWanted();
  if (_axis == Axis::Row) return row.Share(wide, child.Hints().shrinksFirst, room);
  return _style.stretch || wide.flexible > 0 ? room : std::min(wide.preferred, room);
}

// The factor that makes the preferred width fill the given one: 400 wanted in 300 gives 0.75, in
// 600 it gives 1.5. Callers divide by the result, so it is 1 when nothing is wanted or there is no
// width.
float Stack::ScaleFor(const RectTransform& rect, float width) const {
  const float unscaled = _style.scales ? WidthWanted(rect).preferred : 0;
  return unscaled > 0 && width > 0 ? width / unscaled : 1;
}

LayoutSize Stack::WidthWanted(const RectTransform& rect) const {
  const Sums sums = Sum(rect, -1);
  const float edges = _style.padding.Size().x;
  if (_axis == Axis::Column) return {sums.across.least + edges, sums.across.preferred + edges};
  const float gaps = edges + _style.spacing * float(std::max(0, sums.count - 1));
  return {sums.least + gaps, sums.preferred + gaps};
}

LayoutSize Stack::HeightWanted(const RectTransform& rect, float width) const {
  const float scale = ScaleFor(rect, width);
  // Children are measured in unscaled units and the result is scaled below. The limit of 0
  // matters, since Sum takes a negative width as a request for widths alone.
  const Sums sums = Sum(rect, std::max(0.f, width / scale - _style.padding.Size().x));
  const float edges = _style.padding.Size().y;
  if (_axis == Axis::Row)
    return {(sums.across.least + edges) * scale, (sums.across.preferred + edges) * scale};
  const float gaps = edges + _style.spacing * float(std::max(0, sums.count - 1));
  return {(sums.least + gaps) * scale, (sums.preferred + gaps) * scale};
}

void Stack::Arrange(RectTransform& rect) const {
  Rect all = rect.RoomForChildren();
  const float scale = ScaleFor(rect, all.width);
  // From here on, everything is in unscaled units until put converts the finished slot.
  all = {all.x / scale, all.y / scale, all.width / scale, all.height / scale};
  const auto put = [&](RectTransform& child, Rect slot) {
    if (_style.scales) {
      child.SetLocalScale({scale, scale, 1});
      const Vector2 pivot = Scale(child.Pivot(), slot.Size());  // the child is scaled around it
      // Finds the unscaled slot whose pivot lands where the scaled child needs it. Example: x 100,
      // width 40, pivot in the middle, scale 0.5: (100 + 20) * 0.5 - 20 = 40. The child, scaled
      // around 60, then covers 50 to 70, which is half of 100 to 140.
      const Vector2 from = (slot.Min() + pivot) * scale - pivot;
      slot = {from.x, from.y, slot.width, slot.height};
    }
    child.SetSlot(slot);
  };
  // Padding larger than the area gives an empty room, not a negative one.
  const Rect room = Rect::MinMax(all.x + _style.padding.left, all.y + _style.padding.bottom,
                                 std::max(all.x + _style.padding.left, all.XMax() - _style.padding.right),
                                 std::max(all.y + _style.padding.bottom, all.YMax() - _style.padding.top));
  const bool isRow = _axis == Axis::Row;
  const Sums sums = Sum(rect, room.width);
  const float gaps = _style.spacing * float(std::max(0, sums.count - 1));
  const float along = (isRow ? room.width : room.height) - gaps;
  // Flexible children take up all that is left, so there is nothing to align.
  const float left = sums.flexible > 0 ? 0 : std::max(0.f, along - sums.preferred);

  // Reversing changes the order but not the alignment, because from is mirrored below. Example:
  // room 100, one child of 20, align 0: at starts at 80, and from is 100 - 80 - 20 = 0.
  float at = left * (_style.reversed ? 1 - _style.align : _style.align);
  rect.ForEachLaidOut([&](RectTransform& child) {
    Vector2 size;
    size.x = ChildWidth(child, isRow ? along : room.width, sums);
    const LayoutSize high = child.HeightWanted(size.x);
    if (isRow)
      size.y = _style.stretch || high.flexible > 0 ? room.height : std::min(high.preferred, room.height);
    else
      size.y = sums.Share(high, child.Hints().shrinksFirst, along);
    const float length = isRow ? size.x : size.y;
    const float from = _style.reversed ? (isRow ? room.width : room.height) - at - length : at;
    at += length + _style.spacing;
    // y points up, so a column counts its offset down from the upper edge.
    put(child, isRow ? Rect{room.x + from, room.y + (room.height - size.y) * _style.across, size.x, size.y}
                     : Rect{room.x + (room.width - size.x) * _style.across, room.YMax() - from - size.y,
                            size.x, size.y});
  });
}

Grid::Cells Grid::Divide(const RectTransform& rect, float width) const {
  Cells cells;
  float widest = 0;
  rect.ForEachLaidOut([&](RectTransform& child) {
    ++cells.count;
    if (_style.cell.x <= 0) widest = std::max(widest, child.WidthWanted().preferred);
  });
  const float gap = _style.spacing.x, room = std::max(0.f, width - _style.padding.Size().x);
  const float wanted = _style.cell.x > 0 ? _style.cell.x : widest;
  cells.columns = _style.columns;
  // The gap is added on both sides because n columns have n - 1 gaps: room 320, cells of 100 and
  // gaps of 10 give 330 / 110 = 3. The small extra keeps a rounding error from losing a column.
  if (cells.columns <= 0)
    cells.columns = wanted + gap > 0 ? int(std::min((room + gap) / (wanted + gap) + 0.001f, 1000.f)) : 1;
  // Rows and the placing of children divide by this number, and a room narrower than one cell
  // would give 0.
  cells.columns = std::max(1, cells.columns);
  cells.size = _style.cell;
  if (cells.size.x <= 0)
    cells.size.x = std::max(0.f, (room - gap * float(cells.columns - 1)) / float(cells.columns));
  // Must come after the width is final, since the heights are asked for at that width.
  if (cells.size.y <= 0)
    rect.ForEachLaidOut([&](RectTransform& child) {
      cells.size.y = std::max(cells.size.y, child.HeightWanted(cells.size.x).preferred);
    });
  return cells;
}

LayoutSize Grid::WidthWanted(const RectTransform& rect) const {
  int count = 0;
  float widest = _style.cell.x;
  rect.ForEachLaidOut([&](RectTransform& child) {
    ++count;
    if (_style.cell.x <= 0) widest = std::max(widest, child.WidthWanted().preferred);
  });
  const int columns = std::max(1, _style.columns > 0 ? _style.columns : count);
  const float edges = _style.padding.Size().x;
  return {widest + edges, widest * float(columns) + _style.spacing.x * float(columns - 1) + edges};
}

LayoutSize Grid::HeightWanted(const RectTransform& rect, float width) const {
  const Cells cells = Divide(rect, width);
  const float rows = float(cells.Rows());
  const float height =
      cells.size.y * rows + _style.spacing.y * std::max(0.f, rows - 1) + _style.padding.Size().y;
  return {height, height};
}

void Grid::Arrange(RectTransform& rect) const {
  const Rect& room = rect.RoomForChildren();
  const Cells cells = Divide(rect, room.width);
  const Vector2 step = cells.size + _style.spacing;
  const auto widthOf = [&](int columns) { return step.x * float(columns) - _style.spacing.x; };
  const float left = room.width - _style.padding.Size().x - widthOf(cells.columns);
  // Seven children in three columns make three rows, with 7 - 2 * 3 = 1 in the last.
  const int last = cells.count - (cells.Rows() - 1) * cells.columns;
  int index = 0;
  rect.ForEachLaidOut([&](RectTransform& child) {
    const int row = index / cells.columns, column = index++ % cells.columns;
    float x = room.x + _style.padding.left + left * _style.align + step.x * float(column);
    // A full last row is as wide as the others, so it moves by 0.
    if (row == cells.Rows() - 1) x += (widthOf(cells.columns) - widthOf(last)) * _style.lastAlign;
    const float top = room.YMax() - _style.padding.top - step.y * float(row);
    child.SetSlot({x, top - cells.size.y, cells.size.x, cells.size.y});
  });
}

LayoutSize Flow::WidthWanted(const RectTransform& rect) const {
  LayoutSize width;
  int count = 0;
  rect.ForEachLaidOut([&](RectTransform& child) {
    const LayoutSize wanted = child.WidthWanted();
    width.least = std::max(width.least, wanted.least);
    width.preferred += wanted.preferred;
    ++count;
  });
  const float edges = _style.padding.Size().x;
  return {width.least + edges, width.preferred + edges + _style.spacing.x * float(std::max(0, count - 1))};
}

LayoutSize Flow::HeightWanted(const RectTransform& rect, float width) const {
  const float room = width - _style.padding.Size().x;
  float used = 0, line = 0, height = _style.padding.Size().y;
  rect.ForEachLaidOut([&](RectTransform& child) {
    const float wide = std::min(child.WidthWanted().preferred, room);
    // used contains a gap after each child. The first child of a line stays there even if it fills
    // the room. Arrange has to break lines by this same test.
    if (used > 0 && used + wide > room + 0.01f) {
      height += line + _style.spacing.y;
      used = line = 0;
    }
    used += wide + _style.spacing.x;
    line = std::max(line, child.HeightWanted(wide).preferred);
  });
  return {height + line, height + line};
}

void Flow::Arrange(RectTransform& rect) const {
  struct Item {
    RectTransform* child;
    Vector2 size;
  };
  static std::vector<Item> line;  // static to reuse its memory; Arrange never nests
  line.clear();
  const Rect& all = rect.RoomForChildren();
  const float left = all.x + _style.padding.left, room = all.width - _style.padding.Size().x;
  float used = 0, top = all.YMax() - _style.padding.top;
  const auto finishLine = [&] {
    // used has one gap too many, after the last child, which is added back here.
    float x = left + (room - used + _style.spacing.x) * _style.align, highest = 0;
    for (const Item& item : line) highest = std::max(highest, item.size.y);
    for (const Item& item : line) {
      // Centres the child in its line: at a line height of 40, a child of 20 lies from top - 30 to
      // top - 10.
      item.child->SetSlot({x, top - (highest + item.size.y) / 2, item.size.x, item.size.y});
      x += item.size.x + _style.spacing.x;
    }
    top -= highest + _style.spacing.y;
    line.clear();
    used = 0;
  };
  rect.ForEachLaidOut([&](RectTransform& child) {
    const float wide = std::min(child.WidthWanted().preferred, room);
    if (used > 0 && used + wide > room + 0.01f) finishLine();
    line.push_back({&child, {wide, child.HeightWanted(wide).preferred}});
    used += wide + _style.spacing.x;
  });
  // The last line is still waiting, as the loop places a line only when the next one begins.
  finishLine();
}

Row::~Row() = default;

Column::~Column() = default;

}  // namespace ui
