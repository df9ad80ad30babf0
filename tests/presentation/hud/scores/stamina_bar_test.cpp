#include "presentation/hud/scores/stamina_bar.h"

#include "engine/core/engine_test.h"
#include "engine/ui/bar.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"

namespace presentation {
namespace {

struct StaminaBarTest : core::EngineTest {
  ui::Driver t;
  GameplayStaminaBarView& bar =
      GameplayStaminaBarView::Create(ui::Canvas::Create("Match").GetTransform(), false);
  float Value(const char* part) const { return t.Get<ui::Bar>(part).value; }
  void Show(float stamina, float drink, double seconds) {
    bar.SetStamina(stamina, drink);
    bar.SetRegularEffect();
    bar.SetHandicappedEffect();
    t.Step(seconds);
  }
};

TEST_F(StaminaBarTest, StaminaFromADrinkIsShownApartFromThePlayersOwn) {
  bar.Setup(100, 1, 100);
  Show(20, 0, 0.1);
  EXPECT_TRUE(t.Shown("drops")) << "the player is exhausted";
  Show(60, 40, 0.1);
  EXPECT_TRUE(t.Shown("shine"));
  EXPECT_FALSE(t.Shown("energyDrink")) << "it comes after the light";
  t.Step(2);
  Show(60, 40, 0.1);
  EXPECT_FLOAT_EQ(Value("bar"), 0.6f);
  EXPECT_TRUE(t.Shown("energyDrink"));
  EXPECT_FALSE(t.Shown("shine"));
  EXPECT_TRUE(t.Shown("drops"));
  Show(60, 0, 0.1);
  EXPECT_FALSE(t.Shown("drops"));
  EXPECT_FALSE(t.Shown("energyDrink"));
}

TEST_F(StaminaBarTest, ABuffIsUsedUpFirst) {
  const auto throbs = [&] { return t.Find("staminaIcon").LocalScale().x > 1; };
  bar.Setup(120, 1.2f, 120);
  Show(110, 0, 0.2);
  EXPECT_NEAR(Value("buff"), 0.1f, 1e-5);
  EXPECT_FLOAT_EQ(Value("bar"), 1);
  EXPECT_TRUE(throbs());
  Show(80, 0, 0.2);
  EXPECT_EQ(Value("buff"), 0);
  EXPECT_FLOAT_EQ(Value("bar"), 0.8f);
  EXPECT_FALSE(throbs());
}

TEST_F(StaminaBarTest, AFreezeShowsFromAStrokeToItsEnd) {
  struct Case {
    bool shouldPlay, isActive, isShown;
  };
  for (const Case& c :
       {Case{false, true, false}, {true, true, true}, {false, true, true}, {false, false, false}}) {
    bar.SetFreezeEffect(c.shouldPlay, c.isActive);
    EXPECT_EQ(t.Shown("frost"), c.isShown);
  }
}

}  // namespace
}  // namespace presentation
