/*
 * Checks the exact text that the debug HUD builds from the components of a match, and the points
 * that ArcDrawer lays on a circle. The fixture hands its view to the world through an entity; a
 * test then adds components, and ShownAfter runs one step and reads the label back. The switches
 * for the sections are static and so outlive a view, which is why a test turns on what it needs
 * and the fixture's destructor clears them again.
 */
#include "engine/ui/text.h"
#include "match/model/components/aim_component.h"
#include "match/model/components/cant_keep_up_component.h"
#include "match/model/components/random_polar_input_type_component.h"
#include "match/model/components/smash360_component.h"
#include "match/model/swipe_buffer.h"
#include "presentation/devtools/arc_drawer.h"
#include "presentation/devtools/debug_hud_view.h"
#include "presentation/presentation_world.h"

namespace devtools {
namespace {

struct DebugHUDTest : core::EngineTest {
  DebugHUDTest() {
    view = &DebugHUDView::Create(core::SceneObject::Create("Screen").GetTransform());
    world.contexts.game.CreateEntity().AddDebugHud(view);
  }
  // The flags are static, so without this reset the next test would start with the sections that
  // this one enabled.
  ~DebugHUDTest() override { DebugHUDView::EnabledText = EnabledTextFlags::None; }

  // Moves the clock before the step, so the systems already see the new time. With 0 seconds the
  // step still runs, which lets a test look at a change of components alone.
  std::string ShownAfter(double seconds) {
    world.contexts.time.Now += seconds;
    world.Step();
    return view->GetObject().GetInChildren<ui::Text>()->GetText();
  }
  static void Enable(std::initializer_list<EnabledTextFlags> sections) {
    for (const EnabledTextFlags section : sections) DebugHUDView::EnabledText |= section;
  }

  // Must stay above the two players: members are initialised in the order of their declaration,
  // and both initialisers call the world.
  presentation::testing::PresentationWorld world{"DebugHUDSystem"};
  match::GameEntity& you = world.AddShownPlayer(1, {0, 0, -11});
  match::GameEntity& opponent = world.AddShownPlayer(2, {0, 0, 11});
  core::Ref<DebugHUDView> view;
};

TEST_F(DebugHUDTest, ScoresOfTheOpponentsStrokeTakeTheSettingsPlaceForThreeSeconds) {
  Enable({EnabledTextFlags::RemoteConfigText, EnabledTextFlags::AdjustedScore});
  world.contexts.time.Now = 10;
  world.contexts.gameState.CreateEntity().AddStartRally(1);
  EXPECT_EQ(ShownAfter(0),
            "MaxTTL: 2, General Latency Tolerance: 0.7, Receive Tolerance: 0.7, Stroke Time Tolerance: 0.5, "
            "Min Stroke Time: 0.1 ");

  match::GameEntity& ball = world.AddBall(2, {0, 1, 0}, {0, 0, -10});
  ball.AddBallScore(60, 50, 30, 5, -20, 0);
  // The adjusted score starts from the 50 of the plain score: 50 + 30 - 2.6 + 22.6 = 100. The
  // parts are shown rounded, with a sign and as a share of that sum, so -2.6 appears as -3 (-3%)
  // and 22.6 as +23 (23%).
  ball.AddBallAdjustedScore(30, -2.6f, 22.6f);
  world.Receive(1);
  EXPECT_EQ(ShownAfter(0),
            "adjusted score 100   angle: +30 (30%)   input: -3 (-3%)   power: +23 (23%)\n"
            "score 50   h: 5   dist.: -20 (-50%)   speed: +30 (50%)   handicap: 0");
  // The clock stands 2.9 s after the scores appeared here, and 3.1 s after on the next line. The
  // settings don't return when the scores go; the text is empty.
  EXPECT_NE(ShownAfter(2.9), "");
  EXPECT_EQ(ShownAfter(0.2), "");
  // With the ball gone there are no scores to read when the next ball is received, and the old
  // ones must not show up again.
  ball.Destroy();
  world.Receive(1);  // the next serve
  EXPECT_EQ(ShownAfter(0), "");
}

TEST_F(DebugHUDTest, TheErrorOfYourLastStrokeHasASwitchOfItsOwn) {
  you.isLocalPlayer(true);
  // The text has another order than these arguments: 1.5, the fourth, comes first as the error,
  // followed by 0.25, 0.5 and -30.
  you.AddRandomPolarInputType(false, 0.25f, 0.5f, 1.5f, -30);
  opponent.AddRandomPolarInputType(true, 0, 0, 0, 0);
  // No section is enabled in this test, and the opponent's component doesn't bring up a text
  // either. What is missing is ShowDebug on the local player's component.
  EXPECT_EQ(ShownAfter(0), "");
  you.randomPolarInputType().ShowDebug = true;
  EXPECT_EQ(ShownAfter(0), "error 1.500   rand: 0.250   c: 0.500   angle: -30");
}

TEST_F(DebugHUDTest, LaterPlayersAndSectionsStandOnTop) {
  Enable({EnabledTextFlags::SwipeText, EnabledTextFlags::SignatureMove});
  const auto swipe = std::make_shared<match::SwipeBuffer>();
  world.contexts.game.CreateEntity().AddSwipe(swipe);
  you.isLocalPlayer(true);
  you.isSwipeTime(true);
  // The 0.75 comes back in the last line of the text as the normalised speed of 75%; it isn't
  // worked out from the points of the swipe.
  you.AddAim({{}, 0, 0, 0.75f, {}, 0, 0, 0, {}, {}});
  EXPECT_EQ(ShownAfter(1), "");  // a single point gives no speed
  swipe->AddPoint({0, 0}, 0);
  // The two points are 0.125 s apart, which the text gives as 125.00ms.
  swipe->AddPoint({0, 100}, 0.125f);

  // 1.5 is shown as a critical bonus of +50% and 0.25 as a chance of 25%. No ball exists in this
  // test, hence "Ball: none".
  you.AddSmash360(1.5f, 0.25f, 40, false, 0, -1);
  opponent.AddCantKeepUp(1, 1, 5, false);
  opponent.AddSignatureMoveTrigger(true, 3);
  // Only the forehand gets a bonus, so only its line has an arrow from the old to the new values;
  // the other two strokes show a single white pair.
  opponent.gameplayAttributes().CharacterAttributes->UpdateStrokeBonus(match::StrokeType::Forehand, 1.25f, 1);
  // Read from the bottom: the swipe, then the first player, then the second. A new section is put
  // before the text so far.
  EXPECT_EQ(ShownAfter(1),
            "[<b>Opponent</b>] <b><color=#11FF11>CntKpUp</color></b>\n"
            "<b>For</b>:<color=#FFCC99>Pwr:1.000 Acc:1.000</color> -> "
            "<color=#99CCFF>Pwr:1.250 Acc:1.000</color>\n"
            "<b>Bac</b>:<color=#FFFFFF>Pwr:1.000 Acc:1.000</color>\n"
            "<b>Vol</b>:<color=#FFFFFF>Pwr:1.000 Acc:1.000</color>\n"
            "3/5\n"
            "[<b>You</b>] <b><color=#FF1111>Sm360</color> (chance: 25%)</b>\n"
            "Critical: +50%\n"
            "Ball: none\n"
            "Swipe Time: 125.00ms   &   Norm Speed: 75%");
}

TEST(ArcDrawer, ClosesCirclesAndDrawsShortArcsFiner) {
  std::vector<core::Vector3> points;
  EXPECT_EQ(ArcDrawer::Draw(points, {.Center = {1, 0, 0}, .Points = 16, .Radius = 2}), 32);
  // An arc begins on the x axis: centre 1 plus radius 2 gives x = 3. A full circle also ends
  // there, so the line has no gap.
  EXPECT_LT(Distance(points.front(), {3, 0, 0}), 1e-5f);
  EXPECT_LT(Distance(points.front(), points.back()), 1e-5f);
  // A quarter of the angle gets four times the points of the full circle, 128 instead of 32. The
  // default radius is 1 and the turn goes from x to y, as the last point shows.
  EXPECT_EQ(ArcDrawer::Draw(points, {.Points = 16, .ArcAngle = 90}), 128);
  EXPECT_LT(Distance(points.back(), {0, 1, 0}), 1e-5f);
  // An arc without an angle yields no points, so a caller has to expect a count of zero.
  EXPECT_EQ(ArcDrawer::Draw(points, {.Points = 16, .ArcAngle = 0}), 0);
}

}  // namespace
}  // namespace devtools
