#include "engine/core/application.h"
#include "engine/core/engine_test.h"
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

}  // namespace
}  // namespace modes
