#include "match/model/components/ground_target_visual_component.h"
#include "match/model/components/practice_on_ball_hit_generic_short_lived_message_request_component.h"
#include "match/model/components/practice_points_target_step_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/components/target_hit_visual_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_matcher.h"
#include "match/model/stroke_strength.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/practice/ball_machine_commands_factory.h"
#include "modes/practice/ground_target_systems.h"
#include "modes/practice/ground_targets.h"
#include "modes/practice/practice_points_systems.h"
#include "modes/practice/practice_systems.h"
#include "modes/tutorial/coach.h"
#include "modes/tutorial/onboard_handler.h"
#include "presentation/aim/target_hit_visual.h"
#include "presentation/presentation_world.h"
#include "ui/kit/localization/localizer.h"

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

TEST_F(PracticePointsTest, ALessonMayRefuseStrokesOfSomeStrengthsAndSaysWhy) {
  using enum match::StrokeStrength;
  targets->Show(GroundTargetFactoryTargetHitPractice().GenerateTarget(0));
  match::GameEntity& ball = world.AddBall(1, {0, 1, -11}, {0, 4, 20});
  const float bounce = ball.flightState().Trajectory().TimeTillNthBounce(1);
  ball.isLocal(true);
  ball.AddWarpedParametricTime(bounce - 0.01f, bounce + 0.01f, 0, 0, 0);
  match::GameEntity& stroke = world.contexts.game.CreateEntity();
  const struct {
    std::vector<match::StrokeStrength> allowed;
    float speed;
    std::string advice;
  } cases[] = {{{}, 0.1f, ""},
               {{Strong}, 0.9f, ""},
               {{Strong}, 0.6f, "tutorial_v2_swipe_faster"},
               {{Weak}, 0.9f, "tutorial_v2_swipe_slower"},
               {{Regular, Strong}, 0.6f, ""},
               {{Regular, Strong}, 0.1f, "tutorial_v2_swipe_faster"}};
  for (const auto& [allowed, speed, advice] : cases) {
    SCOPED_TRACE(advice + " " + std::to_string(speed));
    stroke.ReplacePracticeStroke(speed);
    GroundTargetCollisionSystem(world.contexts, std::make_shared<TargetScoreRule>(TargetScoreRule{allowed}))
        .Execute();
    EXPECT_EQ(world.contexts.game.GetGroup(G::TargetHitEvent).Count(), advice.empty());
    EXPECT_EQ(world.contexts.game.GetGroup(G::TargetMissEvent).Count(), !advice.empty());
    std::string said;
    for (match::GameStateEntity& message : world.contexts.gameState.GetGroup(
             match::GameStateMatcher::PracticeOnBallHitGenericShortLivedMessageRequest)) {
      said += message.practiceOnBallHitGenericShortLivedMessageRequest().Message;
      message.Destroy();
    }
    EXPECT_EQ(said, advice.empty() ? "" : ui::Localizer::Localize(advice).Text);
    TargetEventCleanupSystem(world.contexts).Execute();
  }
}

TEST_F(PracticePointsTest, ALessonMayShowWhereBallsWentOutWithoutCountingPoints) {
  match::GameEntity& hit = world.contexts.game.CreateEntity();
  hit.AddTargetHitEvent({3, 0, 14}, 0, match::StrokeStrength::Regular, match::GroundTargetType::Out);
  const core::Transform& words =
      world.contexts.game.GetGroup(G::TargetHitVisual).Single().targetHitVisual().Visual->GetTransform();
  const core::Vector3 before = words.Position();
  for (const bool showsOut : {false, true}) {
    const auto rule = std::make_shared<TargetScoreRule>(TargetScoreRule{.ShowsOut = showsOut});
    TargetHitEventAnimationSystem(world.contexts, rule).Execute();
    EXPECT_EQ(words.Position() != before, showsOut);
  }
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
