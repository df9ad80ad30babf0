#include "modes/tutorial/sequence_systems.h"

#include <gtest/gtest.h>

#include "match/model/game_state_matcher.h"
#include "match/simulation/match_world.h"
#include "modes/tutorial/onboard_handler.h"

namespace modes {
namespace {

TEST(SequenceSystems, LeadFromStepToStep) {
  match::testing::MatchWorld world(
      {"SequenceSystems"}, 7,
      [](match::SystemRegistry& registry, core::Services&) { RegisterSequenceSystems(registry); });
  match::GameStateContext& state = world.contexts.gameState;
  OnboardHandler handler([](metagame::Tutorials, int32_t, const auto&) {});
  match::GameStateEntity& first = state.CreateEntity();
  match::GameStateEntity& second = state.CreateEntity();
  handler.AddStep(first);
  handler.AddStep(second);
  first.isCurrent(true);
  first.isFinished(true);

  world.Step();
  EXPECT_TRUE(second.isStart()) << "its systems set it up in this pass";
  EXPECT_FALSE(second.isCurrent());
  EXPECT_TRUE(state.GetEntitiesWithStepIndex(0).IsEmpty());
  world.Step();
  EXPECT_TRUE(second.isCurrent());
  EXPECT_FALSE(second.isStart());

  second.isFinished(true);  // this was the last step
  world.Step();
  EXPECT_TRUE(state.GetEntitiesWithStepIndex(1).IsEmpty());
}

TEST(OnboardHandler, ThePointsFinishTheStrongStrokesThatAreLeftOut) {
  std::vector<int32_t> done;
  OnboardHandler::Taken answer;
  OnboardHandler handler([&](metagame::Tutorials, int32_t step, const OnboardHandler::Taken& taken) {
    done.push_back(step);
    answer = taken;
  });
  int taken = 0;
  const auto count = [&] { ++taken; };
  const auto take = [&] {
    const OnboardHandler::Taken last = answer;  // a copy, as the call may replace `answer`
    last();
  };
  handler.FinishPointsPractice(count);
  take();
  EXPECT_EQ(done, std::vector{0});
  EXPECT_EQ(taken, 1);
  handler.DisableStrongShotTutorial();
  handler.FinishPointsPractice(count);
  EXPECT_EQ(done, (std::vector{0, 0})) << "one after the other";
  take();
  EXPECT_EQ(done, (std::vector{0, 0, 1}));
  EXPECT_EQ(taken, 1);
  take();
  EXPECT_EQ(taken, 2);
}

}  // namespace
}  // namespace modes
