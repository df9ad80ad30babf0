/*
 * Runs chosen animation systems in a match world and reads the result from each character's
 * animator, transform or components. A test names the systems it needs, adds characters and balls,
 * and sets the state that the rest of the match would normally supply. One world step is one tick,
 * so many expectations are exact tick numbers; tests of smooth motion also step the frame clock.
 */
#include "presentation/animation/animation_systems.h"

#include "assets/characters/look.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/receiver_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/serve_bounce_animation_component.h"
#include "match/model/components/server_component.h"
#include "match/model/components/sound_request_component.h"
#include "match/model/components/throw_animation_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/game_matcher.h"
#include "match/simulation/match_world.h"
#include "match/simulation/trajectory/cubic_polynomial_interpolation.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {
namespace {

using core::Vector3;
using match::GameEntity;
using Player = AnimatorHash::Player;

struct AnimationSystemsTest : core::EngineTest {
  struct World : match::testing::MatchWorld {
    explicit World(std::initializer_list<const char*> systems)
        : MatchWorld(systems, 7, [](match::SystemRegistry& registry, core::Services&) {
            RegisterAnimationSystems(registry);
          }) {}
    // The look direction points to the net at z = 0: a player at z = -12 gets {0, 1} and one at z
    // = 12 gets {0, -1}. The visual's own transform serves as the root transform, so tests can
    // read the shown pose from there.
    GameEntity& AddCharacter(int32_t id, Vector3 position) {
      GameEntity& player = AddPlayer(id, position);
      auto& visual = CharacterGameplayVisual::Create({}, id, nullptr);
      visual.GetTransform().SetPosition(position);
      player.AddCharacterVisual(&visual, 1, core::Vector2{0, position.z < 0 ? 1.f : -1.f});
      player.AddRootTransform(&visual.GetTransform());
      return player;
    }
  };
  // Reads the animator's parameter itself, so it tells what the systems have set and not which
  // clip is playing.
  static bool Shows(const GameEntity& player, core::NameId parameter) {
    return player.characterVisual().Visual->Animator().GetBool(parameter);
  }
};

TEST_F(AnimationSystemsTest, TheServingPlayerBouncesTheBallUntilTheyMove) {
  World world({"ServeBounceAnimationSystems"});
  GameEntity& server = world.AddCharacter(1, {1, 0, -12});
  server.AddServer(0);
  world.Step(16);  // the serving player has stood still since tick 1
  EXPECT_FALSE(server.hasServeBounceAnimation());
  world.Step();
  ASSERT_TRUE(server.hasServeBounceAnimation());
  // This is a copy, and its ticks follow from the start at 17: the ball leaves the hand after 9
  // ticks, bounces after 2 more, is back after another 2, and the cycle ends 5 later, at 35.
  const auto first = server.serveBounceAnimation();
  EXPECT_EQ((std::array{first.StartTick, first.LeaveHandTick, first.BounceTick, first.BackToHandTick,
                        first.EndTick}),
            (std::array{17, 26, 28, 30, 35}));
  // 17 + 18 = 35, so this step is the end tick of the first cycle, and the next one must begin on
  // it without a gap.
  world.Step(18);
  EXPECT_EQ(server.serveBounceAnimation().StartTick, 35);  // the bounces start again
  EXPECT_TRUE(Shows(server, Player::ServeBounce));

  // The movement has to remove the component and clear the animator's flag as well, otherwise the
  // character would go on bouncing while running.
  server.AddMovement({1, 0, -12}, 0, {2, 0, -12}, 2);
  world.Step();
  EXPECT_FALSE(server.hasServeBounceAnimation());
  EXPECT_FALSE(Shows(server, Player::ServeBounce));
}

TEST_F(AnimationSystemsTest, TheTossedBallComesDownToTheRacket) {
  World world({"ThrowAnimationSystem", "ThrowAnimationCleanupSystem"});
  GameEntity& server = world.AddCharacter(1, {1, 0, -12});
  const Vector3 contact{1, 2.7f, -12};
  server.AddServing(1);
  // The contact is set for tick 16, and the toss has to appear at tick 12, not at tick 11.
  server.AddStrokeContact(16, 17, contact, match::StrokeType::Service, {}, false);
  world.Step(11);
  EXPECT_FALSE(server.hasThrowAnimation());
  world.Step();  // 0.55 s after the throw began
  ASSERT_TRUE(server.hasThrowAnimation());
  const auto& toss = server.throwAnimation();
  EXPECT_EQ(toss.Cubic->Get(0), server.characterVisual().Visual->GetBallSlotOnHand());
  // The curve runs from the hand at 0 to the contact at 1. Being higher than the contact at 0.65
  // proves that the ball falls onto the racket rather than rising to it.
  EXPECT_GT(toss.Cubic->Get(0.65f).y, contact.y);
  EXPECT_EQ(toss.Cubic->Get(1), contact);

  server.RemoveServing();
  world.Swing(server, match::StrokeType::Service);  // the racket hits the ball in two ticks
  // The toss must last through the first tick of the swing and be gone after the second.
  world.Step();
  EXPECT_TRUE(server.hasThrowAnimation());
  world.Step();
  EXPECT_FALSE(server.hasThrowAnimation());
}

TEST_F(AnimationSystemsTest, TheWinnerOfARallyCelebratesOnce) {
  enum Ball { BouncesTwice, GoesOut, IsFirstFault, IsAce };
  // Player 1 hits the ball, so a valid ball that bounces twice wins for 1 and an invalid one wins
  // for 2. With player 1 as server, the same two flights are an ace and a first fault, and 0
  // stands for no celebration.
  for (const auto& [ball, winner] :
       {std::pair(BouncesTwice, 1), {GoesOut, 2}, {IsFirstFault, 0}, {IsAce, 0}}) {
    SCOPED_TRACE(ball);
    World world({"CelebrationSystems"});
    GameEntity* players[] = {&world.AddCharacter(1, {0, 0, -12}), &world.AddCharacter(2, {0, 0, 12})};
    GameEntity& flying = world.AddBall(1, {0, 1, -11}, {0, 6, 14});
    flying.AddBallVisual(GameplayAssetsFactory().CreateBallVisual().Get<BallVisual>(), {});
    // Puts the shown ball just past its second bounce, so that the rally is already decided in the
    // first step.
    flying.AddWarpedParametricTime(0, flying.flightState().Trajectory().TimeTillNthBounce(2) + 0.01f, 0, 0,
                                   0);
    flying.isValidTrajectory(ball == BouncesTwice || ball == IsAce);
    if (ball == IsFirstFault || ball == IsAce) players[0]->AddServer(0);
    players[1]->AddReceiver(1);
    // The ball's state stays as it is for all 25 steps. The celebration must still end after 19 of
    // them, which shows that it is not triggered again.
    for (int step = 0; step < 25; ++step) {
      world.Step();
      for (const int id : {1, 2})
        EXPECT_EQ(Shows(*players[id - 1], Player::PointCelebration), id == winner && step < 19)
            << id << " in step " << step;
    }
    // No system in this world removes the requests, so the count covers all steps and a repeated
    // cheer would be noticed.
    const auto sounds = world.contexts.game.GetGroup(match::GameMatcher::SoundRequest);
    EXPECT_EQ(sounds.Count(), winner ? 1u : 0u);
    for (const GameEntity& cheer : sounds)
      EXPECT_EQ(cheer.soundRequest().Owner.Get(),
                &players[winner - 1]->characterVisual().Visual->GetObject());
  }
}

TEST_F(AnimationSystemsTest, GivesUpOnABallOrLetsItPass) {
  struct Case {
    Vector3 ball;
    bool passes, isRight;
  };
  // The player stands at z = -10 and looks towards positive z. A ball 0.3 in front does not pass
  // yet, one 0.15 in front or 2 behind does, and its x decides between the right and the left
  // side.
  for (const auto& [place, passes, isRight] : {Case{{1, 1, -9.7f}, false, true},
                                               {{1, 1, -9.85f}, true, true},
                                               {{-1, 1, -12}, true, false},
                                               {{1, 1, 12}, false, true}}) {  // beyond the net
    SCOPED_TRACE(ToString(place));
    World world({"GiveUpVisualSystem", "FlyByVisualSystem"});
    GameEntity& player = world.AddCharacter(1, {0, 0, -10});
    GameEntity& ball = world.AddBall(2, {0, 1, 11}, {0, 6, -14});
    ball.AddExpectedReceiver(1);
    ball.AddBallVisual(GameplayAssetsFactory().CreateBallVisual().Get<BallVisual>(), {});
    // All cases share the same flight, so only this shown position can make the difference between
    // them.
    ball.ballVisual().SetPosition(place);
    world.Step();
    EXPECT_FALSE(Shows(player, Player::GaveUp) || Shows(player, Player::FlyBy) || player.isLockedMovement());

    // Both flags are set in every case, yet the fly-by may show only where the ball is close
    // enough or already behind.
    player.isGiveUp(true);
    player.isFlyBy(true);
    world.Step();
    EXPECT_TRUE(Shows(player, Player::GaveUp));
    EXPECT_TRUE(player.isLockedMovement());
    EXPECT_EQ(Shows(player, Player::Forehand), isRight);
    EXPECT_EQ(Shows(player, Player::FlyBy), passes);

    // Starting to run ends the giving up only while the ball is still beyond the net.
    player.AddMovement({0, 0, -10}, 0, {1, 0, -10}, 2);
    world.Step();
    const bool isHere = place.z < 0;  // the ball is on the player's side, too late to run to it
    EXPECT_EQ(Shows(player, Player::GaveUp), isHere);
    EXPECT_EQ(Shows(player, Player::ReachesOut), isHere);
  }
}

TEST_F(AnimationSystemsTest, AfterAPointOnlySwingsGoOn) {
  World world({"PrepareAnimationSystem", "ResetVisualSystem"});
  GameEntity &passed = world.AddCharacter(1, {0, 0, -12}), &swings = world.AddCharacter(2, {0, 0, 12});
  passed.AddReceiver(2);
  passed.AddStrokeContact(5, 5, {1, 1, -12}, match::StrokeType::Forehand, {}, false);
  world.Step(2);
  ASSERT_TRUE(Shows(passed, Player::Prepare));
  world.Swing(swings, match::StrokeType::Forehand);
  // The system that starts swing animations is not part of this world, so the flag is set by hand.
  swings.characterVisual().Visual->SetSwing(true);
  world.gameState.AddPoint(match::Team::B, false);
  world.Step();
  EXPECT_FALSE(Shows(passed, Player::Prepare));
  EXPECT_TRUE(Shows(swings, Player::Swing));
}

TEST_F(AnimationSystemsTest, AMissInAMinigameShowsUntilTheNextBall) {
  World world({"CharacterVisualAnimationSystems"});
  world.gameState.isLocalGameState(true);
  GameEntity& player = world.AddCharacter(1, {0, 0, -12});
  player.isMinigamePlayer(true);
  player.isMinigameNoStroke(true);
  // The reset is a request that is used up within the five steps, while the gesture must last
  // until the no-stroke flag goes.
  player.isMinigameResetAnimation(true);
  world.Step(5);
  EXPECT_TRUE(Shows(player, Player::Bummer));
  EXPECT_FALSE(player.isMinigameResetAnimation());
  player.isMinigameNoStroke(false);
  world.Step();
  EXPECT_FALSE(Shows(player, Player::Bummer));
}

TEST_F(AnimationSystemsTest, CharactersRunAndTurnEquallyFastAtAnyFrameRate) {
  for (const int rate : {15, 20, 30, 60, 120}) {  // frames a second
    SCOPED_TRACE(rate);
    World world({"PlayerOrientationVisualSystem", "PlayerMovementVisualSystem"});
    GameEntity& player = world.AddCharacter(1, {0, 0, -10});
    player.AddInterpolation(0.2f);
    // Only the model's position jumps; the visual still stands at x = 0 and has to catch up over
    // the following frames.
    player.ReplacePosition({1, 0, -10});
    player.characterVisual().Orientation = {1, 0};  // sideways; the player waits for the ball
    // The bound is a little under 0.2 so that rounding cannot add a step: 15 frames a second give
    // 3 steps and 120 give 24. A system that covered a fixed share of the way per step would end
    // in different places.
    for (double time = 0; time < 0.199; time += 1.0 / rate) {
      core::Frame::Step(1.0 / rate);
      world.Step();
    }
    const core::Transform& shown = *player.rootTransform().Transform;
    EXPECT_NEAR(shown.Position().x, 0.93, 0.01);
    EXPECT_NEAR(SignedAngle(Vector3::Forward, shown.Forward(), Vector3::Up), 21, 1);
  }
}

TEST_F(AnimationSystemsTest, TurnsForALongWayOnly) {
  core::Frame::Step(1 / 60.0);
  // The player first looks towards positive z. Ways of 0.8 and 1.2 are walked without turning,
  // while longer ones make the player run and face along them: {-3, 0, -3} lies at -135 degrees,
  // and {0, 0, 3} needs no turn.
  for (const auto& [way, turned, runs] : {std::tuple(Vector3{0.8f, 0, 0}, 0.f, false),  // steps aside
                                          {Vector3{4, 0, 0}, 90.f, true},
                                          {Vector3{0, 0, -1.2f}, 0.f, false},  // steps back
                                          {Vector3{-3, 0, -3}, -135.f, true},
                                          {Vector3{0, 0, 3}, 0.f, true}}) {
    SCOPED_TRACE(ToString(way));
    World world({"PlayerOrientationVisualSystem", "LegsVisualAnimationSystem"});
    const Vector3 start{0, 0, -10};
    GameEntity& player = world.AddCharacter(1, start);
    player.AddMovement(start, 0, start + way, 4);
    world.Step(60);
    const Vector3 facing = player.rootTransform().Transform->Forward();
    EXPECT_NEAR(SignedAngle(Vector3::Forward, facing, Vector3::Up), turned, 2);
    EXPECT_EQ(Shows(player, Player::Running), runs);
  }
}

}  // namespace
}  // namespace presentation
