/*
 * Builds its screens in code and passes the player from one to the next. SearchView feeds a
 * recycling list; pressing a row raises Chosen with the row's index, which opens a JoinPopup with
 * the club's name; confirming opens a ClubView and closes the popup. Each screen sits on a canvas
 * object of its own, and leaving it destroys that object.
 */
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout.h"
#include "engine/ui/recycling_list.h"
#include "engine/ui/text.h"

// A small program of two screens and a popup, put together by hand.

namespace ui::clubs {

// The rectangle has its size and place before the component is added, so the component finds them
// when it wakes.
template <class T>
T& Put(core::Transform& parent, std::string name, core::Vector2 size, core::Vector2 at = {}) {
  RectTransform& rect = RectTransform::Create(std::move(name), &parent);
  rect.SetSize(size);
  rect.SetOffset(at);
  return rect.GetObject().Add<T>();
}

inline Button& PutButton(core::Transform& parent, std::string name, std::string_view caption,
                         core::Vector2 at = {}) {
  Image& image = Put<Image>(parent, std::move(name), {400, 140}, at);
  Put<Text>(image.GetTransform(), "caption", {380, 100}).SetText(caption);
  return image.GetObject().Add<Button>();
}

// Needs a Button on its object before it is added, because Awake connects to it.
struct ClubRow : ListCell {
  CLONEABLE(ClubRow)
  core::Event<int> Chosen;
  void Awake() override { GetObject().Get<Button>()->Clicked.Add<&ClubRow::Choose>(this); }
  // Reads the index at the moment of the press, as a recycled cell stands for different rows over
  // time.
  void Choose() { Chosen(DataIndex()); }
};

// Created anew for each visit, and destroyed when the player leaves.
struct ClubView : core::Behaviour {
  void Open(std::string_view name) {
    Put<Text>(GetTransform(), "_title", {1000, 100}, {0, 900}).SetText(name);
    PutButton(GetTransform(), "_backButton", "Back", {0, -900}).Clicked.Add<&ClubView::Leave>(this);
  }
  void Leave() { GetObject().Destroy(); }
};

struct JoinPopup : core::Behaviour {
  std::string club;
  void Open(std::string name) {
    // The name is kept because Join needs it long after Open has returned.
    club = std::move(name);
    Image& backdrop = Put<Image>(GetTransform(), "_backdrop", {});
    backdrop.GetRect().Fill();
    Put<Text>(GetTransform(), "_title", {900, 100}, {0, 300}).SetText("Join " + club + "?");
    PutButton(GetTransform(), "_cancelButton", "No", {-250, 0}).Clicked.Add<&JoinPopup::Close>(this);
    PutButton(GetTransform(), "_confirmButton", "Yes", {250, 0}).Clicked.Add<&JoinPopup::Join>(this);
  }
  void Close() { GetObject().Destroy(); }
  void Join() {
    // ClubView gets a view of this popup's own string, so the popup closes after the new screen
    // has been opened.
    Canvas::Create("ClubView", 1).GetObject().Add<ClubView>().Open(club);
    Close();
  }
};

struct SearchView : core::Behaviour, ListDelegate {
  std::string search;
  RecyclingList* list = nullptr;
  ClubRow* original = nullptr;
  // Counts cells that were used for the first time, not rows shown. It stays small while the list
  // recycles.
  int made = 0;

  // The order matters at the end: Reload asks the delegate for cells, and GetCellView copies them
  // from the original, so both must be set by then.
  void Awake() override {
    Image& field = Put<Image>(GetTransform(), "_searchField", {900, 120}, {0, 1000});
    InputField& input = field.GetObject().Add<InputField>();
    input.text = &Put<Text>(field.GetTransform(), "text", {880, 100});
    input.limit = 8;
    input.SetValue("");
    input.Submitted.Add<&SearchView::Search>(this);

    Image& row = Put<Image>(GetTransform(), "ClubRow", {900, 148});
    row.GetObject().Add<Button>();
    original = &row.GetObject().Add<ClubRow>();
    Put<Text>(row.GetTransform(), "_name", {600, 100});
    // The original is a pattern for the rows and isn't shown itself.
    row.GetObject().SetActive(false);

    RectTransform& area = RectTransform::Create("_list", &GetTransform());
    area.SetSize({900, 1600});
    RectTransform::Create("content", &area);
    area.GetObject().Add<TouchArea>();
    list = &area.GetObject().Add<RecyclingList>();
    list->spacing = 12;
    list->SetDelegate(this);
    list->Reload();
  }
  // Before a search, row 3 is "Club 3"; after a search for "ab" it is "ab Club 3".
  std::string NameOf(int row) const { return search + "Club " + std::to_string(row); }
  void Search(const std::string& words) {
    // The space keeps the search from being empty, so from the first one on the list has 20 rows
    // instead of 500.
    search = words + " ";
    list->Reload();
  }
  void Choose(int row) { Canvas::Create("JoinPopup", 2).GetObject().Add<JoinPopup>().Open(NameOf(row)); }

  int GetNumberOfCells(RecyclingList&) override { return search.empty() ? 500 : 20; }
  // Equals the height of the original row. With the spacing of 12, a row begins every 160 units.
  float GetCellViewSize(RecyclingList&, int) override { return 148; }
  ListCell* GetCellView(RecyclingList& from, int row, int) override {
    ClubRow& cell = from.Take(*original);
    // A recycled cell still has its handler. Adding another would open two popups for one press.
    if (!cell.Chosen.HasHandlers()) {
      ++made;
      cell.Chosen.Add<&SearchView::Choose>(this);
    }
    // Written each time, because a recycled cell still shows the name of its former row.
    cell.GetObject().GetInChildren<Text>()->SetText(NameOf(row));
    return &cell;
  }
};

}  // namespace ui::clubs
