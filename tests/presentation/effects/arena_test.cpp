/*
 * Checks an arena by what can be seen of it: the gestures of referees and spectators, confetti,
 * materials, lines and what a camera shows. The fixture builds a new arena for each test. Tests of
 * match logic also make a World with just the systems they name, attach the arena's visuals to
 * entities, change components and call Step; the others drive the visuals directly or through
 * frames. A visual that serves several cases of a loop keeps its state between them, while the
 * World is made anew.
 */
#include "presentation/effects/arena.h"

#include "assets/factories/tour_assets.h"
#include "assets/procedural/crowd.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene.h"
#include "engine/render/camera.h"
#include "foundation/client/quality_wrapper.h"
#include "match/model/components/arena_animation_visual_component.h"
#include "match/model/components/audience_component.h"
#include "match/model/components/court_lines_visual_component.h"
#include "match/model/components/end_game_component.h"
#include "match/model/components/line_referee_visual_component.h"
#include "match/model/components/official_review_visual_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/rally_stroke_counter_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/simulation/match_world.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/animation/animation_systems.h"
#include "presentation/camera/camera_systems.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/camera/official_review_camera.h"
#include "presentation/camera/reviewed_ball.h"
#include "presentation/effects/arena_animation_visual.h"
#include "presentation/effects/arena_show.h"
#include "presentation/effects/audience_manager.h"
#include "presentation/effects/court_lines_visual.h"
#include "presentation/effects/line_referee_visual.h"
#include "presentation/effects/procedural_particles.h"
#include "presentation/effects/scene_behaviours.h"
#include "presentation/effects/scene_pool.h"
#include "presentation/effects/signature_move_court_highlight_area.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {
namespace {

using core::Vector3;
using match::GameEntity;
using match::Team;
using Reaction = match::AudienceAnimationType;

struct ArenaTest : core::EngineTest {
  struct World : match::testing::MatchWorld {
    // Adds the animation and camera systems to the registry of the match, as the tests ask for
    // them by name in `systems`.
    explicit World(std::initializer_list<const char*> systems)
        : MatchWorld(systems, 7, [](match::SystemRegistry& registry, core::Services&) {
            RegisterAnimationSystems(registry);
            RegisterCameraSystems(registry);
          }) {}
  };
  // The scene owns the arena and this is only a reference. A test that destroys the arena must not
  // use it afterwards.
  core::SceneObject& arena = CreateArena({}, match::TerrainType::Hard);
};

TEST_F(ArenaTest, TheRefereeOnThatSideCallsABallOut) {
  // The values are bits, so Both contains Left and Right, and `calls & Left` answers for one
  // referee at a time.
  enum Who { Nobody = 0, Left = 1, Right = 2, Both = 3 };
  struct Case {
    float toX;
    int local;  // the local player, or 0 as in a replay
    bool isValid;
    int calls;
  };
  // Left and right are meant as the local player sees them. Player 2 looks at the court from the
  // other end, so a ball at x = -5 is a matter for the left referee when player 1 is local, but
  // for the right one when player 2 is. Without a local player both raise their hands.
  for (const auto& [toX, local, isValid, calls] : {Case{-5, 1, false, Left},
                                                   {5, 1, false, Right},
                                                   {-5, 2, false, Right},
                                                   {5, 2, false, Left},
                                                   {5, 0, false, Both},
                                                   {-3, 1, true, Nobody}}) {
    SCOPED_TRACE(std::to_string(toX) + " seen by " + std::to_string(local));
    World world({"LineRefereeAnimationSystem"});
    // With `local` at 0 both players become remote, which is the case of a replay.
    for (const int id : {1, 2}) world.AddPlayer(id, {0, 0, id == 1 ? -12.f : 12.f}).isRemote(id != local);
    LineRefereeVisual& referees = LineRefereeVisual::Create(arena);
    world.contexts.game.CreateEntity().AddLineRefereeVisual(&referees);
    // From a height of 1 m and with 6 m/s upwards, a ball under gravity of 9.81 m/s² lands after
    // about 1.4 s. Dividing by that time makes it land close to `toX`, on the far side of the net.
    GameEntity& ball = world.AddBall(1, {0, 1, -11}, {toX / 1.4f, 6, 14});
    const float bounce = ball.flightState().Trajectory().TimeTillNthBounce(1);
    ball.AddExpectedReceiver(2);
    ball.isValidTrajectory(isValid);
    // The first two values are the stretch of flight time that a step covers. This one ends 0.01 s
    // before the bounce, so nobody may react yet.
    ball.AddWarpedParametricTime(bounce - 0.1f, bounce - 0.01f, 0, 0, 0);
    world.Step();
    EXPECT_FALSE(referees.lineRefereeLeft->GetBool("RaiseHand")) << "before it landed";
    // Starts where the last stretch ended and reaches 0.04 s past the bounce, so the landing falls
    // into exactly this step.
    ball.warpedParametricTime() = {bounce - 0.01f, bounce + 0.04f, 0, 0, 0};
    world.Step();
    // Both hands are compared in each case, so a call by the wrong referee fails just like a
    // missing one.
    EXPECT_EQ(referees.lineRefereeLeft->GetBool("RaiseHand"), (calls & Left) != 0);
    EXPECT_EQ(referees.lineRefereeRight->GetBool("RaiseHand"), (calls & Right) != 0);
  }
}

TEST_F(ArenaTest, HearsOfEachTurnOfTheMatchOnce) {
  for (const bool inverted : {false, true}) {
    World world({"ArenaAnimationSystem"});
    GameEntity& player = world.AddPlayer(1, {0, 0, -12});
    player.isCameraAnchor(true);
    player.AddName("Ann");
    auto& visual = arena.Add<ArenaAnimationVisual>();
    visual.SetLocalPlayerTeam(inverted);
    world.contexts.game.CreateEntity().AddArenaAnimationVisual(&visual);
    // Declared before the connections, whose handlers append to it, so that it is destroyed after
    // them.
    std::string heard;
    const core::Connection connections[] = {visual.OnHomePoint.Add([&] { heard += "point "; }),
                                            visual.OnOpponentPoint.Add([&] { heard += "lost "; }),
                                            visual.OnHomeGame.Add([&] { heard += "won "; }),
                                            visual.OnOpponentGame.Add([&] { heard += "defeat "; })};

    world.gameState.AddPoint(Team::A, false);
    // The point stays in place during these steps, yet its event may be heard only once.
    world.Step(5);
    // The component is replaced, not removed and added, and this must still count as a new turn.
    world.gameState.ReplacePoint(Team::B, false);
    world.Step(5);
    world.gameState.RemovePoint();
    // The other player is in the lead, but gives up.
    world.gameState.AddEndGame(Team::B, std::vector<int32_t>{int32_t(Team::B)});
    world.Step(5);
    // Seen from team A, its own point comes first, then the lost one, and B giving up is a win
    // although B leads. From the other team the same three turns are heard the other way round.
    EXPECT_EQ(heard, inverted ? "lost point defeat " : "point lost won ");
  }
}

TEST_F(ArenaTest, CelebratesThePlayerOrEitherTeam) {
  const core::Color blue(0, 0, 1), red(1, 0, 0);
  enum Who { Home, Opponent };
  struct Case {
    std::vector<core::Color> teams;
    int32_t playersTeam;
    Who winner;
    std::optional<core::Color> confetti;  // empty: no confetti
  };
  const core::Color green = core::Color::ParseHex("7BF03C").value();  // the confetti's first usual colour
  // Without team colours only a win at home gets confetti, in the usual colours. With them either
  // winner does, in the colour of the winning team: if the player's team is 1, a win of the
  // opponent belongs to team 0 and is blue.
  for (const auto& [teams, playersTeam, winner, expected] : {Case{{}, 0, Home, green},
                                                             {{}, 0, Opponent, {}},
                                                             {{}, 1, Home, green},
                                                             {{}, 1, Opponent, {}},
                                                             {{blue, red}, 0, Home, blue},
                                                             {{blue, red}, 0, Opponent, red},
                                                             {{blue, red}, 1, Home, red},
                                                             {{blue, red}, 1, Opponent, blue}}) {
    auto& visual = core::SceneObject::Create("Show", &arena.GetTransform()).Add<ArenaAnimationVisual>();
    visual.SetLocalPlayerTeam(playersTeam);
    ArenaShow::Create(visual, teams);
    // Raises the event by hand, so no match system is needed here. The confetti is looked up
    // without a frame in between, so the show has to create it inside the event.
    winner == Home ? visual.RaiseHomeGameEvent() : visual.RaiseOpponentGameEvent();
    const auto* confetti = visual.GetObject().GetInChildren<VolumeParticles>();
    ASSERT_EQ(confetti != nullptr, expected.has_value());
    if (expected) {
      // Only the first of the colours is compared; it tells the team's colour from the usual ones.
      const core::Vector4 first = confetti->material->GetVectors("_Colors")[0];
      EXPECT_EQ(first, core::Vector4(expected->r, expected->g, expected->b, 1));
    }
    visual.GetObject().Destroy();
  }
}

TEST_F(ArenaTest, ThePublicApplaudsAndStandsUpAfterALongRally) {
  // These are the two sides of the limit: after six strokes people clap sitting, from the seventh
  // on they stand.
  for (const auto& [strokes, type] : {std::pair(6, Reaction::ClappingSit), {7, Reaction::ClappingStand}}) {
    World world({"AudienceRequestSystems", "AudienceAnimationSystem"});
    core::SceneObject& stands = arena.GetInChildren<assets::Crowd>()->GetObject();
    const auto& people = stands.Get<assets::Crowd>()->Spectators();
    world.contexts.game.CreateEntity().AddAudience(stands.Get<AudienceManager>(), &stands);
    world.contexts.game.CreateEntity().AddRallyStrokeCounter(strokes);
    world.gameState.isLocalGameState(true);
    world.gameState.AddPoint(Team::A, false);
    world.Step();
    // The first frame of a movement identifies it, so comparing it tells which animation a
    // spectator plays.
    const assets::CrowdMovement expected = assets::Crowd::Movement(size_t(type), 0);
    // Makes sure that the loop below has people to look at; with empty stands it would pass
    // without a check.
    ASSERT_GT(people.size(), 500u);
    for (const auto& one : people) ASSERT_EQ(one.own.firstFrame, expected.firstFrame);
    // The crowd belongs to the arena and is used again by the next case, so the applause gets time
    // to run out first.
    core::Frame::Step(10);
  }
}

TEST_F(ArenaTest, SpectatorsFinishTheirApplause) {
  core::SceneObject& stands = arena.GetInChildren<assets::Crowd>()->GetObject();
  auto& audience = *stands.Get<AudienceManager>();
  const assets::Crowd::Spectator& one = stands.Get<assets::Crowd>()->Spectators().front();
  // Offers a single reaction to the crowd and returns whether the first spectator took it up. A
  // refused request leaves the running movement, and with it the first frame, as it was.
  const auto begin = [&](Reaction type, bool loop, bool restart) {
    audience.TriggerAnimation({&type, 1}, 1, loop, restart);
    return one.own.firstFrame == assets::Crowd::Movement(size_t(type), 0).firstFrame;
  };
  EXPECT_TRUE(begin(Reaction::ClappingSit, false, false));
  // The applause isn't over, so a request without `restart` is turned down. A little after its
  // full duration, the same request succeeds.
  EXPECT_FALSE(begin(Reaction::Leaning, false, false));
  core::Frame::Step(assets::Crowd::Duration(size_t(Reaction::ClappingSit)) + 0.1);
  EXPECT_TRUE(begin(Reaction::Leaning, false, false));
  EXPECT_TRUE(begin(Reaction::Watching, true, false));  // a loop starts at once, and never ends by itself
  core::Frame::Step(60);
  // Even after a minute the loop counts as running and keeps a single movement out; only `restart`
  // breaks it.
  EXPECT_FALSE(begin(Reaction::Leaning, false, false));
  EXPECT_TRUE(begin(Reaction::Leaning, false, true));
}

TEST_F(ArenaTest, WeakDevicesAreSparedWhatOperatorsChoose) {
  // This list is static and shared with other tests, so it has to be empty again at the end.
  auto& hidden = foundation::QualityWrapper::QualitySettingsConfig.DisableArenaObjectsList;
  hidden = {1};
  core::Frame::Step(0.1);
  // The list is emptied before the visuals are reset, so the crowd stays hidden because of the
  // earlier frame and not because the list is read again.
  hidden.clear();
  ResetVisuals(arena, true);
  // A plain search would pass over the hidden crowd and return null, so inactive objects are
  // included.
  EXPECT_FALSE(arena.GetInChildren<assets::Crowd>(core::Including::Inactive)->GetObject().IsActive());
  EXPECT_TRUE(arena.GetTransform().Find("VideoScreens")->GetObject().IsActive());
}

TEST_F(ArenaTest, IsDecoratedBehindMenusOnly) {
  const core::SceneObject& pennants = arena.GetTransform().Find("Props/Pennants")->GetObject();
  const assets::Crowd::Spectator& one = arena.GetInChildren<assets::Crowd>()->Spectators().front();
  EXPECT_FALSE(pennants.IsActive());
  // The second argument switches the decoration: it brings out the pennants and lets the
  // spectators loop their movements. Passing false must undo both, as the arena is used for a
  // match afterwards.
  ResetVisuals(arena, true);
  EXPECT_TRUE(pennants.IsActive());
  EXPECT_TRUE(one.ownLoops);
  ResetVisuals(arena, false);
  EXPECT_FALSE(pennants.IsActive());
  EXPECT_FALSE(one.ownLoops);
}

TEST_F(ArenaTest, ItsPartsCanBeMadeOfSomethingElse) {
  const auto materialOf = [&](const char* part) {
    return arena.GetTransform()
        .Find(part)
        ->GetObject()
        .Get<render::MeshRenderer>()
        ->SharedMaterials()
        .front();
  };
  const auto wood = std::make_shared<render::Material>(), gold = std::make_shared<render::Material>();
  // Taken before the event, to show that a part which isn't named keeps its material.
  const auto posts = materialOf("Posts");
  // The stands are named twice and the first entry wins, so they become wood and not gold.
  SkinMaterialOverrideEventListener::Raise({{"Stands", wood}, {"Stands", gold}, {"Roof", gold}});
  EXPECT_EQ(materialOf("Stands"), wood);
  EXPECT_EQ(materialOf("Posts"), posts);
}

TEST_F(ArenaTest, StaysUntilAnotherIsWanted) {
  arena.Destroy();
  // Lets the fixture's arena disappear, as the last check counts the arenas in the scene.
  core::Frame::Step();
  // Both collections are empty and so have the same content; the pool has to tell them apart by
  // identity.
  const auto harbour = std::make_shared<const assets::ArenaSceneCollection>(),
             park = std::make_shared<const assets::ArenaSceneCollection>();
  ScenePool pool;
  int loaded = 0;
  const core::Connection loading = pool.Loaded.Add([&] { ++loaded; });
  EXPECT_TRUE(pool.Load(harbour, match::TerrainType::Clay));
  // A Ref turns empty when its object is destroyed, so it can be tested safely after the pool has
  // replaced the arena.
  const core::Ref<core::SceneObject> first(&pool.Arena());
  EXPECT_FALSE(pool.Load(harbour, match::TerrainType::Clay));
  EXPECT_EQ(&pool.Arena(), first);
  // The same collection with another terrain is another arena, and the old one is gone as soon as
  // Load returns.
  EXPECT_TRUE(pool.Load(harbour, match::TerrainType::Grass));
  EXPECT_FALSE(first);
  EXPECT_TRUE(pool.Load(park, match::TerrainType::Grass));
  // Four calls, but the second asked for what was there already: it returned false and raised no
  // event.
  EXPECT_EQ(loaded, 3);
  EXPECT_EQ(core::Scene::FindAllTagged("GameplayArena").size(), 1u);
}

TEST_F(ArenaTest, AReviewLooksAtTheMarkAndSeesTheLinesThroughEverything) {
  World world({"OfficialReviewVisualSystem", "CourtLinesVisualSystem"});
  world.AddPlayer(1, {0, 0, -12}).isCameraAnchor(true);
  GameEntity& ball = world.AddBall(1, {0, 1, -11}, {2, 6, 14});
  auto& view = GameplayAssetsFactory().CreateReviewCameraView();
  GameEntity& visual = world.contexts.game.CreateEntity();
  visual.AddOfficialReviewVisual(&view);
  world.contexts.game.CreateEntity().AddCourtLinesVisual(arena.Get<CourtLinesVisual>());
  auto& gameplay = core::SceneObject::Create("Camera").Add<render::Camera>();
  const core::SceneObject& lines = arena.GetTransform().Find("OfficialReviewLines")->GetObject();

  // A step without a review comes first, because the view has to be hidden by the system until one
  // begins.
  world.Step();
  EXPECT_FALSE(view.GetObject().IsActive());
  world.gameState.isOfficialReview(true);
  world.Step(2);
  ASSERT_TRUE(view.GetObject().IsActive());
  EXPECT_TRUE(lines.IsActive());
  // The review's lines take the place of the usual ones, so the two sets are never both shown
  // during a review.
  EXPECT_FALSE(arena.GetTransform().Find("Lines")->GetObject().IsActive());

  auto& review = *core::Scene::FindFirst<OfficialReviewCamera>()->GetObject().GetInChildren<render::Camera>();
  const auto& flight = ball.flightState().Trajectory();
  // The mark is where the flight first touches the ground. It must appear in the middle of the
  // picture, at 0.5 in both directions.
  const Vector3 mark = flight.PositionAtTime(flight.TimeTillNthBounce(1));
  const Vector3 seen = review.WorldToViewport(mark);
  EXPECT_NEAR(seen.x, 0.5f, 0.01f);
  EXPECT_NEAR(seen.y, 0.5f, 0.01f);
  // In the picture, the far end of the court is at the top.
  EXPECT_GT(review.WorldToViewport(mark + Vector3::Forward * 0.1f).y, 0.55f);

  // The review's camera shows the ball on the bare ground. No other camera shows this ball.
  const GameplayAssetsFactory assets;
  // A camera draws a layer if the bit with the layer's number is set in its mask. The shift binds
  // tighter than `&`, so the bit is moved down first and then singled out.
  const auto shows = [](const render::Camera& camera, const core::Behaviour& part) {
    return (camera.cullingMask >> part.GetObject().layer & 1) != 0;
  };
  const auto& ground = *arena.GetTransform().Find("Ground")->GetObject().Get<render::Renderer>();
  const auto& reviewed = *core::Scene::FindFirst<ReviewedBall>();
  const render::Camera& match = assets.CreateCamera().Camera();
  // The ground must be visible to both cameras; it shows that the differences below come from the
  // layers and not from an empty mask.
  EXPECT_TRUE(shows(review, ground) && shows(match, ground));
  EXPECT_TRUE(shows(review, reviewed) && !shows(match, reviewed));
  EXPECT_FALSE(shows(review, assets.CreateSignatureMoveCourtHighlights()));

  for (auto* camera : {&review, &gameplay}) {
    int depthTest = 0;
    const core::Connection drawn = camera->BeforeCulling.Add([&](render::Camera&) {
      // Both cameras draw the same shared material, so the value has to be set anew for each
      // camera before it renders. It is read at that moment, since afterwards it says nothing
      // about a particular camera.
      depthTest = lines.Get<render::Renderer>()->SharedMaterials().front()->GetInt("_ZTest");
    });
    camera->Render();
    EXPECT_EQ(depthTest == 8, camera == &review);
  }

  world.gameState.isOfficialReview(false);
  // The end of the review has to restore what its start changed, as the match goes on in the same
  // arena.
  world.Step(2);
  EXPECT_FALSE(view.GetObject().IsActive());
  EXPECT_FALSE(lines.IsActive());
}

}  // namespace
}  // namespace presentation
