/*
 * Lays out numbered cells in a scrolling grid and compares the cells that exist with a written-out
 * list of them. Shelf supplies the item count and names each cell by its index; Shown runs a
 * frame, then reads names and places back. The tests call ReloadData after changing the count or
 * CellSize and before Shown.
 */
#include "ui/kit/collection_view.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"

namespace ui {
namespace {

struct Shelf : core::Object, ICollectionViewDelegate {
  int GetNumberOfItems(CollectionView&) override { return count; }
  void SetupCell(CollectionView&, core::SceneObject& cell, int index) override {
    cell.name = std::to_string(index);
  }
  int count = 10;
};

struct CollectionViewTest : core::EngineTest {
  CollectionViewTest() {
    view.GetScroll().GetRect().SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    view.GetScroll().GetRect().SetSize({1000, 500});
    view.GetScroll().spacing = 0;
    view.Delegate = &shelf;
    view.CellSize = {300, 200};
    view.SetTemplate(RectTransform::Create("cell", &view.GetTransform()).GetObject());
  }
  // Describes each existing item with its centre's distance from the view's left edge and the content's top.
  std::string Shown() {
    core::Frame::Step();
    // Keyed by index, so the text is in item order whatever order the rows are in.
    std::map<int, std::string> cells;
    for (const ListCell* row : view.GetObject().GetAllInChildren<ListCell>())
      for (const core::Transform& cell : row->GetTransform().Children()) {
        if (!cell.GetObject().IsActive()) continue;
        const core::Vector3 at = view.GetScroll().Content()->ToLocal(cell.Position());
        // Local y points up and is negative below the content's top, hence the minus.
        cells[std::stoi(cell.GetObject().name)] =
            cell.GetObject().name + ":" + std::to_string(int(at.x)) + "," + std::to_string(int(-at.y));
      }
    std::string all;
    for (const auto& [index, cell] : cells) all += cell + " ";
    return all;
  }

  Shelf shelf;
  CollectionView& view = CollectionView::Create(Canvas::Create("Screen").GetTransform());
};

TEST_F(CollectionViewTest, OnlyVisibleRowsExist) {
  view.ReloadData();
  // Three cells of 300 fit into 1000, so ten items need four rows of 200.
  EXPECT_EQ(view.HeightOfAll(), 800);
  // The 100 left over makes four gaps of 25: the first centre is 25 + 150 = 175, the next 325
  // further.
  EXPECT_EQ(Shown(),
            "0:175,100 1:500,100 2:825,100 3:175,300 4:500,300 5:825,300 6:175,500 7:500,500 8:825,500 ");
  // The view now spans 300 to 800, so row 0 goes and row 3 appears.
  view.GetScroll().SetPositionAlong(300);
  EXPECT_EQ(Shown(), "3:175,300 4:500,300 5:825,300 6:175,500 7:500,500 8:825,500 9:175,700 ");
}

TEST_F(CollectionViewTest, NewItemsShowWhereItWasScrolledTo) {
  shelf.count = 100;
  view.ReloadData();
  view.GetScroll().SetPositionAlong(2000);
  view.ReloadData();
  // Row 10 begins at 2000, and its first item is 10 * 3 = 30.
  EXPECT_EQ(Shown().substr(0, 3), "30:");
  shelf.count = 1;
  view.ReloadData();
  // A single item makes a single column, which is centred.
  EXPECT_EQ(Shown(), "0:500,100 ");
  shelf.count = 0;
  view.ReloadData();
  EXPECT_EQ(Shown(), "");
}

TEST_F(CollectionViewTest, EvenTooWideACellIsShown) {
  view.CellSize = {3000, 200};
  shelf.count = 2;
  view.ReloadData();
  // There is at least one column, even though 3000 doesn't fit into 1000.
  EXPECT_EQ(Shown(), "0:500,100 1:500,300 ");
}

}  // namespace
}  // namespace ui
