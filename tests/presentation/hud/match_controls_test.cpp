/*
 * Tests small controls of the match one by one: the energy drink button, the stored side of that
 * button, the hold handler and the tutorial's progress. They share just a driver and a canvas.
 * Each test plays the part of the match itself, passing in the state, the clock or the goal and
 * watching the callbacks or the screen.
 */
#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "engine/ui/enclosures.h"
#include "match/model/player_booster.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "presentation/hud/hold_to_reveal_handler.h"
#include "presentation/hud/skills/booster_preferences.h"
#include "presentation/hud/skills/energy_drink_button_view.h"
#include "presentation/hud/tutorial_progress_view.h"

namespace presentation {
namespace {

struct MatchControlsTest : core::EngineTest {
  ui::Driver t;
  ui::Canvas& canvas = ui::Canvas::Create("Match");
};

TEST_F(MatchControlsTest, AnEnergyDrinkIsDrunkOnceAndThenCoolsDown) {
  const match::BoosterConfig drink{.Effects = {{"cooldownTimeSec", 10.f}}};
  GameplayEnergyDrinkButtonViewController button(GameplayEnergyDrinkButtonView::Create(canvas.GetTransform()),
                                                 canvas.GetTransform(), drink);
  int drunk = 0;
  button.Setup({.InitialAmount = 2}, [&] { ++drunk; });
  // The first number is the cooldown still to run, the second the drinks left. A tap counts when
  // the first is 0 and the second isn't: 2.5 and 1 is refused below, 0 and 1 is accepted, 0 and 0
  // is refused.
  button.UpdateEnergyDrinkState(0, 2);
  t.Click("EnergyDrinkButton");
  t.Click("EnergyDrinkButton");  // ignored until the match has answered
  EXPECT_EQ(drunk, 1);
  t.Step(0.6);
  button.UpdateEnergyDrinkState(2.5f, 1);
  t.Click("EnergyDrinkButton");
  EXPECT_EQ(drunk, 1);
  t.Step(0.3);
  button.UpdateEnergyDrinkState(0, 1);
  t.Click("EnergyDrinkButton");
  EXPECT_EQ(drunk, 2);
  t.Step(0.6);
  button.UpdateEnergyDrinkState(0, 0);  // none is left
  t.Click("EnergyDrinkButton");
  EXPECT_EQ(drunk, 2);
}

TEST_F(MatchControlsTest, AnEnergyDrinkThatIsReadyShakesAlsoOnSlowPhones) {
  auto& button = GameplayEnergyDrinkButtonView::Create(canvas.GetTransform());
  button.SetCooldown(0, 0, 1);
  constexpr int frameRate = 15;
  float lean = 0;
  for (int frame = 0; frame < frameRate; ++frame) {
    // Whole frames of a fifteenth of a second are stepped, since a shake that is too quick would
    // fall between them.
    core::Frame::Step(1.0 / frameRate);
    for (const core::SceneObject* part : button.GetObject().Tree())
      lean = std::max(lean, std::abs(part->GetTransform().LocalRotation().z));
  }
  // The z of a rotation about that axis is the sine of half the angle, so 0.03 is about 3.4
  // degrees. The largest value is kept because the shake also passes through upright.
  EXPECT_GT(lean, 0.03f);  // more than three degrees
}

TEST_F(MatchControlsTest, TheButtonsSideIsRememberedByName) {
  using enum GameplayBoosterButtonPlacement;
  EXPECT_EQ(GameplayBoosterPreferences::EnergyDrinkButtonPlacement(), Right);
  EXPECT_EQ(core::Preferences::GetText(GameplayBoosterPreferences::Key), "Right");
  // A name in lower case is understood as well.
  core::Preferences::SetText(GameplayBoosterPreferences::Key, "left");
  EXPECT_EQ(GameplayBoosterPreferences::EnergyDrinkButtonPlacement(), Left);
}

TEST_F(MatchControlsTest, AHoldIsToldOnceWithItsLength) {
  auto& hold = canvas.GetObject().Add<HoldToRevealHandler>();
  float now = 10;
  std::vector<float> told;
  // A start is noted as -1, which no length can be. The press at 11 doesn't restart the hold, so
  // the release at 12.5 tells 2.5. Disabling ends the next hold, whose length of 3 - 12.5 is
  // raised to 0.
  hold.Setup([&] { told.push_back(-1); }, [&](float seconds) { told.push_back(seconds); },
             [&] { return now; });
  hold.Press();
  now = 11;
  hold.Press();  // pressed with the gamepad, too
  now = 12.5f;
  hold.Release();
  hold.Release();
  hold.Press();
  now = 3;  // the clock was set back
  hold.SetEnabled(false);
  EXPECT_EQ(told, (std::vector<float>{-1, 2.5f, -1, 0}));
}

TEST_F(MatchControlsTest, ProgressNamesTheScoreAndFadesAtItsGoal) {
  auto& progress = GameplayTutorialProgressView::Create(canvas.GetTransform());
  const auto alpha = [&] { return progress.GetObject().Get<ui::Group>()->alpha; };
  progress.GoalSetup(3, "{0} of {1}", "{0} points");
  EXPECT_EQ(t.Read("TutorialProgress"), "0 of 3");
  progress.GoalUpdate(2);
  EXPECT_EQ(t.Read("TutorialProgress"), "2 points");
  progress.GoalComplete();
  t.Step(0.5);
  EXPECT_LT(alpha(), 1);
  // A new goal must stop the fade and bring back the full alpha.
  progress.GoalSetup(4, "", "{0}");  // while the old goal is still fading
  t.Step(1);
  EXPECT_EQ(alpha(), 1);
  progress.GoalUpdate(5);  // more than the goal
  EXPECT_EQ(alpha(), 1);
}

}  // namespace
}  // namespace presentation
