/*
 * Lays out rectangles in a panel of 400 by 600 and compares their places with sums done by hand.
 * Changes to sizes, hints, texts and children show when a rectangle is next read; some tests step
 * a frame to see that nothing moves afterwards, or to let tweens and canvases advance. The tests
 * cover rows, columns, grids and flows, then parents, pivots and mirroring, and last the size of
 * the canvas itself.
 */
#include "engine/ui/layout.h"

#include "engine/core/engine_test.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"

namespace ui {
namespace {

using core::Rect;
using core::Vector2;
using core::Vector3;

struct LayoutTest : core::EngineTest {
  Canvas& canvas = Canvas::Create("canvas");
  RectTransform& panel = RectTransform::Create("panel", &canvas.GetTransform());

  LayoutTest() { panel.SetSize({400, 600}); }

  RectTransform& Child(Vector2 size, const SizeHints& hints = {}, RectTransform* parent = nullptr) {
    RectTransform& rect = RectTransform::Create("child", parent ? parent : &panel);
    rect.SetSize(size);
    rect.SetHints(hints);
    return rect;
  }
  // Returns the rectangle's position in its parent, from the upper left, and its size: "x,y WxH".
  static std::string PlaceOf(const RectTransform& rect) {
    // World heights grow upwards, so the distance from the top is the difference of the two upper
    // edges.
    const core::Rect room = rect.WorldRect(), all = RectTransform::Of(rect.Parent())->WorldRect();
    return std::to_string(std::lround(room.x - all.x)) + "," +
           std::to_string(std::lround(all.YMax() - room.YMax())) + " " +
           std::to_string(std::lround(room.width)) + "x" + std::to_string(std::lround(room.height));
  }
};

TEST_F(LayoutTest, RowsShareWhatIsLeftAndWhatIsMissing) {
  // Of 400, the padding takes 40 and the gaps 20, which leaves 340. The children want 100 + 50 +
  // 80 = 230, and the flexible name gets the other 110: 160. The price starts at 20 + 100 + 10 +
  // 160 + 10 = 300.
  panel.GetObject().Add<Row>(StackStyle{.spacing = 10, .padding = Padding::All(20), .across = 1});
  RectTransform& icon = Child({100, 80});
  RectTransform& name = Child({50, 60}, {.flexible = {1, -1}});
  RectTransform& price = Child({80, 90}, {.least = {40, -1}, .shrinksFirst = true});
  EXPECT_EQ(PlaceOf(icon), "20,20 100x80");
  EXPECT_EQ(PlaceOf(name), "130,20 160x60");
  EXPECT_EQ(PlaceOf(price), "300,20 80x90");
  // Now 200 remain for the wanted 230. The price shrinks first and loses the missing 30, from 80
  // to 50, which is still above its least width of 40. The name is back at its own 50.
  panel.SetSize({260, 600});  // 20 too narrow, so the name gives way
  EXPECT_EQ(PlaceOf(name), "130,20 50x60");
  EXPECT_EQ(PlaceOf(price), "190,20 50x90");
}

TEST_F(LayoutTest, ColumnsGrowWithTheirTextsAndLeaveOutWhatIsSwitchedOffOrDestroyed) {
  panel.GetObject().Add<Column>(StackStyle{.spacing = 10, .stretch = true});
  panel.FitContent(false, true);
  RectTransform& words = Child({0, 0});
  Text& text = words.GetObject().Add<Text>();
  text.SetWrap(TextStyle::Wrap::Early);
  text.SetText("one line");
  RectTransform& first = Child({10, 100});
  RectTransform& second = Child({10, 200});
  const float line = std::ceil(text.Measure(400).y);
  // 320 is 10 + 100 + 10 + 200: two gaps and the two plain children.
  EXPECT_FLOAT_EQ(panel.Size().y, line + 320);
  text.SetText("as many words as will never fit into one line of such a narrow panel, however small");
  const float lines = std::ceil(text.Measure(400).y);
  EXPECT_GT(lines, line * 1.9f);
  EXPECT_FLOAT_EQ(panel.Size().y, lines + 320);
  first.GetObject().SetActive(false);
  // The hidden child takes its gap along: 10 + 200 are left besides the text.
  EXPECT_FLOAT_EQ(panel.Size().y, lines + 210);
  EXPECT_FLOAT_EQ(second.WorldRect().YMax(), panel.WorldRect().YMax() - lines - 10);
  second.GetObject().Destroy();  // still there until the frame ends, but it takes no space
  EXPECT_FLOAT_EQ(panel.Size().y, lines);
}

TEST_F(LayoutTest, AColumnMayScaleWithItsWidth) {
  panel.SetSize({240, 100});
  // The content wants 100 + 2 * 10 = 120 in width and gets 240, so everything doubles, padding and
  // gaps included. The narrow child stands at (240 - 100) / 2 = 70 and 20 + 80 + 20 = 120, and the
  // height is 2 * (10 + 40 + 10 + 30 + 10) = 200.
  panel.GetObject().Add<Column>(StackStyle{.spacing = 10, .padding = Padding::All(10), .scales = true});
  panel.FitContent(false, true);
  RectTransform& wide = Child({100, 40});
  RectTransform& narrow = Child({50, 30});
  // A pivot in the corner, unlike the other child's, mustn't change where the column puts the
  // rectangle.
  narrow.SetPivot({0, 1});
  // Going to half the width and back a second time shows that scales don't pile up.
  for (int i = 0; i < 2; ++i) {  // scaled to twice their size
    EXPECT_EQ(PlaceOf(wide), "20,20 200x80");
    EXPECT_EQ(PlaceOf(narrow), "70,120 100x60");
    EXPECT_FLOAT_EQ(panel.Size().y, 200);
    panel.SetSize({120, 0});
    EXPECT_EQ(PlaceOf(narrow), "35,60 50x30");
    panel.SetSize({240, 0});
  }
}

TEST_F(LayoutTest, ATextGrowsToItsMostAndWrapsThen) {
  Text& text = panel.GetObject().Add<Text>();
  text.SetWrap(TextStyle::Wrap::Early);
  panel.FitContent(true, true);
  // Limits the width alone; -1 leaves the height free.
  panel.SetHints({.most = {300, -1}});
  text.SetText("few");
  const core::Vector2 few = panel.Size();
  EXPECT_LT(few.x, 300);
  text.SetText("many more words than go into a line");
  EXPECT_FLOAT_EQ(panel.Size().x, 300);
  EXPECT_GT(panel.Size().y, few.y * 1.9f);
  // The limit of the height wins over what the wrapped text needs.
  panel.SetHints({.most = {300, 50}});
  EXPECT_FLOAT_EQ(panel.Size().y, 50);
}

TEST_F(LayoutTest, ANewLayoutMovesTheSlotAndLeavesATweenAlone) {
  panel.GetObject().Add<Column>(StackStyle{.align = 0});
  RectTransform& first = Child({100, 100});
  RectTransform& second = Child({100, 100});
  core::Frame::Step();
  const Vector3 slot = second.LocalPosition();
  // The panel's upper edge is at 300. The first child takes 100, and the second one's middle is 50
  // further down: 150.
  EXPECT_EQ(slot, Vector3(0, 150, 0));
  // The tween moves the offset from the slot, while the layout owns the slot itself. The two can
  // therefore change at the same time.
  core::Ref<core::Tween> tween = &core::TweenLocalPosition(second, slot + Vector3{60, 0, 0}, 0.5f);
  core::Frame::Step(0.1, 3);
  EXPECT_GT(second.Offset().x, 10);
  first.SetSize({100, 140});
  const Vector2 offset = second.Offset();
  // A frame of no length lays out anew but doesn't advance the tween, so the offset to the side
  // must be the same as before.
  core::Frame::Step(0);
  // The first child is now 140 high, which moves the slot to 300 - 140 - 50 = 110.
  EXPECT_FLOAT_EQ(second.LocalPosition().y, 110 + second.Offset().y);
  EXPECT_FLOAT_EQ(second.Offset().x, offset.x);
  EXPECT_TRUE(tween);
}

TEST_F(LayoutTest, MovingScalingAndFadingNeverLayOutAgain) {
  struct Counting : Layout {
    // Mutable, because Arrange is const.
    mutable int times = 0;
    LayoutSize WidthWanted(const RectTransform&) const override { return {}; }
    LayoutSize HeightWanted(const RectTransform&, float) const override { return {}; }
    void Arrange(RectTransform&) const override { ++times; }
  };
  const Counting& layout = panel.GetObject().Add<Counting>();
  RectTransform& child = Child({10, 10});
  core::Frame::Step();
  // Taken after a first frame, so the initial layout doesn't count.
  const int before = layout.times;
  child.SetLocalPosition({5, 5, 0});
  child.SetLocalScale({2, 2, 1});
  child.SetOffset({50, 0});
  panel.SetLocalPosition({9, 9, 0});
  core::Frame::Step();
  EXPECT_EQ(layout.times, before);
  // A new size is the counterexample: it must cause exactly one more layout.
  child.SetSize({20, 10});
  core::Frame::Step();
  EXPECT_EQ(layout.times, before + 1);
}

TEST_F(LayoutTest, GridsAndFlowsFillTheirRows) {
  // Columns share 400 - 20 - 2 * 20 = 340, so each is 113.3 wide and the second starts at 10 +
  // 113.3 + 20 = 143.3. The fourth cell is alone in its row, and lastAlign 0.5 puts it in the
  // middle, below the second one.
  Grid& grid = panel.GetObject().Add<Grid>(GridStyle{
      .columns = 3, .cell = {0, 50}, .spacing = {20, 10}, .padding = Padding::All(10), .lastAlign = 0.5f});
  std::vector<RectTransform*> cells;
  for (int i = 0; i < 4; ++i) cells.push_back(&Child({60, 40}));
  EXPECT_EQ(PlaceOf(*cells[1]), "143,10 113x50");
  EXPECT_EQ(PlaceOf(*cells[3]), "143,70 113x50");
  // 10 + 50 + 10 + 50 + 10.
  EXPECT_FLOAT_EQ(panel.HeightWanted(400).preferred, 130);

  panel.GetObject().Remove(grid);
  panel.GetObject().Add<Flow>(FlowStyle{.spacing = {10, 10}});
  // 60 + 10 + 300 = 370 fits into 400. The next child would need 440 and starts a new row at 40 +
  // 10 = 50, so the height is 90.
  cells[1]->SetSize({300, 40});
  EXPECT_EQ(PlaceOf(*cells[1]), "70,0 300x40");
  EXPECT_EQ(PlaceOf(*cells[2]), "0,50 60x40");
  EXPECT_FLOAT_EQ(panel.HeightWanted(400).preferred, 90);
}

TEST_F(LayoutTest, ChangingTheParentKeepsTheWorldPlaceOrTheOffset) {
  RectTransform& other = RectTransform::Create("other", &canvas.GetTransform());
  other.SetSize({100, 100});
  other.SetLocalPosition({300, 0, 0});
  RectTransform& coin = Child({20, 20});
  // Stretched along the parent's lower edge. The new parent is 100 wide instead of 400, so keeping
  // the world place means working out a new size and offset.
  coin.SetAnchors({0, 0}, {1, 0});
  coin.SetOffset({5, 6});
  const Rect before = coin.WorldRect();
  coin.SetParent(&other);
  EXPECT_EQ(coin.WorldRect(), before);
  core::Frame::Step();
  EXPECT_EQ(coin.WorldRect(), before);
  // With false the offset stays and the place follows from it: the anchors lie on the panel's
  // lower edge, 300 below its middle.
  coin.SetParent(&panel, false);
  EXPECT_EQ(coin.LocalPosition(), Vector3(coin.Offset().x, coin.Offset().y - 300, 0));

  other.GetObject().Add<Row>();
  coin.SetSize({20, 20});
  coin.SetParent(&other);  // the layout, not the former place, now says where the coin is
  core::Frame::Step();
  EXPECT_EQ(coin.Position(), Vector3(300, 0, 0));
}

TEST_F(LayoutTest, ThePivotMovesWithoutTheRectangle) {
  // The first pair of anchors stretches the rectangle in height, the second in both directions.
  for (const Vector2 anchor : {Vector2{0, 1}, Vector2{1, 1}}) {
    RectTransform& rect = Child({100, 60});
    rect.SetAnchors({0, 0.5f}, anchor);
    // Moving the pivot must shift the offset by scaled lengths, or the rectangle would jump
    // sideways.
    rect.SetLocalScale({2, 1, 1});
    const std::string before = PlaceOf(rect);
    rect.MovePivot({0, 1});
    EXPECT_EQ(PlaceOf(rect), before);
    // The local rectangle is measured from its pivot, which is now on the left edge.
    EXPECT_EQ(rect.Rect().x, 0);
  }
}

// Anchors, pivots, offsets, rows and lists: each rectangle stands where a mirror would show it.
TEST_F(LayoutTest, WhatIsMirroredIsAMirrorImageOnceAndForAll) {
  panel.SetSize({400, 600});
  RectTransform& badge = Child({60, 40});
  badge.SetAnchors({1, 1}, {1, 1});
  badge.SetPivot({0, 0.5f});
  badge.SetOffset({-70, -20});
  RectTransform& row = Child({300, 100});
  row.SetPivot({0.2f, 0});
  row.SetOffset({-30, 50});
  row.GetObject().Add<Row>(StackStyle{.spacing = 10, .padding = {.left = 25}, .align = 0});
  RectTransform& icon = Child({80, 80}, {}, &row);
  RectTransform& words = Child({120, 50}, {}, &row);
  Text& text = badge.GetObject().Add<Text>();
  text.SetText("I");
  text.SetAlign(Align::Left);
  RectTransform& view = Child({200, 100});
  view.SetOffset({20, -100});
  auto& scroll = view.GetObject().Add<ScrollView>();
  scroll.horizontal = true;
  scroll.vertical = false;
  RectTransform& content = Child({500, 100}, {}, &view);
  scroll.SetContent(content);
  // The content is 500 wide in a view of 200, so 120 lies within the 300 that can be scrolled.
  scroll.SetPosition({120, 0});

  const std::array all{&badge, &row, &icon, &words, &view, &content};
  std::vector<Rect> before;
  for (const RectTransform* rect : all) before.push_back(rect->WorldRect());
  const auto expectMirrored = [&](float axis) {
    for (size_t i = 0; i < all.size(); ++i) {
      SCOPED_TRACE(i);
      // A mirror swaps the edges: the new left edge is the reflection of the old right one. The
      // badge spanned 130 to 190, so about the axis 0 it must span -190 to -130.
      EXPECT_NEAR(all[i]->WorldRect().x, 2 * axis - before[i].XMax(), 0.01f);
      EXPECT_NEAR(all[i]->WorldRect().y, before[i].y, 0.01f);
    }
  };
  panel.SetMirrored(true);
  expectMirrored(0);
  // The text is aligned to the left, which in a mirrored panel means that its line begins further
  // right.
  EXPECT_GT(text.Layout().Lines()[0].left, 0);
  // The scroll position counts from where the content begins, so mirroring doesn't change its
  // value.
  EXPECT_FLOAT_EQ(scroll.Position().x, 120);
  // A position set by code stays as it is. Children that are added later are mirrored, too.
  badge.SetPosition({11, 22, 0});
  // Setting the size once more mustn't mirror the badge a second time.
  panel.SetSize({400, 600});
  EXPECT_EQ(badge.Position(), Vector3(11, 22, 0));
  RectTransform& late = Child({10, 10});
  late.SetOffset({30, 0});
  EXPECT_FLOAT_EQ(late.WorldRect().Center().x, -30);
  RectTransform& picture = Child({100, 100});
  // Takes a subtree out of the mirroring: its child keeps the offset of 30 to the right, while the
  // late child above went to -30.
  picture.SetMirrored(false);
  RectTransform& part = Child({10, 10}, {}, &picture);
  part.SetOffset({30, 0});
  EXPECT_FLOAT_EQ(part.WorldRect().Center().x, 30);

  // Switching back restores the places from before, also for children of the row and the scroll
  // view.
  panel.SetMirrored(false);
  EXPECT_FLOAT_EQ(icon.WorldRect().x, before[2].x);
  EXPECT_FLOAT_EQ(content.WorldRect().x, before[5].x);
}

TEST_F(LayoutTest, CanvasesFollowTheScreen) {
  // The width becomes 1125, and the height follows: 2400 * 1125 / 1080 = 2500. In the next case
  // that would give a height of 1500, so the height becomes 2000 and the width 1536 * 2000 / 2048
  // = 1500.
  EXPECT_EQ(Canvas::LayoutSize(1080, 2400), Vector2(1125, 2500));
  EXPECT_EQ(Canvas::LayoutSize(1536, 2048), Vector2(1500, 2000));
  int changes = 0;
  const core::Connection changed = Canvas::ScreenChanged.Add([&] { ++changes; });
  core::Frame::Step();
  // Starts counting after a first frame, which may report a change of its own.
  changes = 0;
  Canvas& pixels = Canvas::Create("pixels");
  pixels.countsPixels = true;
  render::Screen::SetResolution(1080, 2400);
  Canvas::SetSafeArea(0, 0, 0, 0.1f);
  core::Frame::Step(0.01, 2);
  // The new resolution and the new safe area are reported together, and the second frame reports
  // nothing more.
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(canvas.GetRect().Size(), Vector2(1125, 2500));
  EXPECT_EQ(pixels.GetRect().Size(), Vector2(1080, 2400));
  // The canvas reaches from -1250 to 1250. A tenth of 2500 is cut off at the top: 1250 - 250 =
  // 1000.
  EXPECT_FLOAT_EQ(Canvas::SafeArea().YMax(), 1000);
  // The safe area and the resolution are static, so they are set back for whatever runs next.
  Canvas::SetSafeArea(0, 0, 0, 0);
  render::Screen::SetResolution(1125, 2436);
}

}  // namespace
}  // namespace ui
