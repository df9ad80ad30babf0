#pragma once

#include "engine/ui/scroll_view.h"

namespace ui {

// A cell of a recycling list. It is reused for one row after another.
class ListCell : public core::Behaviour {
 public:
  CLONEABLE(ListCell)
  int DataIndex() const { return _dataIndex; }
  bool IsShown() const { return _isShown; }
  virtual void Refresh() {}  // called by RecyclingList::Refresh

 private:
  friend class RecyclingList;
  int _dataIndex = -1;
  bool _isShown = false;
  core::Life _original;
};

class RecyclingList;

// Says what a list shows.
class ListDelegate {
 public:
  virtual int GetNumberOfCells(RecyclingList& list) = 0;
  virtual float GetCellViewSize(RecyclingList& list, int dataIndex) = 0;  // along the list; 0 is allowed
  // Returns a cell from list.Take, filled in. Null leaves the row empty. `cellIndex` counts visible cells.
  virtual ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) = 0;

 protected:
  ~ListDelegate() = default;
};

// Only visible rows have cells. Those that scroll out of view are parked, then used for other rows.
class RecyclingList : public ScrollView {
 public:
  CLONEABLE(RecyclingList)
  RecyclingList() = default;
  RecyclingList(const RecyclingList& other)
      : ScrollView(other),
        spacing(other.spacing),
        insetStart(other.insetStart),
        insetEnd(other.insetEnd),
        snapping(other.snapping) {}

  // Set before loading.
  float spacing = 0, insetStart = 0, insetEnd = 0;
  struct Snapping {  // lets the list come to rest only at a row
    bool on = false;
    float below = 300;                           // snaps once the list is slower, in units a second
    float listOffset = 0.5f, cellOffset = 0.5f;  // as in JumpOptions
    float seconds = 0.3f;
  } snapping;

  // Must be a core::Object. Call Reload afterwards, to load its rows.
  void SetDelegate(ListDelegate* delegate) { _delegate = delegate; }

  // Reloads everything. `share` is where the list is then: 0 at the start, 1 at the end.
  void Reload(float share = 0);
  void ReloadInPlace() { Reload(ShareAlong()); }
  void RemeasureRows();  // call if only row sizes have changed; visible rows stay in place
  void Refresh();        // the visible rows fill themselves in again
  void Clear();          // no rows until the next Reload

  // Returns a parked copy of `original`, or a new one.
  template <std::derived_from<ListCell> T>
  T& Take(const T& original) {
    ListCell* parked = TakeParked(original.GetLife());
    return static_cast<T&>(parked ? *parked : Adopt(core::Instantiate(original, Content()), original));
  }

  int Count() const { return static_cast<int>(_ends.size()); }
  int FirstVisible() const { return _firstVisible; }  // −1 when there is none
  int LastVisible() const { return _lastVisible; }
  ListCell* CellAt(int dataIndex) const;  // null while it doesn't show
  float StartOf(int dataIndex) const;     // from the content's beginning
  float SizeOf(int dataIndex) const;

  float PositionAlong() const { return horizontal ? Position().x : Position().y; }
  void SetPositionAlong(float position) { SetPosition(Along(position)); }
  float ShareAlong() const { return horizontal ? Share().x : Share().y; }

  // Scrolls so that the point `cellOffset` of the row is at the point `listOffset` of the view. Both go from
  // 0, the start, to 1, the end.
  struct JumpOptions {
    float listOffset = 0, cellOffset = 0;
    bool withSpacing = true;  // the row's gaps count as part of it
    core::Ease ease = core::Ease::OutQuart;
    float seconds = 0;
  };
  void Jump(int dataIndex, const JumpOptions& way, std::function<void()> done = {});
  void Snap();  // to the row in the middle, as `snapping` says
  bool OnWheel(core::Vector2 notches) override;

  core::Event<ListCell&> CellShown, CellHidden, CellRecycled;  // recycled: about to be parked

 protected:
  void OnEnable() override;
  void PositionChanged() override { Fill(); }
  void Settling() override;

 private:
  core::Vector2 Along(float value) const {
    return horizontal ? core::Vector2{value, 0} : core::Vector2{0, value};
  }
  float PlaceOf(int dataIndex, const JumpOptions& way) const;
  int MiddleRow() const;
  JumpOptions SnappingWay() const {
    return {snapping.listOffset, snapping.cellOffset, false, core::Ease::OutQuad, snapping.seconds};
  }
  float ViewSize() const { return horizontal ? GetRect().Size().x : GetRect().Size().y; }
  int LastShown() const { return _first + static_cast<int>(_shown.size()) - 1; }
  void MeasureRows();
  void Fill();
  void Add(int dataIndex, bool atFront);
  void Park(const core::Ref<ListCell>& cell);
  void ParkAll();
  void Place(ListCell& cell);
  void PlaceAll();
  ListCell* TakeParked(core::Life original);
  ListCell& Adopt(ListCell& cell, const ListCell& original);

  core::Ref<ListDelegate> _delegate;
  std::vector<float> _ends;                 // of each row, from the content's beginning
  std::vector<core::Ref<ListCell>> _shown;  // cells of the rows from _first on
  std::vector<core::Ref<ListCell>> _parked;
  int _first = 0;
  int _firstVisible = -1, _lastVisible = -1;  // the visible rows, for which Fill makes cells; −1: none
  bool _isFilling = false, _fillsAgain = false, _listens = false;
  double _wheelTime = -1;  // when the mouse's wheel last turned here
};

}  // namespace ui
