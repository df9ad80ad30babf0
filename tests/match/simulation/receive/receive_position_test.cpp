#include "engine/core/ref.h"
#include "match/model/components/ball_adjusted_score_component.h"
#include "match/model/components/ball_reception_component.h"
#include "match/model/components/expected_receiver_component.h"
#include "match/model/components/let_reception_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/simulation/receive/receive_candidates.h"
#include "match/simulation/receive/receive_heatmap_drawer.h"
#include "match/simulation/receive/reception_world.h"
#include "match/simulation/strokes/character_util.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match::testing {
namespace {

using core::Vector3;

constexpr Vector3 kAtTheBaseline{-3.2f, 0, 12.6f}, kFarAway{4, 0, 12.3f};

struct Heatmap final : core::Object, IReceiveHeatmapDrawer {
  void Draw(Vector3 receivePosition, std::span<const BallPositionData> balls,
            std::span<const ScoreData> scores) override {
    place = receivePosition;
    firstBall = std::ranges::find(balls, true, &BallPositionData::IsValid) - balls.begin();
    isAmongTheScores = std::ranges::count(scores, place, &ScoreData::CharacterReceivePosition) == 1;
  }
  Vector3 place;
  ptrdiff_t firstBall = 0;
  bool isAmongTheScores = false;
};

class ReceivePosition : public ::testing::Test {
 protected:
  ReceptionWorld world;
};

TEST_F(ReceivePosition, ReceiverReturnsTheServeWithTheForehand) {
  GameEntity& ball = world.Serve();
  GameEntity& receiver = world.AddReceiver(kAtTheBaseline);
  receiver.isServiceReceiver(true);
  const auto heatmap = core::Make<Heatmap>();
  receiver.AddScoreHeatmapDebug(heatmap);
  world.Answer();

  ASSERT_TRUE(receiver.hasStrokeContact());
  const StrokeContactComponent& contact = receiver.strokeContact();
  EXPECT_NEAR(contact.TicksFromInitialPosition, 27, 1);
  EXPECT_EQ(contact.StrokeTick, contact.TicksFromInitialPosition + receiver.clock().Tick);
  EXPECT_TRUE(IsForehandGroundStroke(contact.StrokeType));
  const float seconds = static_cast<float>(contact.TicksFromInitialPosition) * world.contexts.time.FixedStep;
  EXPECT_LT(
      core::Distance(ball.flightState().Trajectory().PositionAtTime(1.1f * seconds), contact.StrokePoint),
      0.5f);
  // Beside the ball, at the same depth.
  EXPECT_FLOAT_EQ(receiver.ballReception().Position.z, contact.StrokePoint.z);
  EXPECT_NEAR(std::abs(receiver.ballReception().Position.x - contact.StrokePoint.x), 1.1f, 0.3f);
  EXPECT_EQ(ball.strokeContact().StrokePoint, contact.StrokePoint);
  EXPECT_EQ(ball.expectedReceiver().Id, 2);
  EXPECT_TRUE(ball.isInGame());

  // The debug heatmap shows the balls and places from which the receiver chose. Serves can't be volleyed, so
  // the first ball comes after the samples for volleys.
  EXPECT_EQ(heatmap->place, receiver.ballReception().Position);
  EXPECT_TRUE(heatmap->isAmongTheScores);
  EXPECT_EQ(heatmap->firstBall, ReceiveCandidates::VolleyBallPositionSamples);
}

TEST_F(ReceivePosition, ReceiverIsThereInTime) {
  for (const float timeScale : {1.f, 0.8f}) {
    ReceptionWorld match("SimulationSystems");
    match.contexts.game.timeScale().Factor = timeScale;
    match.Serve();
    GameEntity& receiver = match.AddReceiver(kAtTheBaseline);
    match.Answer();
    const Vector3 place = receiver.ballReception().Position;
    ASSERT_GT(core::Distance(place, kAtTheBaseline), 2);
    match.Step(receiver.strokeContact().StrokeTick - receiver.clock().Tick);
    EXPECT_LT(core::Distance(receiver.position().Position, place), 0.05f) << timeScale;
  }
}

TEST_F(ReceivePosition, TicksFollowTheTimeScale) {
  world.Serve();
  GameEntity& receiver = world.AddReceiver(kAtTheBaseline);
  world.contexts.game.timeScale().Factor = 2;
  world.Answer();
  EXPECT_NEAR(receiver.strokeContact().TicksFromInitialPosition, 13.5f, 1);
}

TEST_F(ReceivePosition, PlayerRunsTowardsAnUnreachableBall) {
  GameEntity& ball = world.Forehand();
  GameEntity& receiver = world.AddReceiver(kFarAway);
  world.Answer();
  EXPECT_FALSE(receiver.hasStrokeContact());
  EXPECT_FALSE(ball.hasStrokeContact());
  EXPECT_EQ(ball.expectedReceiver().Id, 2);
  EXPECT_TRUE(receiver.isGiveUp());
  EXPECT_LT(receiver.ballReception().Position.x, 0);
}

TEST_F(ReceivePosition, PlayerAtTheNetLetsABallPassThatIsTooFast) {
  world.Strike({1.2f, 0.85f, -12.6f}, {-1.91f, 0, 9.17f}, 0.8f, 1);
  GameEntity& receiver = world.AddReceiver({4, 0, 1.5f});
  world.Answer();
  EXPECT_FALSE(receiver.hasStrokeContact());
  EXPECT_TRUE(receiver.isFlyBy());
  EXPECT_FALSE(receiver.isGiveUp());
  EXPECT_EQ(receiver.ballReception().Position, receiver.position().Position);
}

TEST_F(ReceivePosition, ReceiverPrefersTheDepthOfTheLastTap) {
  const auto depthAfterTapAt = [](float z) {
    ReceptionWorld match;
    match.Forehand();
    GameEntity& receiver = match.AddReceiver({-1, 0, 12});
    receiver.player().LastInputPosition = {0, 0, z};
    match.Answer();
    EXPECT_EQ(receiver.player().LastInputPosition, Vector3());
    return receiver.ballReception().Position.z;
  };
  EXPECT_GT(depthAfterTapAt(15), depthAfterTapAt(12) + 1);
}

TEST_F(ReceivePosition, PlayerGoesToTheEdgeOfAnAreaThatTheBallNeverReaches) {
  world.Forehand();
  GameEntity& receiver = world.AddReceiver({4, 0, 12});
  world.contexts.gameState.GetEntitiesWithWalkArea(2).Single().ReplaceRect({3.5f, 11.5f, 1, 1});
  world.Answer();
  EXPECT_FALSE(receiver.hasStrokeContact());
  EXPECT_EQ(receiver.ballReception().Position.x, 3.5f);
}

// All good places are too far away, but the ball passes within the player's reach.
TEST_F(ReceivePosition, PlayerAtTheNetMeetsABallThatComesClose) {
  world.Forehand();
  GameEntity& receiver = world.AddReceiver({0, 0, 2.5f});
  world.Answer();
  ASSERT_TRUE(receiver.hasStrokeContact());
  const StrokeContactComponent& contact = receiver.strokeContact();
  EXPECT_TRUE(IsVolley(contact.StrokeType));
  EXPECT_LT(std::abs(contact.StrokePoint.x), CharacterUtil::MaxReach(1.1f));
  EXPECT_NEAR(contact.StrokePoint.z, 2.5f, 1);
  EXPECT_NEAR(receiver.ballReception().Position.z, 2.5f, 0.1f);
}

TEST_F(ReceivePosition, LongCatchReachesOnlyWhatItsBoostAllows) {
  for (const auto& [boost, reaches] : {std::pair(1.1f, false), std::pair(2.f, true)}) {
    ReceptionWorld match;
    match.Forehand();
    const AttributesWrapper attributes = ReceptionWorld::Receiver();
    attributes.StringSkills->LongCatch.SetMaxSpeed({boost});
    GameEntity& receiver = match.AddReceiver(kFarAway, attributes);
    match.Answer();
    ASSERT_EQ(receiver.hasStrokeContact(), reaches) << boost;
    if (!reaches) continue;
    EXPECT_TRUE(receiver.strokeContact().LongCatch);
    const float used = attributes.StringSkills->LongCatch.CurrentSpeedBoost;
    EXPECT_TRUE(used > 1.1f && used <= 2) << used;
  }
}

TEST_F(ReceivePosition, ServeMustBounceBeforeItsReturn) {
  GameEntity& ball = world.Serve();
  GameEntity& receiver = world.AddReceiver({-1.5f, 0, 3});
  world.Answer();
  EXPECT_FALSE(ball.isInGame());
  EXPECT_FALSE(receiver.hasStrokeContact());
}

TEST_F(ReceivePosition, FaultEndsThePointBeforeItsReturn) {
  GameEntity& ball = world.Serve();
  ball.isLet(true);
  GameEntity& receiver = world.AddReceiver(kAtTheBaseline);
  world.Answer();
  EXPECT_FALSE(ball.isInGame());
  EXPECT_FALSE(receiver.hasStrokeContact());
}

TEST_F(ReceivePosition, CatchingUpLeavesTheBallAsItIs) {
  GameEntity& ball = world.Serve();
  GameEntity& receiver = world.AddReceiver(kAtTheBaseline);
  receiver.AddFastForward(3);
  world.Answer();
  EXPECT_TRUE(receiver.hasStrokeContact());
  EXPECT_FALSE(ball.hasStrokeContact());
  EXPECT_FALSE(ball.hasExpectedReceiver());
}

TEST_F(ReceivePosition, PlayerMovesALittleForABallThatStaysInTheNet) {
  GameEntity& ball = world.AddBall(1, {0, 1, -12}, {0, 0, 18});
  ASSERT_FALSE(ball.flightState().CrossNet());
  GameEntity& receiver = world.AddReceiver({0, 0, 12});
  world.Answer();
  EXPECT_FALSE(receiver.hasStrokeContact());
  EXPECT_FALSE(receiver.isGiveUp() || receiver.isFlyBy());
  const float z = receiver.ballReception().Position.z;
  EXPECT_TRUE(z < 12 && z >= 11) << z;
}

// Shared replays may say anything, and must not make others' games stand still.
TEST_F(ReceivePosition, AReactionTimeOfYearsIsSimulatedQuickly) {
  world.Forehand();
  const AttributesWrapper attributes = ReceptionWorld::Receiver();
  attributes.DeckDependent->ResponseTime = attributes.DeckDependent->UnableToSwing = 1e8f;
  GameEntity& receiver = world.AddReceiver(kAtTheBaseline, attributes);
  world.Answer();
  EXPECT_FALSE(receiver.hasStrokeContact());
}

TEST_F(ReceivePosition, PlayerWaitsForTheNetToReactToALet) {
  // Lower and lower, until the ball touches the cord and falls over.
  for (float climb = 5; climb > 2; climb -= 0.01f) {
    ReceptionWorld match;
    GameEntity& ball = match.AddBall(1, {0, 1, -11}, {0, climb, 18});
    if (!ball.flightState().IsLet() || !ball.flightState().CrossNet()) continue;
    ball.isValidTrajectory(true);
    GameEntity& receiver = match.AddReceiver({1, 0, 12});
    match.Answer();
    ASSERT_TRUE(receiver.hasLetReception());
    EXPECT_NEAR(receiver.letReception().TimeLeft, ball.flightState().Trajectory().CrossNetTime(), 1e-4f);
    EXPECT_EQ(receiver.letReception().Position, receiver.ballReception().Position);
    EXPECT_GT(ball.flightState().NetHeight(), 0.9f);
    return;
  }
  FAIL() << "no ball touched the net";
}

}  // namespace
}  // namespace match::testing
