#include "engine/core/application.h"
#include "engine/core/engine_test.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/forfeit_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "modes/boss_mode/boss_mode_giant_view_systems.h"

namespace modes {
namespace {

struct BossModeAbsenceTest : core::EngineTest {
  static inline core::DateTime now = core::DateTime::UnixEpoch;
  static void StayAway(int seconds) {
    core::Application::SetPaused(true);
    now = now + std::chrono::seconds(seconds);
    core::Application::SetPaused(false);
  }
};

TEST_F(BossModeAbsenceTest, WhoeverStaysAwayTooLongGivesUp) {
  match::Contexts contexts;
  match::GameEntity& player = contexts.game.CreateEntity();
  player.AddPlayer(1, {});
  player.isLocalPlayer(true);
  player.AddClock(40);
  BossModeAbsenceSystem system(contexts, [] { return now; });
  StayAway(19);
  system.Execute();
  EXPECT_TRUE(contexts.input.GetEntitiesWithForfeitInput(1).IsEmpty());
  StayAway(20);
  system.Execute();
  system.Execute();
  EXPECT_EQ(contexts.input.GetEntitiesWithForfeitInput(1).Single().forfeitInput().SimulationTick, 41);
}

TEST(BossModeDrinkTrackingSystem, TellsOfEachDrinkOfThePlayersOnce) {
  match::Contexts contexts;
  for (const int id : {1, 2}) {
    match::GameEntity& player = contexts.game.CreateEntity();
    player.AddPlayer(id, {});
    player.isLocalPlayer(id == 1);
    contexts.game.CreateEntity().AddBoosters(id, {{"drink", 3, 0}});
  }
  std::string used;
  BossModeDrinkTrackingSystem system(
      contexts, std::make_shared<BossModeCallbacks>(
                    BossModeCallbacks{.DrinkUsed = [&](const std::string& id) { used += id + " "; }}));
  const auto drink = [&](int id) {
    ++contexts.game.GetEntitiesWithBoosters(id).Single().boosters().EquippedBoosters.front().ConsumedAmount;
    system.Execute();
    system.Execute();
  };
  drink(1);
  drink(2);
  EXPECT_EQ(used, "drink ");
  drink(1);
  EXPECT_EQ(used, "drink drink ");
}

}  // namespace
}  // namespace modes
