/*
 * Checks the match audio at two levels. The first tests play through the real sound engine and
 * listen to what comes out, so they notice missing sounds as well as wrong loudness. The later
 * ones run only the systems that create sound requests and compare these as text, without playing
 * them. The engine is shared by the whole process, so the fixture silences it after each test.
 */
#include "assets/characters/look.h"
#include "assets/factories/tour_assets.h"
#include "engine/audio/listen.h"
#include "engine/core/engine_test.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/float_int_parameter_component.h"
#include "match/model/components/int_int_parameter_component.h"
#include "match/model/components/single_int_parameter_component.h"
#include "match/model/components/sound_request_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/game_matcher.h"
#include "match/model/sound_event_type.h"
#include "match/simulation/match_world.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/audio/audio_systems.h"
#include "presentation/audio/dialog_event.h"
#include "presentation/audio/gameplay_audio_objects.h"
#include "presentation/audio/gameplay_sound.h"
#include "presentation/audio/mode_audio_collections.h"
#include "presentation/audio/signature_moves_audio_collection.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {
namespace {

using namespace audio::testing;
using match::GameEntity;

struct MatchSoundsTest : core::EngineTest {
  // Loops would otherwise go on and be heard by the next test.
  ~MatchSoundsTest() override { Silence(); }
  logging::Capture log;
};

TEST_F(MatchSoundsTest, EverySoundOfAMatchIsHeard) {
  // The collections take the object that a sound comes from, and one source is enough for all of
  // them.
  core::SceneObject& source = core::SceneObject::Create("Source");
  const GameplayAudioCollection gameplay;
  using match::StrokeType;
  ExpectSoundForEach<CollisionSurfaceType>(
      "BallHit", [&](auto surface) { gameplay.PlayBallHitCourt(&source, surface, 0.75f); });
  ExpectSoundForEach<CollisionSurfaceType>(
      "Footstep", [&](auto surface) { gameplay.PlayFootsteps(&source, surface, 1); });
  // The strengths are listed one by one because the stroke type also holds flags for the kind of
  // stroke, which are of no interest here.
  for (const StrokeType strength : {StrokeType::Weak, StrokeType::Medium, StrokeType::Strong}) {
    ExpectSoundForEach<StringSfxType>(
        "Stroke", [&](auto strings) { gameplay.PlayStroke(&source, strength, strings, true); });
    ExpectSound("StrokeCollision", [&] { gameplay.PlayStrokeCollision(&source, strength); });
  }
  ExpectSoundForEach<match::BullseyeHitTargetType>(
      "Bullseye", [&](auto ring) { gameplay.PlayBullseyeScore(&source, ring); });
  ExpectSound("BallMachineLaunch", [&] { gameplay.PlayBallMachineLaunch(&source); });
  ExpectSound("EnergyDrinkButtonTap", [&] { gameplay.PlayEnergyDrinkButtonTap(&source); });
  ExpectSound("EnergyDrinkEffectStarts", [&] { gameplay.PlayEnergyDrinkEffectStarts(&source); });
  ExpectSound("EnergyDrinkEffectEnds", [&] { gameplay.PlayEnergyDrinkEffectEnds(&source); });
  ExpectSound("EnergyDrinkCooldownFinished", [&] { gameplay.PlayEnergyDrinkCooldownFinished(&source); });

  const GameplayVOAudioCollection voices;
  // Without an effort level the type alone selects the voice; the next check fixes the type and
  // varies the effort instead.
  ExpectSoundForEach<PlayerVOType>("Player",
                                   [&](auto type) { voices.PlayPlayerVO(&source, std::nullopt, type); });
  ExpectSoundForEach<PlayerEffortLevel>(
      "Effort", [&](auto effort) { voices.PlayPlayerVO(&source, effort, PlayerVOType::Effort); });
  ExpectSoundForEach<UmpireScoreOneShot>("Umpire",
                                         [&](auto call) { voices.PlayUmpireScoreOneShot(&source, call); });
  ExpectSound("Score", [&] { voices.PlayUmpireScoreSequence(&source, 3, 1); });

  const SignatureMovesAudioCollection moves;
  // None is left out because it has no sound and logs a message, which would break the check for
  // an empty log. It is tried at the end.
  for (const auto type : {match::SmSfxType::Power, match::SmSfxType::Agility, match::SmSfxType::Precision}) {
    ExpectSound("SkillStart", [&] { moves.PlayStart(&source, type); });
    ExpectSound("SkillStack", [&] { moves.PlayStack(&source, type); });
    ExpectSound("SkillHit", [&] { moves.PlayHit(&source, type); });
  }
  const BossModeAudioCollection boss;
  ExpectSound("TargetHit", [&] { boss.PlayTargetHit(&source); });
  ExpectSound("EnemyShrink", [&] { boss.PlayEnemyShrink(&source); });
  ExpectSound("EnemyGrow", [&] { boss.PlayEnemyGrow(&source); });
  // The crowd of the large arena is given its sound bank from the content folder, so this also
  // checks that the file can be parsed and used.
  const json::Value large = json::ParseFile(
      core::Folders::Content() / "bundles/crowdlargeassetbundle/sounds.json")["CrowdLarge"]["Bank"];
  const ArenaAmbienceAudioCollection stadium(
      match::ArenaSize::Large, std::make_shared<const assets::SoundBank>(assets::SoundBank{large}));
  ExpectSound("ArenaCrowd", [&] { stadium.PlayCrowdLoops(source); });
  const FootballAudioCollection football;
  ExpectSound("GoalCelebration", [&] { football.PlayGoalCelebration(&source); });
  ExpectSound("FootballCrowd", [&] { football.PlayCrowdIdle(&source); });
  const FreeKickAudioCollection freeKick(source);
  ExpectSound("FreeKickCrowd", [&] { freeKick.PlayCrowdIdle(); });
  ExpectSound("Block", [&] { freeKick.PlayBlock(); });
  ExpectSound("GoalRegular", [&] { freeKick.PlayGoalRegular(); });
  ExpectSound("GoalSpecial", [&] { freeKick.PlayGoalSpecial(); });
  ExpectSound("Out", [&] { freeKick.PlayOut(); });
  // Must come before the call with None, which writes to the same log.
  EXPECT_TRUE(log.Lines().empty());

  moves.PlayStart(&source, match::SmSfxType::None);
  EXPECT_TRUE(log.Contains("No defined Signature move type attributed"));
}

TEST_F(MatchSoundsTest, TheCrowdSwellsWithWhatItSees) {
  const ArenaAmbienceAudioCollection ambience(match::ArenaSize::Large);
  core::SceneObject& crowd = core::SceneObject::Create("Crowd");
  ambience.PlayCrowdLoops(crowd);
  // Runs the engine for 300 updates of 1/60 s, that is 5 seconds, so that fades are over before
  // the loudness is measured.
  const auto settled = [] {
    for (int frame = 0; frame < 300; ++frame) audio::SoundEngine::Get().Update(1.f / 60);
    return Listen(2);
  };
  const float quiet = settled();
  // The comparisons below are relative, so the idle crowd must be audible for them to mean
  // anything.
  EXPECT_GT(quiet, 0.02f);
  // Each setter is raised to 1 and put back to 0 before the next one, so every rise in loudness
  // belongs to a single parameter. The gap between the factors 1.5 and 1.2 leaves room for the
  // natural variation of the loops.
  for (const auto excite : {&ArenaAmbienceAudioCollection::SetMatchProgressionRTCP,
                            &ArenaAmbienceAudioCollection::SetCrowdIntensityRTCP,
                            &ArenaAmbienceAudioCollection::SetCrowdOneShotIntensityRTCP}) {
    (ambience.*excite)(1);
    EXPECT_GT(settled(), quiet * 1.5f);
    (ambience.*excite)(0);
    EXPECT_LT(settled(), quiet * 1.2f);
  }
}

TEST_F(MatchSoundsTest, AGoalIsCelebratedOnce) {
  match::testing::MatchWorld world(
      {"FootballCelebrationSystem"}, 7, [](match::SystemRegistry& registry, core::Services& services) {
        RegisterAudioSystems(registry);
        services.Provide(std::make_shared<GameplayAudioObjects>(GameplayAudioObjects{
            .ambianceAudioPlayer = ArenaAmbienceAudioCollection(match::ArenaSize::Medium),
            .footballAudioPlayer = FootballAudioCollection()}));
      });
  // Silences the engine before the step, so only a sound started by that step counts and not the
  // tail of an earlier one.
  const auto isHeard = [&] {
    Silence();
    world.Step();
    return Listen() > 0.02f;
  };
  world.gameState.AddPoint(match::Team::A, false);
  EXPECT_FALSE(isHeard()) << "no goal";
  // The point is replaced and not added, so the system has to look at the goal flag and not just
  // at the arrival of a point.
  world.gameState.ReplacePoint(match::Team::A, true);
  EXPECT_TRUE(isHeard());
  EXPECT_FALSE(isHeard()) << "still celebrating";
  // The goal is still set in the game state, so once 5 seconds have passed the same point stands
  // in for the next goal.
  world.contexts.time.Now += 5;
  EXPECT_TRUE(isHeard()) << "the next goal";
}

TEST_F(MatchSoundsTest, TheArenaSoundsSlowerWhileTheBallHangsInTheAir) {
  const auto sounds = std::make_shared<GameplayAudioObjects>(
      GameplayAudioObjects{.ambianceAudioPlayer = ArenaAmbienceAudioCollection(match::ArenaSize::Medium)});
  core::SceneObject& ball = core::SceneObject::Create("Ball");
  core::SceneObject::Create("Sound").Add<GameplaySound>().Setup(sounds, ball);
  const auto slowness = [] { return audio::SoundEngine::Get().GetParameter(audio::IdOf("SlowMotion")); };
  for (const int rate : {20, 60, 120}) {  // frames a second
    SCOPED_TRACE(rate);
    // Each rate puts the ball at another z, so it jumps by at least 20 within one frame. That is
    // fast enough to bring the slowness left from the previous rate back to 0.
    ball.GetTransform().SetPosition({0, 1, float(rate)});
    core::Frame::Step(1.0 / rate);
    EXPECT_EQ(slowness(), 0);
    // The ball now rests for 0.35 seconds at every rate: 7 frames at 20, 21 at 60 and 42 at 120.
    // The slowness must therefore grow with time and not with the number of frames.
    core::Frame::Step(1.0 / rate, rate * 7 / 20);
    EXPECT_NEAR(slowness(), 0.53, 0.01);
  }
}

struct SoundRequestsTest : MatchSoundsTest {
  struct World : match::testing::MatchWorld {
    explicit World(std::initializer_list<const char*> systems)
        : MatchWorld(systems, 7, [](match::SystemRegistry& registry, core::Services&) {
            RegisterAudioSystems(registry);
          }) {}
    // Returns the sounds requested in the next step.
    std::string Requests() {
      // Requests are made during the step, so they are collected right after it.
      Step();
      std::string text;
      for (GameEntity& request : contexts.game.GetGroup(match::GameMatcher::SoundRequest)) {
        // Writes the type followed by its parameters, as in "UmpireScoreVO 1:2" or "BallHit Net",
        // with commas between requests.
        text += (text.empty() ? "" : ", ") + std::string(core::Name(request.soundRequest().Type));
        if (request.hasSingleIntParameter()) text += " " + std::to_string(request.singleIntParameter().Value);
        if (request.hasIntIntParameter())
          text += " " + std::to_string(request.intIntParameter().ValueA) + ":" +
                  std::to_string(request.intIntParameter().ValueB);
        if (request.hasFloatIntParameter())
          text += " " + std::string(core::Name(CollisionSurfaceType(request.floatIntParameter().Value2)));
        // Nothing else in these worlds plays the requests, so they are removed here to keep them
        // out of the next call's text.
        request.Destroy();
      }
      return text;
    }
  };
};

TEST_F(SoundRequestsTest, TheUmpireCallsTheScore) {
  World world({"SoundRequestSystems"});
  world.AddPlayer(2, {0, 0, 12}).isCameraAnchor(true);  // team B is at home, so its score is called first
  world.contexts.game.CreateEntity().AddUmpire(nullptr);
  world.gameState.AddPoint(match::Team::A, false);
  // A and B are the points of the teams: 2 to 1 is called as 1:2 because B comes first. At 6 to 6,
  // 6 to 0 and 6 to 7 a single call replaces the score, and the umpire is silent once a team has
  // at least 7 points and leads by two.
  const std::tuple<int, int, const char*> calls[] = {{2, 1, "UmpireScoreVO 1:2"},
                                                     {6, 6, "UmpireScoreOneShotVO 1"},
                                                     {6, 0, "UmpireScoreOneShotVO 2"},
                                                     {6, 7, "UmpireScoreOneShotVO 2"},
                                                     {7, 5, ""},
                                                     {8, 6, ""}};
  for (const auto& [a, b, call] : calls) {
    world.gameState.ReplaceScore(a, b, {}, {}, {}, {}, {}, 0);
    // The flag is set after the score and taken away after the check, so each row is an
    // intermission of its own.
    world.gameState.isIntermission(true);
    EXPECT_EQ(world.Requests(), call) << a << " : " << b;
    world.gameState.isIntermission(false);
  }
}

TEST_F(SoundRequestsTest, TheAudienceHearsOfAPointUnlessItEndsTheMatch) {
  World world({"GameStateSoundRequestSystems"});
  // A second game state beside the one of the world, to tell the local state apart from the other.
  match::GameStateEntity& local = world.contexts.gameState.CreateEntity();
  local.isLocalGameState(true);
  world.gameState.AddPoint(match::Team::A, false);  // the point must come from the local game state
  EXPECT_EQ(world.Requests(), "");
  local.AddPoint(match::Team::A, false);
  EXPECT_EQ(world.Requests(), "DialogEvent 2, CrowdReaction 2");
  // Replacing the component must not count as a new point, or the audience would react twice.
  local.ReplacePoint(match::Team::A, true);  // the same point, which was a goal
  EXPECT_EQ(world.Requests(), "");
  // Removing and adding happen within one step, and the point must still be noticed as a new one.
  local.RemovePoint();
  local.AddPoint(match::Team::A, false);
  // The end of the match arrives together with the point, and the audience must get the reaction
  // for the end instead of the one for a point, not both.
  local.AddEndGame(match::Team::A, {});
  EXPECT_EQ(world.Requests(), "DialogEvent 7, CrowdReaction 7");
}

TEST_F(SoundRequestsTest, OneHearsTheSwingAndThenTheHit) {
  using enum match::StrokeType;
  // The first number of PlayerVO follows the strength: 0 for weak, 1 for medium, 2 for strong and
  // super strong. The second is 1 for forehand and backhand and 3 for a service.
  const std::tuple<match::StrokeType, const char*> swings[] = {
      {Forehand | Weak, "Stroke, PlayerVO 0:1"},
      {Backhand | Medium, "Stroke, PlayerVO 1:1"},
      {Forehand | SuperStrong, "Stroke, PlayerVO 2:1"},
      {Service | Strong, "Stroke, PlayerVO 2:3"}};
  for (const auto& [type, swing] : swings) {
    World world({"StrokeSoundRequestSystems", "StrokeCollisionSoundRequestSystem"});
    GameEntity& player = world.AddPlayer(1, {0, 0, -12});
    player.AddCharacterVisual(&CharacterGameplayVisual::Create({}, 1, nullptr), 1, core::Vector2{});
    // The stroke has to start on the tick that the next step runs, otherwise the first call would
    // miss the swing.
    const int32_t start = world.NextTick();
    player.AddStroking(1, start, 11, start + 2, type, {}, {}, {}, 1, 1, 1, 1, 1);
    EXPECT_EQ(world.Requests(), swing);
    // The hit comes one step later and carries the whole stroke type as a number, with kind and
    // strength combined.
    EXPECT_EQ(world.Requests(), "StrokeCollision " + std::to_string(int32_t(type)));
    EXPECT_EQ(world.Requests(), "");
  }
}

TEST_F(SoundRequestsTest, TheNetIsHeardOnceWhenTheBallTouchesIt) {
  std::set<std::string> heard;
  // Sweeps the upward speed from 1.5 to just under 5 in steps of 0.1, so that the flights range
  // from hitting the net to clearing it.
  for (float up = 1.5f; up < 5; up += 0.1f) {
    World world({"FixedSoundRequestSystems"});
    GameEntity& ball = world.AddBall(1, {0, 1, -11}, {0, up, 25});
    ball.AddBallVisual(GameplayAssetsFactory().CreateBallVisual().Get<BallVisual>(), core::Vector3{});
    ball.AddWarpedParametricTime(0, 0, 0, 0, 0);
    const auto& flight = ball.flightState();
    std::string requests;
    // A reference into the component, so the loop moves the shown time directly and the system
    // sees it in the next step.
    auto& shown = ball.warpedParametricTime();
    for (int step = 0; step < 20; ++step) {
      // The old end becomes the new start, so the intervals join without gap or overlap and the
      // moment of contact falls into just one of them.
      shown.LastFrameParametricTime = shown.ParametricTime;
      // Three steps advance by 1.8 + 0.6 + 0.6 = 3 fixed steps, so the average speed is normal
      // although no single step is.
      shown.ParametricTime +=
          // The step varies, as when the client catches up.
          world.contexts.time.FixedStep * (step % 3 == 0 ? 1.8f : 0.6f);
      requests += world.Requests();
    }
    // The texts of all steps are joined, so a sound requested twice would make the string longer
    // and fail here. The flight itself tells what to expect: the stripe for a let, nothing for a
    // clean crossing, otherwise the net.
    EXPECT_EQ(requests, flight.IsLet() ? "BallHit NetStripe" : flight.CrossNet() ? "" : "BallHit Net") << up;
    heard.insert(requests);
  }
  // Makes sure that the sweep really produced all three outcomes, including the narrow range of
  // speeds that gives a let.
  EXPECT_EQ(heard.size(), 3);
}

}  // namespace
}  // namespace presentation
