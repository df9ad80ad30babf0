#include "ui/kit/paginator_behaviour.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"

namespace ui {
namespace {

struct PaginatorTest : core::EngineTest {};

TEST_F(PaginatorTest, DotsShrinkTowardsBothEnds) {
  auto& paginator = PaginatorBehaviour::Create(Canvas::Create("Screen").GetTransform());
  paginator.SetTotalAmount(10, 0);
  const auto sizes = [&] {  // the dots' sizes in tenths, 0 if hidden
    std::vector<int> all;
    for (const core::Transform& dot : paginator.GetTransform().Children())
      all.push_back(dot.GetObject().IsActiveSelf() ? int(std::lround(dot.LocalScale().x * 10)) : 0);
    return all;
  };
  EXPECT_EQ(sizes(), (std::vector{12, 10, 10, 5, 2, 0, 0, 0, 0, 0}));
  paginator.UpdateCurrentActive(5);
  EXPECT_EQ(sizes(), (std::vector{0, 2, 5, 10, 10, 12, 5, 2, 0, 0}));
  paginator.UpdateCurrentActive(3);
  EXPECT_EQ(sizes(), (std::vector{0, 2, 5, 12, 10, 10, 5, 2, 0, 0}));
  paginator.UpdateCurrentActive(10);  // there is no such page
  EXPECT_EQ(sizes()[3], 12);
  paginator.UpdateCurrentActive(1);
  EXPECT_EQ(sizes(), (std::vector{5, 12, 10, 10, 5, 2, 0, 0, 0, 0}));
}

}  // namespace
}  // namespace ui
