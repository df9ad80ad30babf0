/*
 * Turns the log into coloured rows and feeds them to a recycling list. Update rebuilds and
 * measures the rows when the history's count changes, then reloads the list, which asks the
 * delegate methods for sizes and cells by index into _rows.
 */
#include "devtools/menu/log_view.h"

#include "engine/core/scene_object.h"
#include "ui/kit/list_area.h"
#include "ui/theme/widgets.h"

namespace devtools {

constexpr float kGap = 8;

static core::Color ColorOf(logging::Level level) {
  // Relies on the order of the levels: whatever ranks above Error is red too.
  if (level >= logging::Level::Error) return ui::theme::Rgb(0xFF6B6B);
  return level == logging::Level::Warning ? core::Color{1, 0.92156863f, 0.015686275f} : core::Color::White;
}

static ui::theme::Lettering Letters() {
  return ui::theme::Plain(core::Color::White, 30).At(ui::Align::Left).Wrapped();
}

LogView& LogView::Create(core::Transform& parent, const LogHistory& history, const bool& autoScrolls) {
  ui::RectTransform& whole = ui::RectTransform::Create("Lines", &parent);
  whole.Fill();
  auto& view = whole.GetObject().Add<LogView>();
  view._history = &history;
  view._autoScrolls = &autoScrolls;
  view._ruler = &ui::theme::CreateText(whole, "", Letters());
  // The ruler is never drawn. It has the same lettering as the cells, so its wrapped height fits
  // theirs.
  view._ruler->SetEnabled(false);
  view._list = &ui::CreateList(whole, kGap);
  view._list->SetDelegate(&view);
  view._cell = &ui::CreateListCell(*view._list, "line");
  return view;
}

void LogView::Update() {
  if (_history->Count() == _shown) return;
  _shown = _history->Count();
  const float width = _list->GetRect().Size().x;
  _rows.clear();
  for (const ScreenLog& line : _history->Lines()) {
    Row row{"<color=#94b8b8>" + line.time + "</color>: " + line.message, ColorOf(line.level)};
    if (!line.stackTrace.empty()) row.text += "\n" + line.stackTrace;
    _ruler->SetText(row.text);
    row.height = _ruler->Measure(width).y + kGap;
    _rows.push_back(std::move(row));
  }
  // Read through the pointer at each reload, so a change of the switch counts from the next change
  // in the log.
  if (*_autoScrolls)
    _list->Reload(1);
  else
    _list->ReloadInPlace();
}

int LogView::GetNumberOfCells(ui::RecyclingList&) { return int(_rows.size()); }
float LogView::GetCellViewSize(ui::RecyclingList&, int dataIndex) { return _rows[size_t(dataIndex)].height; }

ui::ListCell* LogView::GetCellView(ui::RecyclingList& list, int dataIndex, int) {
  ui::ListCell& cell = list.Take(*_cell);
  // A recycled cell already has its text, and only a fresh one needs it created. Colour and text
  // are set either way, since a recycled cell still carries those of another row.
  if (cell.GetTransform().Children().Count() == 0) ui::theme::CreateText(cell, "", Letters());
  ui::Text& text = ui::theme::CaptionOf(cell);
  const Row& row = _rows[size_t(dataIndex)];
  text.look.fill = row.color;
  text.SetText(row.text);
  return &cell;
}

}  // namespace devtools
