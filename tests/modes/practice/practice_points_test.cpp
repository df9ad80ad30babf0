#include "match/model/components/ground_target_visual_component.h"
#include "match/model/components/practice_points_target_step_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_matcher.h"
#include "match/model/stroke_strength.h"
#include "match/model/timeout_matcher.h"
#include "modes/practice/ball_machine_commands_factory.h"
#include "modes/practice/ground_targets.h"
#include "modes/practice/practice_points_systems.h"
#include "modes/practice/practice_systems.h"
#include "modes/tutorial/coach.h"
#include "modes/tutorial/onboard_handler.h"
#include "presentation/presentation_world.h"

namespace modes {
namespace {

using G = match::GameMatcher;

struct PatientCoach final : ICoach {
  void Say(std::vector<ui::LocalizedString> texts, std::function<void()> next) override {
    said += std::to_string(texts.size());
    understood = std::move(next);
  }
  void ShowGoal(const ui::LocalizedString&, std::function<void()> next) override {
    said += "g";
    understood = std::move(next);
  }
  std::string said;
  std::function<void()> understood;
};

struct PracticePointsTest : core::EngineTest {
  size_t Targets() { return world.contexts.game.GetGroup(G::GroundTargetVisual).Count(); }
  void Understand() { std::exchange(coach->understood, nullptr)(); }

  const std::shared_ptr<PatientCoach> coach = std::make_shared<PatientCoach>();
  std::shared_ptr<GroundTargets> targets;
  match::testing::MatchWorld world{
      {"SequenceSystems", "PracticeStrokesSystems", "PracticePointsSystems"},
      7,
      [this](match::SystemRegistry& registry, core::Services& services) {
        RegisterPracticeSystems(registry);
        services.Provide<ICoach>(coach);
        services.Provide(targets = std::make_shared<GroundTargets>(world.contexts.game));
      }};
};

TEST_F(PracticePointsTest, LeadsFromTheCoachsWordsToTheGoalInRounds) {
  std::vector<int32_t> reported;
  const auto handler = std::make_shared<OnboardHandler>(
      [&](metagame::Tutorials, int32_t step, const auto&) { reported.push_back(step); });
  match::GameStateEntity& step = world.contexts.gameState.CreateEntity();
  handler->AddStep(step);
  step.AddOnboardHandler(handler);
  step.AddPracticePointsSetup(
      100, std::make_shared<BallMachineCommandsFactory>(world.contexts.game, BallMachineScript::Points),
      std::make_shared<GroundTargetFactorySequencedTargetHitPractice>());
  step.AddPracticePointsTargetStep({0, 0.5f}, 0);
  match::GameEntity& player = world.AddPlayer(1, {3, 0, -10});
  player.isLocal(true);
  world.AddBall(1, {0, 1, -11}, {0, 4, 20});

  match::GameStateEntity& before = world.contexts.gameState.CreateEntity();
  before.AddStepIndex(-1);
  before.AddNext(0);
  before.isCurrent(true);
  before.isFinished(true);
  world.Step();
  EXPECT_EQ(Targets(), 23u);
  EXPECT_TRUE(player.isLockedMoveInput());
  Understand();
  Understand();
  EXPECT_EQ(coach->said, "2g");
  const auto requests = world.contexts.timeout.GetGroup(match::TimeoutMatcher::BallMachineRequest);
  EXPECT_TRUE(requests.Single().isUnlockedPlayerMovement());

  match::PracticeScoreComponent& score =
      world.contexts.game.GetGroup(G::PracticeScore).Single().practiceScore();
  score.Score = 49;
  world.Step();
  EXPECT_EQ(step.practicePointsTargetStep().TargetStep, 0);
  score.Score = 50;
  world.Step();
  EXPECT_EQ(step.practicePointsTargetStep().TargetStep, 1);
  EXPECT_EQ(Targets(), GroundTargetFactorySequencedTargetHitPractice().GenerateTarget(1).size());

  score.Score = 100;
  world.Step(2);
  EXPECT_EQ(reported, std::vector{0});
  EXPECT_EQ(Targets(), 0u);
  EXPECT_TRUE(world.contexts.game.GetGroup(G::AnyOf(G::PracticeScore, G::BallMachineCommand)).IsEmpty());
}

TEST_F(PracticePointsTest, OnlyStrongStrokesCountWhereTheyAreLearned) {
  std::vector<int32_t> reported;
  const auto handler = std::make_shared<OnboardHandler>(
      [&](metagame::Tutorials, int32_t step, const auto&) { reported.push_back(step); });
  match::GameStateEntity& step = world.contexts.gameState.CreateEntity();
  step.AddOnboardHandler(handler);
  step.AddPracticeStrongShotSetup(
      2, std::make_shared<BallMachineCommandsFactory>(world.contexts.game, BallMachineScript::Points), false,
      std::make_shared<GroundTargetFactoryStrongStrokePractice>(false));
  step.isStart(true);
  world.AddPlayer(1, {0, 0, -10});
  world.AddBall(1, {0, 1, -11}, {0, 4, 20});
  world.Step();
  step.isStart(false);
  step.isCurrent(true);
  EXPECT_EQ(Targets(), 0u);
  Understand();
  Understand();
  EXPECT_EQ(coach->said, "2g");
  EXPECT_GT(Targets(), 0u);

  match::GameEntity& stroke = world.contexts.game.CreateEntity();
  match::GameEntity& hit = world.contexts.game.CreateEntity();
  hit.AddTargetHitEvent({}, 1, match::StrokeStrength::Regular, match::GroundTargetType::Score);
  stroke.AddPracticeStroke(0.75f);
  world.Step(4);
  EXPECT_EQ(world.contexts.game.GetGroup(G::PracticeScore).Single().practiceScore().Score, 0);
  stroke.ReplacePracticeStroke(0.76f);
  world.Step(3);
  EXPECT_EQ(reported, std::vector{1});
  EXPECT_TRUE(step.isFinished());
  EXPECT_EQ(Targets(), 0u);
}

TEST_F(PracticePointsTest, SeveralSharesMayBePassedAtOnce) {
  const std::array steps{0.f, 0.25f, 0.5f, 0.75f};
  const std::tuple<float, int32_t, int32_t> cases[] = {{0.2f, 0, 0}, {0.25f, 0, 1}, {0.6f, 0, 2},
                                                       {0.9f, 2, 3}, {1, 1, 4},     {0.1f, 2, 2}};
  for (const auto& [ratio, current, next] : cases)
    EXPECT_EQ(PracticePointsTargetSequenceSystem::GetNextStepIndex(steps, ratio, current), next) << ratio;
}

}  // namespace
}  // namespace modes
