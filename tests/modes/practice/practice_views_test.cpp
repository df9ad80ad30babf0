#include "modes/practice/practice_views.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"

namespace modes {
namespace {

struct PracticeViewsTest : core::EngineTest {
  ui::Driver t;
};

TEST_F(PracticeViewsTest, ScoresCountUpFromTheOneBefore) {
  auto& view = PracticeTimeTrialView::Create(ui::Canvas::Create("Match").GetTransform());
  const auto shown = [&] { return std::stoi(t.Read("PracticeTimeTrialView/score")); };
  view.SetupScore(100);
  t.Step(0.3);
  EXPECT_GT(shown(), 10);
  EXPECT_LT(shown(), 90);
  view.SetupScore(200);
  t.Step(0);
  EXPECT_GE(shown(), 100);
  t.Step(1);
  EXPECT_EQ(shown(), 200);
}

TEST_F(PracticeViewsTest, TheEndLeadsHome) {
  int home = 0;
  const auto end = core::Make<PracticeEndViewController>(7, 12);
  const core::Connection closing = end->Closed.Add([&] { ++home; });
  end->PresentImplementation();
  EXPECT_EQ(t.Read("PracticeEndView/score"), "7");
  EXPECT_EQ(t.Read("PracticeEndView/best"), "practice_end_highscore");
  t.Click("PracticeEndView/home");
  EXPECT_EQ(home, 1);
}

}  // namespace
}  // namespace modes
