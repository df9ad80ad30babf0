/*
 * Plays whole bullseye games on the server's game loop, with the fixture acting as both the server
 * that hears the game's messages and the player who answers them. Create builds a game, Play steps
 * it and decides at each stroke contact whether to strike, and Strike solves a shot that meets the
 * moving target. Messages gather in `heard` as turn/score/balls left, which the tests compare as
 * one text; Play also reads it to see that the game has ended.
 */
#include <gtest/gtest.h>

#include "match/assembly/data/minigame_create_match_arg.h"
#include "match/assembly/factory/bullseye_server_match.h"
#include "match/assembly/factory/server_match.h"
#include "match/bullseye/bullseye_ball_systems.h"
#include "match/bullseye/bullseye_ids.h"
#include "match/bullseye/minigame_server.h"
#include "match/model/components/bullseye_target_anim_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/netcode/input_message.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/trajectory/quadratic_drag_trajectory_math.h"

namespace match {
namespace {

// Plays a game to its end, and strikes each chosen ball into the middle of the target.
class BullseyeMatchTest : public ::testing::Test, public IMinigameServer {
 protected:
  void SendJoined() override { heard += "joined "; }
  void SendStateChangeGameState(int32_t turn, int32_t score, int32_t ballsLeft) override {
    heard += std::to_string(turn) + "/" + std::to_string(score) + "/" + std::to_string(ballsLeft) + " ";
  }
  void SendGameEnd(int32_t score, bool) override { heard += "end " + std::to_string(score); }

  void Create(const MinigameCreateMatchArg& arg) {
    static const auto content = ServerMatchContent::Load("content");
    game = CreateBullseyeServerMatch(content, {}, arg, *this);
    // Strike computes its velocity from these, so they have to match the game's own for a ball to
    // land where it aims.
    constants = GameplayConfig(content.Gameplay, {}, TerrainType::Hard, {}).WorldConstants;
  }

  void Play(const std::function<bool(int ball)>& strikes, int balls) {
    OnReadyForMatch();
    // Gives up after 2400 steps, 120 seconds at 0.05 seconds a step, should no end be heard.
    for (int step = 0; step < 20 * 120 && heard.find("end") == std::string::npos; ++step) {
      game->Step();
      GameEntity& player = game->Contexts().game.GetEntitiesWithPlayer(kBullseyePlayer).Single();
      const int32_t now = player.clock().Tick;
      if (!player.hasStrokeContact() || player.isStroker() || player.isMissedStroke() ||
          now != player.strokeContact().StrokeTick)
        continue;
      // Returns at the contact after the last allowed ball, without an input for it. Play(..., 2)
      // thus strikes two balls and stops as the third is due, and a later Play goes on from there.
      if (balls-- == 0) return;
      if (strikes(ball++))
        Strike(player.strokeContact().StrokePoint, now);
      else
        OnInput(
            InputMessage({RallyIdentifiedInputMessage<NoStrokeInputComponent>(0, {now, kBullseyePlayer})}));
    }
  }

  void Strike(core::Vector3 from, int32_t now) {
    const GameEntity& target = game->Contexts().game.GetGroup(GameMatcher::BullseyeTarget).Single();
    const float flight = 1.3f, swing = 0.1f;
    // The target moves, so the aim is its place at landing: at tick 100 that is 5 + 0.1 + 1.3 =
    // 6.4 seconds.
    const core::Vector2 aim = BullseyeBallHitResultSystem::TargetPositionAtTime(
        static_cast<float>(now) * 0.05f + swing + flight, target.bullseyeTargetAnim());
    StrokeInputComponent stroke;
    stroke.SimulationTick = now;
    stroke.OwnerId = kBullseyePlayer;
    stroke.TargetPosition = {aim.x, 0, aim.y};
    stroke.InitialVelocity = QuadraticDragTrajectoryMath().GetWorldSpaceInitialVelocity(
        *constants, from, stroke.TargetPosition, flight);
    stroke.TimeToLand = flight;
    OnInput(InputMessage({RallyIdentifiedInputMessage<StrokeInputComponent>(0, stroke)}));
  }

  std::shared_ptr<ServerGameLoop> game;
  std::shared_ptr<const WorldConstants> constants;
  int ball = 0;
  std::string heard;
};

TEST_F(BullseyeMatchTest, CountsWhatLandsInTheTargetTurnByTurn) {
  Create({});
  OnJoinMatch();
  Play([](int ball) { return ball != 2 && ball < 8; }, 100);
  // A hit gives 30 points and a turn has three balls. Ball 2 is let go, so the first turn gives
  // 60; balls 3 to 5 add 90, balls 6 and 7 add 60, and the rest nothing: 210.
  EXPECT_EQ(heard, "joined 0/0/15 1/60/12 2/150/9 3/210/6 4/210/3 end 210");
}

TEST_F(BullseyeMatchTest, GoesOnForDoublePointsWithChosenTurns) {
  Create({.IsContinue = true, .Score = 100, .ExtraRounds = {2}, .PremiumMultiplier = 2});
  Play([](int) { return true; }, 100);
  // Three balls at 30 points, doubled, add 180 to the 100 brought along.
  EXPECT_EQ(heard, "0/100/3 end 280");
  EXPECT_THROW(Create({.IsContinue = true, .ExtraRounds = {6}}), core::OutOfRange);
}

TEST_F(BullseyeMatchTest, APlayerWhoComesBackGetsTheBallsThatAreLeft) {
  Create({});
  Play([](int) { return true; }, 2);
  Play([](int) { return true; }, 100);
  EXPECT_EQ(heard, "0/0/15 0/60/13 1/90/12 2/180/9 3/270/6 4/360/3 end 450");
}

// The player's connection returns when the racket meets the game's last ball, or up to five steps later.
TEST_F(BullseyeMatchTest, TheLastBallCountsWhenItsPlayerComesBackMeanwhile) {
  for (int steps = 0; steps < 6; ++steps) {
    SCOPED_TRACE(steps);
    Create({});
    Play([](int) { return true; }, 14);
    const GameEntity& player = game->Contexts().game.GetEntitiesWithPlayer(kBullseyePlayer).Single();
    Strike(player.strokeContact().StrokePoint, player.clock().Tick);
    for (int step = 0; step < steps; ++step) game->Step();
    Play([](int) { return true; }, 100);
    EXPECT_TRUE(heard.ends_with("end 450")) << heard;
    // Play stops as soon as `heard` contains "end", so without this the next round wouldn't step
    // at all.
    heard.clear();
  }
}

TEST_F(BullseyeMatchTest, EndsWithThePointsSoFarWhenThePlayerStaysAway) {
  Create({});
  Play([](int) { return true; }, 2);
  heard.clear();
  OnDisconnectionTimeout();
  for (int step = 0; step < 100; ++step) game->Step();
  EXPECT_EQ(heard, "end 60");
}

}  // namespace
}  // namespace match
