/*
 * Plays whole practice matches and checks their rhythm: when the first ball comes, how one follows
 * another, and that the result does not depend on the frame rate. Most tests step the match by
 * hand and let PracticeMatch play the strokes. The last one runs the match's own loop on simulated
 * frames, with swipes from a scripted player, and counts what the camera and the stamina bar were
 * told.
 */
#include "modes/practice/practice_match.h"

#include "match/model/components/ball_machine_repetitions_component.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/ground_target_visual_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/components/stamina_visual_component.h"
#include "match/rules/input/scripted_player.h"
#include "match/simulation/config/ground_target_parameters.h"
#include "modes/practice/ground_target_factory.h"
#include "modes/practice/ground_targets.h"
#include "presentation/aim/ground_target_visual.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/camera/court_interest_points.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/gameplay_interfaces.h"

namespace modes {
namespace {

using match::ClientMatchKind;
using testing::PracticeMatch;
using G = match::GameMatcher;

struct PracticeMatchTest : core::EngineTest {
  // Starts the balls, and counts the player's score from the first one on.
  static match::GameEntity& Begin(const PracticeMatch& practice) {
    BallMachineCommandsFactory(practice.Game(), BallMachineScript::EndlessStraightLine).AddCommands();
    match::GameEntity& score = practice.Game().CreateEntity();
    score.AddPracticeScore(0, 0, 0);
    score.AddTimerDuration(-1, 0);
    practice.Player().isPracticePlayer(true);
    return score;
  }
  static int32_t Thrown(const PracticeMatch& practice) {
    const auto commands = practice.Game().GetGroup(G::BallMachineCommand);
    // The endless script has a single command that starts at the largest int32, and each throw
    // takes one off. If 2147483644 are left, 3 balls were thrown.
    return std::numeric_limits<int32_t>::max() - commands.Single().ballMachineRepetitions().Value;
  }
};

TEST_F(PracticeMatchTest, TheFirstBallComesAfterTwoSecondsAndStartsTheClock) {
  PracticeMatch practice(ClientMatchKind::Practice);
  const match::GameEntity& score = Begin(practice);
  // At 20 steps a second, 40 steps are the two seconds in which nothing may happen. The ball and
  // the score's clock both come with step 41, where the clock reads 0.
  practice.Step(40);
  EXPECT_EQ(Thrown(practice), 0);
  EXPECT_FALSE(score.hasClock());
  practice.Step();
  EXPECT_EQ(Thrown(practice), 1);
  EXPECT_EQ(score.clock().Tick, 0);
  practice.Step();
  EXPECT_EQ(score.clock().Tick, 1);
}

TEST_F(PracticeMatchTest, OneBallFollowsTheOther) {
  for (const bool strikes : {true, false}) {
    PracticeMatch practice(ClientMatchKind::Practice);
    const match::GameEntity& score = Begin(practice);
    if (strikes) practice.aim = core::Vector3{1, 0, 8};
    // This is the wait of two seconds and a minute of play. The limits below mean a ball about
    // every 2 to 4 seconds, whether the player strikes or not.
    practice.Step(20 * 62);
    EXPECT_GT(Thrown(practice), 15) << strikes;
    EXPECT_LT(Thrown(practice), 30) << strikes;
    // The last ball may be thrown but not yet struck when time runs out, which explains the
    // difference of one.
    EXPECT_NEAR(practice.strokes, strikes ? Thrown(practice) : 0, 1);
    EXPECT_NEAR(score.practiceScore().BallsOut, practice.strokes, 1);  // without targets, all balls are out
  }
}

// Counts how often the camera began to follow the ball.
struct CountingCamera : presentation::GameplayCamera {
  void StartTracking(core::Transform&) override { ++tracked; }
  int tracked = 0;
};

// Counts how often the bar began to freeze.
struct CountingBar : core::Object, presentation::IStaminaView {
  void SetupHome(float, float, float) override {}
  void SetHomeStamina(float, float) override {}
  void SetHomeHandicap() override {}
  void SetupHomeFreeze(bool, bool) override {}
  void SetupAway(float, float, float) override {}
  void SetAwayStamina(float, float) override {}
  void SetAwayHandicap() override {}
  // Only the away side is counted, since the test moves its player there. The flag adds 1 when a
  // freeze begins and 0 otherwise.
  void SetupAwayFreeze(bool begins, bool) override { frozen += begins; }
  int frozen = 0;
};

// A frame may hold several steps, or none.
TEST_F(PracticeMatchTest, AMinuteIsTheSameWithFramesOfAnyLength) {
  const presentation::GameplayAssetsFactory assets;
  std::vector<std::array<int32_t, 3>> seen;
  // A step lasts 0.05 s, so these frames give six frames a step, three frames a step, and four
  // steps in three frames. The last case plays at 60 frames a second but slows to two steps a
  // frame while a swipe is under way.
  const struct {
    double frame, duringSwipes;  // seconds
  } cases[] = {{1 / 120., 1 / 120.}, {1 / 60., 1 / 60.}, {1 / 15., 1 / 15.}, {1 / 60., 0.1}};
  for (const auto& [frame, duringSwipes] : cases) {
    const auto finger = std::make_shared<match::testing::ScriptedPlayer>();
    PracticeMatch practice(
        ClientMatchKind::Practice, match::kBallMachinePosition, [&](match::ClientMatch::Settings& settings) {
          // The same seed in each case leaves the frame length as the only difference.
          settings.Match.Seed = 4;
          settings.Services.Provide<match::ISwipeSource>(finger);
          settings.Services.Provide<match::ICourtView>(std::make_shared<match::testing::FakeCourtView>());
        });
    // Can be set only now, because the match did not exist yet when the settings were changed
    // above.
    finger->contexts = &practice.match->Contexts();
    match::GameEntity& score = Begin(practice);
    score.isPracticeScoreOnTargetHit(true);
    GroundTargets targets(practice.Game());
    targets.Show(GroundTargetFactoryTargetHitPractice().GenerateNextTarget());
    auto& camera = core::SceneObject::Create("Camera").Add<CountingCamera>();
    camera.SetInterestPointsFactory(assets.CreateInterestPointsFactory());
    camera.Setup(match::CourtSide::DeuceCourt, match::HalfCourtSide::Negative);
    practice.Game().CreateEntity().AddGameplayCamera(false, &camera, {}, {}, match::CameraMode::RallyCamera);
    CountingBar bar;
    practice.Game().CreateEntity().AddStaminaVisual(&bar);
    practice.Player().isHomeTeam(false);  // a home player's bar is hidden in practice
    // Keeps the player's stamina frozen for the whole minute.
    practice.Player().stamina().FreezeUntil = std::numeric_limits<int32_t>::max();
    practice.Ball().AddBallVisual(assets.CreateBallVisual().Get<presentation::BallVisual>(), {});

    // From here on the frames drive the match, so PracticeMatch's own strokes are not used and the
    // finger must play each ball.
    practice.match->Loop().Start();
    const auto swipes = practice.Game().GetGroup(G::Swipe);
    // The frame length is chosen anew before each frame, and the loop ends by the player's clock
    // at 1200 ticks, not by the number of frames.
    while (practice.Player().clock().Tick < 20 * 60)
      core::Frame::Step(swipes.IsEmpty() ? frame : duringSwipes);
    // The next case steps frames as well, so this loop must no longer run by then.
    practice.match->Loop().Stop();
    seen.push_back({score.practiceScore().Score, camera.tracked, bar.frozen});
  }
  // Without these lower limits, cases in which nothing happened would also count as equal.
  EXPECT_GT(seen.front()[0], 1000);
  EXPECT_GT(seen.front()[1], 10);
  EXPECT_EQ(seen.front()[2], seen.front()[1]);  // one for each stroke
  for (const auto& each : seen) EXPECT_EQ(each, seen.front());
}

}  // namespace
}  // namespace modes
