/*
 * Declares the view that stands between a log history and a recycling list. _rows is what they
 * share: Update fills it, and the delegate methods answer from it.
 */
#pragma once

#include "devtools/menu/screen_log.h"
#include "engine/ui/recycling_list.h"
#include "engine/ui/text.h"

namespace devtools {

// The log as a list, errors red and warnings yellow.
class LogView : public core::Behaviour, public ui::ListDelegate {
 public:
  static LogView& Create(core::Transform& parent, const LogHistory& history, const bool& autoScrolls);

  int GetNumberOfCells(ui::RecyclingList& list) override;
  float GetCellViewSize(ui::RecyclingList& list, int dataIndex) override;
  ui::ListCell* GetCellView(ui::RecyclingList& list, int dataIndex, int cellIndex) override;

 protected:
  void Update() override;

 private:
  struct Row {
    std::string text;
    core::Color color;
    float height = 0;
  };

  // Both pointers borrow what Create was given, so the history and the flag must outlive the view.
  const LogHistory* _history = nullptr;
  const bool* _autoScrolls = nullptr;
  // No count equals -1, so the first Update fills the list.
  int64_t _shown = -1;
  std::vector<Row> _rows;
  core::Ref<ui::RecyclingList> _list;
  core::Ref<ui::ListCell> _cell;
  core::Ref<ui::Text> _ruler;  // measures rows
};

}  // namespace devtools
