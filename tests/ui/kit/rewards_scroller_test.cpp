#include "ui/kit/rewards_scroller.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"

namespace ui {
namespace {

struct Card : core::Behaviour {};
struct RewardsScrollerTest : core::EngineTest {};

TEST_F(RewardsScrollerTest, CardsAreMadeOnceAndLentToTheCellsThatShow) {
  constexpr float cell = 200;
  Canvas& canvas = Canvas::Create("screen");
  RewardsScroller& scroller = RewardsScroller::Create(canvas.GetTransform(), cell);
  std::vector<int> made(200);
  scroller.Setup(200, [&](core::Transform& holder, int index) -> core::Behaviour& {
    ++made[static_cast<size_t>(index)];
    return RectTransform::Create("card " + std::to_string(index), &holder).GetObject().Add<Card>();
  });
  core::Frame::Step();
  const auto fitting = static_cast<size_t>(Canvas::ScreenSize().x / cell);
  for (const float way : {1.f, -1.f})
    for (int i = 0; i < 250; ++i) {
      RecyclingList& list = scroller.GetScroll();
      list.SetPositionAlong(std::clamp(list.PositionAlong() + way * cell, 0.f, list.End().x));
      core::Frame::Step();
      ListCell* first = list.CellAt(list.FirstVisible());
      ASSERT_TRUE(first && first->GetTransform().Children().Count() == 1);
      EXPECT_EQ(first->GetTransform().Children()[0].GetObject().name,
                "card " + std::to_string(list.FirstVisible()));
    }
  EXPECT_EQ(made, std::vector<int>(200, 1));
  EXPECT_LE(scroller.GetScroll().Content()->Children().Count(), fitting + 2);

  scroller.JumpToDataIndex(199);
  EXPECT_EQ(scroller.GetScroll().ShareAlong(), 1);
}

}  // namespace
}  // namespace ui
