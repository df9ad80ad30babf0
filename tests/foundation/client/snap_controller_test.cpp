/*
 * Drags a list of rows by touch and checks that it comes to rest with a row at its edge. The
 * fixture is itself the list's delegate and reports 100 rows of size 100, so a resting position
 * has to be a multiple of 100. IsJumping tells the test when the snapping movement is over.
 */
#include "foundation/client/snap_controller.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"

using namespace foundation;

namespace {

struct SnappingList : core::EngineTest, core::Object, ui::ListDelegate {
  int GetNumberOfCells(ui::RecyclingList&) override { return 100; }
  float GetCellViewSize(ui::RecyclingList&, int) override { return 100; }
  ui::ListCell* GetCellView(ui::RecyclingList&, int, int) override { return nullptr; }
};

}  // namespace

TEST_F(SnappingList, ComesToRestAtARow) {
  ui::Driver t;
  ui::RectTransform& area = ui::RectTransform::Create("List", &ui::Canvas::Create("Menu").GetTransform());
  area.SetSize({500, 300});
  ui::RectTransform::Create("Content", &area);
  area.GetObject().Add<ui::TouchArea>();
  auto& list = area.GetObject().Add<ui::RecyclingList>();
  area.GetObject().Add<SnapController>();
  list.SetDelegate(this);
  list.Reload();

  t.Drag("List", {0, 130}, 2);  // released when the finger hardly moves any more
  t.Step(0.5);
  t.Until([&] { return !list.IsJumping(); });
  // The drag of 130 ends between the rows at 100 and 200, and the nearer one wins.
  EXPECT_NEAR(list.PositionAlong(), 100, 0.1f);

  t.Drag("List", {0, 140}, 0.05);
  t.Step();
  EXPECT_FALSE(list.IsJumping());  // the list glides first,
  t.Click("List");                 // and is stopped between two rows
  t.Until([&] { return !list.IsJumping(); });
  EXPECT_GT(list.PositionAlong(), 200);
  // The remainder is the signed distance to the nearest multiple of 100, so stopping slightly
  // short of a row passes too.
  EXPECT_NEAR(std::remainder(list.PositionAlong(), 100), 0, 0.1f);
}
