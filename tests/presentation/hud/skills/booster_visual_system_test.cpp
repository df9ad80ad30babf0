#include "assets/characters/look.h"
#include "engine/core/engine_test.h"
#include "match/model/components/boosters_component.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "match/simulation/match_world.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/hud/hud_systems.h"
#include "presentation/hud/skills/energy_drink_button.h"

namespace presentation {
namespace {

struct Drinks final : match::IMetagameBoostersConfig {
  const match::BoosterConfig* GetBoosterConfig(std::string_view id) const override {
    return id == "drink" ? &Drink : nullptr;
  }
  const match::BoosterConfig Drink{.Id = "drink", .Type = match::BoosterType::ENERGY_DRINK};
};

struct Button final : IGameplayEnergyDrinkButtonViewController {
  void UpdateEnergyDrinkState(float cooldownSeconds, int32_t currentAmount) override {
    State = {cooldownSeconds, currentAmount};
  }
  void DisplayEnergyDrink() override { IsShown = true; }
  void HideEnergyDrink() override { IsShown = false; }
  std::pair<float, int32_t> State;
  bool IsShown = false;
};

struct BoosterVisualSystemTest : core::EngineTest {
  match::testing::MatchWorld world{
      {"BoosterVisualSystem"}, 7, [](match::SystemRegistry& registry, core::Services&) {
        RegisterHudSystems(registry);
      }};
  // Adds a player with three drinks, some of them used up.
  match::GameEntity& AddPlayer(int32_t id, int32_t consumed) {
    match::GameEntity& player = world.AddPlayer(id, {});
    player.AddCharacterVisual(&CharacterGameplayVisual::Create({}, id, nullptr), 1, core::Vector2{});
    match::GameEntity& boosters = world.contexts.game.CreateEntity();
    boosters.AddBoosters(id, {{"drink", 3, consumed}, {"something else", 9, 0}});
    boosters.AddFixedTimer(40);
    return player;
  }
};

TEST_F(BoosterVisualSystemTest, TheButtonIsThereDuringRalliesAndShowsTheLocalPlayersDrinks) {
  world.config->BoostersConfig = std::make_shared<Drinks>();
  const auto button = std::make_shared<Button>();
  world.contexts.game.CreateEntity().AddEnergyDrinkViewController(button);
  AddPlayer(1, 1).isHomeTeam(true);
  AddPlayer(2, 3);

  world.gameState.AddStartRally(1);
  world.Step();
  EXPECT_EQ(button->State, std::pair(2.f, 2));
  EXPECT_TRUE(button->IsShown);
  world.gameState.RemoveStartRally();
  world.gameState.AddEndGame(match::Team::A, {});
  world.Step();
  EXPECT_FALSE(button->IsShown);
}

}  // namespace
}  // namespace presentation
