#include "engine/core/text.h"
#include "platform/pages/css_layout.h"

namespace platform {

namespace {

constexpr int kMaxColumns = 1000;

struct Cell {
  CssBox* Box;
  int Row, Column, ColumnSpan, RowSpan;
};

int SpanOf(const CssBox& box, std::string_view attribute) {
  return std::clamp(core::ParseNumber<int>(box.GetAttribute(attribute)).value_or(1), 1, kMaxColumns);
}

// Narrows the widest columns until the sum has gone down by `excess`, but none of them below its limit.
void Narrow(std::vector<float>& widths, const std::vector<float>& limits, float excess) {
  constexpr float kRounding = 0.01f;
  while (excess > kRounding) {
    float widest = 0, next = 0;
    for (size_t i = 0; i < widths.size(); ++i)
      if (widths[i] - limits[i] > kRounding) widest = std::max(widest, widths[i]);
    std::vector<size_t> open;
    for (size_t i = 0; i < widths.size(); ++i) {
      if (widths[i] - limits[i] <= kRounding) continue;
      const bool isWidest = widths[i] > widest - kRounding;
      if (isWidest) open.push_back(i);
      next = std::max(next, isWidest ? limits[i] : widths[i]);
    }
    if (open.empty()) return;
    const float step = std::min(widest - next, excess / float(open.size()));
    for (const size_t i : open) widths[i] -= step;
    excess -= step * float(open.size());
  }
}

float SumOf(const std::vector<float>& widths) { return std::accumulate(widths.begin(), widths.end(), 0.f); }

}  // namespace

// One layout of one table.
class CssLayoutEngineTable {
 public:
  CssLayoutEngineTable(CssLayoutEngine& engine, CssBox& table)
      : _engine(engine), _table(table), _layout(*table.Layout), _spacing(engine.CellSpacing(table)) {}

  void PerformLayout() {
    SortRows();
    PlaceInGrid();
    _layout.Padding = {};
    FindColumnWidths();
    LayOutCells();
  }

 private:
  void SortRows() {
    std::vector<CssBox*> header, body, footer;
    bool hasHeader = false, hasFooter = false;
    const auto addRows = [](std::vector<CssBox*>& rows, const CssBox& group) {
      for (const auto& row : group.Boxes())
        if (row->Display == "table-row") rows.push_back(row.get());
    };
    for (const auto& child : _table.Boxes()) {
      if (child->Display == "table-row") {
        body.push_back(child.get());
      } else if (child->Display == "table-header-group" && !std::exchange(hasHeader, true)) {
        addRows(header, *child);
      } else if (child->Display == "table-footer-group" && !std::exchange(hasFooter, true)) {
        addRows(footer, *child);
      } else if (child->Display == "table-row-group" || child->Display.ends_with("er-group")) {
        addRows(body, *child);
      } else if (child->Display == "table-caption") {
        _captions.push_back(child.get());
      } else if (child->Display == "table-column") {
        AddColumns(*child);
      } else if (child->Display == "table-column-group") {
        for (const auto& column : child->Boxes()) AddColumns(*column);
        if (child->Boxes().empty()) AddColumns(*child);
      }
    }
    for (const auto* rows : {&header, &body, &footer}) _rows.insert(_rows.end(), rows->begin(), rows->end());
  }
  void AddColumns(const CssBox& column) {
    for (int i = SpanOf(column, "span"); i > 0 && _columns.size() < kMaxColumns; --i)
      _columns.push_back(&column);
  }

  // Cells that span several rows also occupy their columns in the rows below.
  void PlaceInGrid() {
    std::vector<int> takenUntil;  // by column: the first row that is free again
    for (int row = 0; row < int(_rows.size()); ++row) {
      int column = 0;
      for (const auto& box : _rows[size_t(row)]->Boxes()) {
        if (box->Display != "table-cell") continue;
        while (column < int(takenUntil.size()) && takenUntil[size_t(column)] > row) ++column;
        if (column >= kMaxColumns) break;
        const int span = std::min(SpanOf(*box, "colspan"), kMaxColumns - column);
        const int rowSpan = std::min(SpanOf(*box, "rowspan"), int(_rows.size()) - row);
        _cells.push_back({box.get(), row, column, span, rowSpan});
        takenUntil.resize(std::max(takenUntil.size(), size_t(column + span)));
        std::fill_n(takenUntil.begin() + column, span, row + rowSpan);
        column += span;
      }
    }
    _widths.assign(std::max(takenUntil.size(), _columns.size()), NAN);
  }

  float Gaps() const {
    return _spacing.x * float(_widths.size() + 1) + _layout.Border.Left + _layout.Border.Right;
  }

  void FindColumnWidths() {
    const float around = _table.ParentBox()->Layout->ClientWidth();
    const bool isGiven = CssLength(_table.Width).Number > 0;
    const float most = CssLength(_table.MaxWidth).Number > 0 ? _engine.Length(_table.MaxWidth, around, _table)
                                                             : std::numeric_limits<float>::max();
    const float wanted = isGiven ? _engine.Length(_table.Width, around, _table)
                                 : around - _layout.Margin.Left - _layout.Margin.Right;
    const float available = std::min(wanted, most) - Gaps();
    FindContentWidths();
    TakeGivenWidths(available);
    isGiven ? Fill(available) : Grow(available);
    for (size_t i = 0; i < _widths.size(); ++i) _widths[i] = std::max(_widths[i], _least[i]);
    Narrow(_widths, _least, SumOf(_widths) - available);
    // Columns get less than their content needs only if the table has a `max-width`.
    Narrow(_widths, std::vector<float>(_widths.size()), SumOf(_widths) + Gaps() - most);
  }

  void TakeGivenWidths(float available) {
    for (size_t i = 0; i < _columns.size(); ++i) {
      const CssLength width(_columns[i]->Width);
      if (width.Number > 0 &&
          (width.IsPercentage || width.Unit == CssUnit::Pixels || width.Unit == CssUnit::None))
        _widths[i] = std::min(available, float(width.IsPercentage ? width.Number * available : width.Number));
    }
    if (!_columns.empty()) return;
    for (const Cell& cell : _cells) {
      const float width =
          std::min(available, _engine.Length(cell.Box->Width, available, *cell.Box)) / float(cell.ColumnSpan);
      for (int i = cell.Column; width > 0 && i < cell.Column + cell.ColumnSpan; ++i)
        _widths[size_t(i)] = std::isnan(_widths[size_t(i)]) ? width : std::max(_widths[size_t(i)], width);
    }
  }

  void FindContentWidths() {
    _least.assign(_widths.size(), 0);
    _most.assign(_widths.size(), 0);
    for (const Cell& cell : _cells) {
      const auto content = _engine.GetMinMaxWidth(*cell.Box);
      for (int i = cell.Column; i < cell.Column + cell.ColumnSpan; ++i) {
        _least[size_t(i)] = std::max(_least[size_t(i)], content.Least / float(cell.ColumnSpan));
        _most[size_t(i)] = std::max(_most[size_t(i)], content.Most / float(cell.ColumnSpan));
      }
    }
  }

  // Makes columns as wide as their content wants, as far as there is room.
  void Grow(float available) {
    for (size_t i = 0; i < _widths.size(); ++i)
      if (std::isnan(_widths[i])) _widths[i] = _least[i];
    float occupied = SumOf(_widths);
    for (size_t i = 0; i < _widths.size(); ++i) {
      const float width =
          std::min(_widths[i] + std::max(0.f, available - occupied) / float(_widths.size() - i), _most[i]);
      if (width <= _widths[i]) continue;
      occupied += width - _widths[i];
      _widths[i] = width;
    }
  }

  // Fills the table's width: columns without a width share what the others leave.
  void Fill(float available) {
    std::vector<size_t> open;
    float occupied = 0;
    for (size_t i = 0; i < _widths.size(); ++i) {
      if (std::isnan(_widths[i]))
        open.push_back(i);
      else
        occupied += _widths[i];
    }
    const std::vector<size_t> shared = open;
    // Columns that need less than their share leave more to the others.
    std::ranges::sort(open, std::greater(), [&](size_t i) { return _most[i]; });
    for (; !open.empty() && _most[open.back()] < (available - occupied) / float(open.size()); open.pop_back())
      occupied += _widths[open.back()] = _most[open.back()];
    for (const size_t i : open) _widths[i] = std::max(0.f, available - occupied) / float(open.size());
    const float rest = available - SumOf(_widths);
    if (rest <= 0) return;
    for (const size_t i : shared) _widths[i] += rest / float(shared.size());
    if (const float sum = SumOf(_widths); shared.empty() && sum > 0)
      for (float& width : _widths) width += rest * width / sum;
  }

  // Captions stand above the table, outside of its borders.
  void LayOutCaptions(float width) {
    for (CssBox* const caption : _captions) {
      CssBoxLayout& layout = *caption->Layout;
      layout.Location = _layout.Location;
      layout.Size = {width, 0};
      _engine.ResolveSides(*caption);
      _engine.LayOut(*caption);
      _layout.Location.y = layout.Bottom();
    }
  }

  void LayOutCells() {
    const float width = SumOf(_widths) + Gaps(), free = _layout.Size.x - width;
    if (free > 0 && (_table.TextAlign == "center" || _table.TextAlign == "right"))
      _layout.Location.x += _table.TextAlign == "center" ? free / 2 : free;
    LayOutCaptions(width);
    // Collapsed borders begin before the table, but never outside the page.
    std::vector<float> lefts{std::max(0.f, _layout.Location.x + _layout.Border.Left + _spacing.x)};
    for (const float column : _widths) lefts.push_back(lefts.back() + column + _spacing.x);

    const bool staysWhole = _table.PageBreakInside == "avoid";
    const bool breaksWords = std::exchange(_engine._breaksPages, _engine._breaksPages && !staysWhole);
    std::vector<float> bottoms(_rows.size());
    float top = std::max(0.f, _layout.ClientTop() + _spacing.y);
    auto next = _cells.begin();
    for (int row = 0; row < int(_rows.size()); ++row) {
      for (; next != _cells.end() && next->Row == row; ++next) {
        CssBoxLayout& cell = *next->Box->Layout;
        const size_t first = size_t(next->Column), end = first + size_t(next->ColumnSpan);
        cell.Location = {lefts[first], top};
        cell.Size = {lefts[end] - lefts[first] - _spacing.x, 0};
        _engine.ResolveSides(*next->Box);
        _engine.LayOut(*next->Box);
        float& bottom = bottoms[size_t(row + next->RowSpan - 1)];
        bottom = std::max(bottom, cell.Bottom());
      }
      float& bottom = bottoms[size_t(row)];
      if (const float way = staysWhole ? _engine.DistanceToNextPage(top, bottom) : 0; way > 0) {
        MoveBox(*_rows[size_t(row)], {0, way});
        bottom += way;
      }
      top = (bottom = std::max(bottom, top)) + _spacing.y;
    }
    _engine._breaksPages = breaksWords;
    for (const Cell& cell : _cells) AlignCell(*cell.Box, bottoms[size_t(cell.Row + cell.RowSpan - 1)]);
    _layout.Size.x = width;
    _layout.SetBottom(top + _layout.Border.Bottom);
  }

  static void AlignCell(CssBox& cell, float bottom) {
    const float free = bottom - cell.Layout->Location.y - cell.Layout->ContentHeight;
    cell.Layout->SetBottom(bottom);
    const float way = cell.VerticalAlign == "middle" ? free / 2 : cell.VerticalAlign == "bottom" ? free : 0;
    if (way > 0) MoveContent(cell, {0, way});
  }

  CssLayoutEngine& _engine;
  CssBox& _table;
  CssBoxLayout& _layout;
  const core::Vector2 _spacing;
  std::vector<CssBox*> _captions, _rows;
  std::vector<const CssBox*> _columns;
  std::vector<Cell> _cells;
  std::vector<float> _widths, _least, _most;
};

core::Vector2 CssLayoutEngine::CellSpacing(const CssBox& box) const {
  if (box.BorderCollapse == "collapse") return {-1, -1};
  const auto spacings = CssLength::FindAll(box.BorderSpacing);
  if (spacings.empty()) return {};
  const auto length = [&](std::string_view text) { return Length(std::string(text), 1, box); };
  return {length(spacings[0]), length(spacings[std::min<size_t>(1, spacings.size() - 1)])};
}

void CssLayoutEngine::LayOutTable(CssBox& table) { CssLayoutEngineTable(*this, table).PerformLayout(); }

}  // namespace platform
