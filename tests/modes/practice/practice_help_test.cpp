/*
 * Checks what a practice tells the player and what it reports to analytics. The help tests play a
 * whole match through PracticeMatch, choosing by its aim whether balls are struck, and watch the
 * swipe guide and the hint messages. The report tests run only the practice statistics and
 * analytics systems in a bare world, and feed them hand-made events. There the order of steps
 * matters, since events are counted or joined step by step.
 */
#include "analytics/event_texts.h"
#include "analytics/reported_events.h"
#include "match/model/components/gameplay_short_lived_message_request_component.h"
#include "match/model/components/practice_no_stroke_streak_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/components/swipe_to_serve_visual_component.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/stroke_strength.h"
#include "match/simulation/match_world.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/practice/ground_target_factory.h"
#include "modes/practice/ground_targets.h"
#include "modes/practice/practice_match.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/input/swipe_helper.h"

namespace modes {
namespace {

using testing::PracticeMatch;
using HelpMatcher = match::GameMatcher;

// A practice that counts target hits, with a guide that shows how to swipe.
struct PracticeHelpTest : core::EngineTest {
  PracticeHelpTest() {
    BallMachineCommandsFactory(practice.Game(), BallMachineScript::EndlessStraightLine).AddCommands();
    score.AddPracticeScore(0, 0, 0);
    score.AddTimerDuration(-1, 0);
    score.AddPracticeNoStrokeStreak(0);
    score.AddPracticeTargetMissStreak(0);
    score.isPracticeScoreOnTargetHit(true);
    practice.Player().isPracticePlayer(true);
    guide.AddSwipeToServeVisual(&presentation::GameplayAssetsFactory().CreateSwipeToServe(), 0, 0);
  }
  int CountHelps(int steps) {
    int helps = 0;
    // Counts only changes from hidden to visible. The exchange returns the old state and stores
    // the new one, which the right side then reads. If the guide is hidden at first and then
    // shown, shown, hidden, shown, the result is 2; a guide visible from the start adds nothing.
    for (bool shows = guide.isVisible(); steps > 0; --steps) {
      practice.Step();
      helps += !std::exchange(shows, guide.isVisible()) && shows;
    }
    return helps;
  }

  // Must be declared first, because the two entities below are created in its game context.
  PracticeMatch practice{match::ClientMatchKind::Practice};
  match::GameEntity& score = practice.Game().CreateEntity();
  match::GameEntity& guide = practice.Game().CreateEntity();
};

TEST_F(PracticeHelpTest, TheGuideComesWithEachBallUntilSomethingIsScored) {
  // At 20 steps a second this is 20 seconds of play.
  constexpr int steps = 20 * 20;
  practice.aim = core::Vector3{1, 0, 8};
  EXPECT_GE(CountHelps(steps), 4);
  score.practiceScore().Score = 40;
  CountHelps(60);  // help that was already on its way
  // Takes away one of the two streaks set up above. The streak without strokes remains, and it
  // can't bring the guide while the player strikes the balls, but it does once they are let pass.
  practice.Game().GetGroup(HelpMatcher::PracticeTargetMissStreak).Single().RemovePracticeTargetMissStreak();
  EXPECT_EQ(CountHelps(steps), 0);
  practice.aim = std::nullopt;  // lets all balls pass
  EXPECT_GE(CountHelps(steps), 2);
}

TEST_F(PracticeHelpTest, BallsThatGoOutBringAWordEach) {
  std::vector<std::string> said;
  const auto requests = practice.Game().GetGroup(HelpMatcher::GameplayShortLivedMessageRequest);
  // The singles court ends 4.115 m from its middle, so a ball aimed at x = 7 lands wide, and the
  // hint must point back to the left.
  practice.aim = core::Vector3{7, 0, 8};
  score.practiceScore().Score = 40;
  size_t before = 0;
  for (int step = 0; step < 20 * 20; ++step) {
    practice.Step();
    // A request may outlive the step that made it, so messages are read only when the count grows.
    // Counts of 0, 1, 1, 0, 1 give two words.
    if (requests.Count() > before)
      for (const match::GameEntity& request : requests)
        said.push_back(request.gameplayShortLivedMessageRequest().Message);
    before = requests.Count();
  }
  EXPECT_GE(practice.strokes, 4);
  // One ball may still be in flight when the steps run out, so the two counts may differ by one.
  EXPECT_NEAR(double(said.size()), practice.strokes, 1);
  for (const std::string& word : said) EXPECT_EQ(word, "gameplay_hint_aim_further_left");
}

// A round's statistics are reported at its end, and the next round starts from zero.
struct PracticeReportsTest : analytics::ReportedEvents {
  // The base class is constructed before this member, so its analytics object exists when the
  // callback provides it to the systems.
  match::testing::MatchWorld world{{"PracticeRoundStatsAccumulatorSystem", "PracticeAnalyticsSystems",
                                    "PracticeAnalyticsCleanupSystem", "PracticeRoundChangeCleanUpSystem"},
                                   7,
                                   [this](match::SystemRegistry& registry, core::Services& services) {
                                     RegisterPracticeSystems(registry);
                                     services.Provide(analytics);
                                   }};
};

TEST_F(PracticeReportsTest, EachRoundCountsForItself) {
  match::GameStateEntity& step = world.contexts.gameState.CreateEntity();
  step.AddPracticePointsRoundStats(0, 0, 0, 0, 0, 0, 0);
  step.AddPracticePointsStepStats(0, 0, 0, 0, 0, 0, 0, 0);
  match::GameEntity& score = world.contexts.game.CreateEntity();
  score.AddPracticeScore(0, 0, 0);
  score.isPracticeScoreOnTargetHit(true);
  match::GameEntity& hit = world.contexts.game.CreateEntity();
  // This event stays until it is destroyed below, so each step counts it again: two steps here and
  // the one with the round change make 3. The second round has no hit and must report 0.
  hit.AddTargetHitEvent({}, 10, match::StrokeStrength::Strong, match::GroundTargetType::Score);
  world.Step(2);
  world.contexts.gameState.CreateEntity().AddPracticeRoundChange(true, 1);
  world.Step();
  hit.Destroy();
  world.contexts.gameState.CreateEntity().AddPracticeRoundChange(true, 2);
  world.Step();
  std::vector<std::string> hits;
  for (const std::string& event : module->Events)
    if (event.starts_with("TutorialPointsRoundChanged "))
      hits.push_back(json::Parse(event.substr(event.find(' ')))["BallsHit"].Text());
  EXPECT_EQ(hits, (std::vector<std::string>{"3", "0"}));
}

// Balls that go out are reported at once, balls that land inside together with what they hit.
TEST_F(PracticeReportsTest, EachBallIsReportedOnce) {
  match::GameEntity& player = world.AddPlayer(1, {0, 0, -11});
  player.isLocalPlayer(true);
  match::GameEntity& ball = world.AddBall(1, {0, 1, -11}, {0, 4, 20});
  match::GameEntity& score = world.contexts.game.CreateEntity();
  score.AddPracticeScore(70, 3, 1);
  score.AddClock(219);
  const auto strike = [&] {
    world.contexts.game.CreateEntity().AddPracticeHitBallEvent(20, 30, 10, 1, 0.5f, {}, {}, false, 70);
  };
  strike();
  world.Step(2);
  // Taking the names also clears them, so each check sees only what was reported since the last
  // one.
  EXPECT_EQ(TakeNames(), std::vector<std::string>{"TrainingCampHitBall"});

  // From now on the ball counts as landing inside, so the strike must be held back until the
  // target hit below completes it.
  ball.isLandInbounds(true);
  strike();
  world.Step(2);
  EXPECT_EQ(TakeNames(), std::vector<std::string>());
  world.contexts.game.CreateEntity().AddTargetHitEvent({}, 40, match::StrokeStrength::Regular,
                                                       match::GroundTargetType::Score);
  world.Step();
  const json::Value report = ParametersOf("TrainingCampHitBall");
  EXPECT_EQ(report["BallPoints"].Text(), "80");
  EXPECT_EQ(report["BallLandingPosition"].Text(),
            analytics::Stringfy(ball.flightState().Trajectory().BouncePosition(1)));
}

}  // namespace
}  // namespace modes
