#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/core/frame.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "ui/kit/attribute_displayer.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/rect_centralizer.h"
#include "ui/kit/sticky_scroll.h"
#include "ui/kit/text_box_scaler.h"
#include "ui/kit/two_step_purchase.h"
#include "ui/kit/uniform_font_scaler.h"
#include "ui/theme/widgets.h"

namespace ui {
namespace {

TEST(AttributeDisplayer, WritesValuesAsPlayersReadThem) {
  const struct {
    const AttributeDisplayer& displayer;
    float value;
    const char* text;
    int64_t whole;
    const char* wholeText;
  } cases[] = {
      {SpeedDisplayFormatter, 87.6f, "88", 88, "88"},
      {DistanceDisplayFormatter, 2.5f, "2.50m", 5, "5.00m"},
      {MillisecondsDisplayFormatter, 0.25f, "250 ms", 2, "2000 ms"},
      {FloatDisplayFormatter, 3.25f, "3.3", 3, "3.0"},
      {IntegerDisplayFormatter, -7.9f, "-7", 7, "7"},
      {IntegerThousandSeparatorFormatter, 1234567.6f, "1,234,568", 1234567, "1,234,567"},
      {IntegerThousandSpaceSeparatorFormatter, 1234567, "1 234 567", 1234567, "1 234 567"},
      {IntegerThousandSpaceSeparatorFormatter, 12, "12", 1234, "1 234"},
      {PercentageDisplayFormatter, 0.256f, "25%", 3, "300%"},
      {PlusDisplayFormatter, 5.7f, "+5", -3, "+-3"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(c.displayer.GetDisplayFormatted(c.value), c.text);
    EXPECT_EQ(c.displayer.GetDisplayFormattedForBigInt(c.whole), c.wholeText);
  }
}

struct SmallWidgetsTest : core::EngineTest {
  Canvas& canvas = Canvas::Create("canvas");
};

TEST_F(SmallWidgetsTest, PagesStandInTheMiddleOfWideWindowsAndFillNarrowOnes) {
  RectTransform& window = RectTransform::Create("Window", &canvas.GetTransform());
  window.SetSize({3550, 2000});
  RectTransform& row = RectTransform::Create("Row", &theme::CreatePageRoom(window));
  row.Fill(40, 0, 40, 0);
  const core::Connection resized = row.Resized.Add([&] { EXPECT_GT(row.Size().x, 0); });
  for (const auto& [width, rowWidth] : {std::pair(3550.f, 1420.f), {1125.f, 1045.f}, {3000.f, 1420.f}}) {
    window.SetSize({width, 2000});
    EXPECT_EQ(row.Size(), core::Vector2(rowWidth, 2000));
    EXPECT_EQ(row.WorldRect().Center().x, 0);
  }
}

TEST_F(SmallWidgetsTest, OnceTooWideATargetStaysCentred) {
  RectTransform &bounds = RectTransform::Create("Bounds", &canvas.GetTransform()),
                &target = RectTransform::Create("Target", &bounds);
  bounds.SetSize({200, 50});
  target.SetSize({80, 20});
  target.SetOffset({50, 10});
  auto& centralizer = bounds.GetObject().Add<RectCentralizer>();
  centralizer.Bounds = &bounds;
  centralizer.Target = &target;
  for (const auto& [width, place] : {std::pair(80.f, 50.f), {120.f, 0.f}, {40.f, 0.f}}) {
    target.SetSize({width, 20});
    core::Frame::Step(0.1, 2);
    EXPECT_FLOAT_EQ(target.Offset().x, place) << width;
    EXPECT_FLOAT_EQ(target.Offset().y, 10);
  }
}

// The first button disappears with its effect, if it has one. The second appears at once.
TEST_F(SmallWidgetsTest, AButtonGivesWayToTheOneThatConfirms) {
  for (const bool hasEffect : {false, true}) {
    RectTransform &buttons = RectTransform::Create("Buttons", &canvas.GetTransform()),
                  &first = RectTransform::Create("First", &buttons),
                  &second = RectTransform::Create("Second", &buttons);
    buttons.GetObject().SetActive(false);
    auto& steps = buttons.GetObject().Add<TwoStepPurchaseViewController>();
    steps.FirstButton = &first;
    steps.ConfirmationButton = &second;
    if (hasEffect) {
      auto& effect = buttons.GetObject().Add<FxActionPlayer>();
      effect.AddAction({std::make_shared<FxScaleEffect>(), &first.GetObject(), 0.5});
      steps.OutTransition = &effect;
    }
    buttons.GetObject().SetActive(true);
    EXPECT_FALSE(second.GetObject().IsActive());
    steps.ShowConfirmationButton();
    EXPECT_TRUE(second.GetObject().IsActive());
    EXPECT_EQ(first.GetObject().IsActive(), hasEffect);
    core::Frame::Step(0.05, 20);
    EXPECT_FALSE(first.GetObject().IsActive());
  }
}

TEST_F(SmallWidgetsTest, TextsOfAGroupAreAsSmallAsTheOneThatShrank) {
  std::vector<core::Ref<Text>> texts;
  for (const char* words : {"OK", "A rather long caption"}) {
    RectTransform& rect = RectTransform::Create(words, &canvas.GetTransform());
    rect.SetSize({400, 80});
    texts.push_back(&rect.GetObject().Add<Text>());
    texts.back()->SetText(words);
    texts.back()->SetSize(50);
  }
  const float scale = texts[1]->Layout().Scale();
  ASSERT_LT(scale, 1);
  auto& scaler = canvas.GetObject().Add<UniformFontScaler>();
  scaler.SetTargets(texts);
  core::Frame::Step();
  EXPECT_EQ(texts[0]->Style().size, 50 * scale);
  EXPECT_EQ(texts[1]->Style().size, 50 * scale);

  texts[1]->SetText("Go");
  scaler.SetEnabled(false);
  scaler.SetEnabled(true);
  core::Frame::Step();
  EXPECT_EQ(texts[0]->Style().size, 50);
}

TEST_F(SmallWidgetsTest, AScaledTextTakesUpWhatItIsSeenIn) {
  RectTransform& row = RectTransform::Create("row", &canvas.GetTransform());
  row.GetObject().Add<Row>();
  row.FitContent(true, true);
  Text& text = RectTransform::Create("text", &row).GetObject().Add<Text>();
  text.SetSize(40);
  text.SetAlign(Align::Left);
  text.SetText("half as large");
  const core::Vector2 whole = text.Measure();
  auto& scaler = text.GetObject().Add<TextBoxScaler>();
  scaler.TargetFontSize = 20;
  core::Frame::Step();
  EXPECT_EQ(row.Size(), whole / 2);
  EXPECT_EQ(text.Layout().Scale(), 1);  // although there is little room

  Quad letter{{{{row.Size().x / -2, 0}, {row.Size().x / -2 + 40, 0}, {}, {}}}, {}};
  scaler.ModifyMesh({&letter, 1});
  EXPECT_EQ(letter.corners[0].x, row.Size().x / -2);  // the left edge stays in place
  EXPECT_EQ(letter.corners[1].x, row.Size().x / -2 + 20);
  scaler.SetEnabled(false);
  EXPECT_GT(row.Size().x, whole.x - 1);
}

struct Rows : core::Object, ListDelegate {
  explicit Rows(int count, float size) : count(count), size(size) {}
  int GetNumberOfCells(RecyclingList&) override { return count; }
  float GetCellViewSize(RecyclingList&, int) override { return size; }
  ListCell* GetCellView(RecyclingList&, int, int) override { return nullptr; }
  int count;
  float size;
};

TEST_F(SmallWidgetsTest, AStickyListFollowsRowByRow) {
  const auto makeList = [&](Rows& rows) -> RecyclingList& {
    RectTransform& rect = RectTransform::Create("list", &canvas.GetTransform());
    rect.SetSize({100, 50});
    RectTransform::Create("content", &rect);
    auto& list = rect.GetObject().Add<RecyclingList>();
    list.elastic = false;
    list.SetDelegate(&rows);
    list.Reload();
    return list;
  };
  const auto few = core::Make<Rows>(4, 50), many = core::Make<Rows>(100, 50);
  RecyclingList &follower = makeList(*few), &leader = makeList(*many);
  auto& sticky = follower.GetObject().Add<StickyScroll>();
  sticky.TargetScroller = &leader;
  sticky.Intervals = {100, 200, 300, 1000};
  for (const auto& [leading, following] : {std::pair(0.f, 0.f), {75, 25}, {125, 50}, {175, 75}, {400, 150}}) {
    leader.SetPositionAlong(leading);
    core::Frame::Step();
    EXPECT_EQ(follower.PositionAlong(), following) << leading;
  }
  sticky.Intervals.pop_back();
  leader.SetPositionAlong(0);
  core::Frame::Step();
  EXPECT_EQ(follower.PositionAlong(), 150);
}

}  // namespace
}  // namespace ui
