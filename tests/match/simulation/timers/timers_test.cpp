/*
 * Checks the bookkeeping that runs on each simulation step: timers that run out, clocks that tick,
 * the record of stretches without timers and the count of players. The tests pick systems by name,
 * or build one directly, so that only the behavior in question is driven. Expected values follow
 * from the number of steps, so adding or dropping a step shifts them.
 */
#include "match/model/components/timeouts_health_component.h"
#include "match/simulation/match_world.h"
#include "match/simulation/timers/player_counter_system.h"

namespace match::testing {
namespace {

TEST(Timers, ExpireForOneFrame) {
  MatchWorld world({"TimerSystems"});
  world.contexts.time.FrameStep = 0.25f;
  GameEntity& message = world.contexts.game.CreateEntity();
  GameEntity& camera = world.contexts.game.CreateEntity();
  message.isDestroyWhenExpired(true);
  for (GameEntity* entity : {&message, &camera}) entity->AddTimer(0.5f);
  // Half a second at 0.25 s a frame takes two steps, so nothing has expired after this one.
  world.Step();
  EXPECT_FALSE(message.isExpired());
  world.Step();
  EXPECT_TRUE(message.isExpired() && camera.isExpired());
  EXPECT_FALSE(camera.hasTimer());
  camera.AddTimer(0.25f);
  world.Step();
  // Destruction comes one step after expiry, which leaves other systems a frame in which to see
  // the expired message.
  EXPECT_FALSE(message.IsEnabled());
  EXPECT_TRUE(camera.isExpired());  // expired again: its new timer has run out, too
}

TEST(Clocks, AllAdvanceOnAClientAndOnlyTheMatchsOwnOnAServer) {
  const struct {
    std::vector<SystemId> systems;
    int32_t ofPlayer;
  } cases[] = {{{"EnableClockableSystem", "ClockSystem", "DisableClockableSystem"}, 1},
               {{"MatchClockSystem"}, 0}};
  for (const auto& c : cases) {
    RudaraContexts contexts(1);
    GameEntity& player = contexts.game.CreateEntity();
    GameEntity& match = contexts.game.CreateEntity();
    GameStateEntity& state = contexts.gameState.CreateEntity();
    player.AddClock(0);
    match.AddClock(0);
    match.isGlobalClock(true);
    state.AddClock(0);
    SystemRegistry registry;
    RegisterSimulationSystems(registry);
    MatchBuild build{.Contexts = contexts};
    registry.MakeFeature("", c.systems, build)->Execute();
    EXPECT_EQ(match.clock().Tick, 1);
    EXPECT_EQ(state.clock().Tick, 1);
    EXPECT_EQ(player.clock().Tick, c.ofPlayer);
    // The enabling system's marks must be gone by the end of the feature, or they would leak into
    // the next tick.
    EXPECT_FALSE(player.isClockable() || match.isClockable() || state.isClockable());
  }
}

TEST(TimeoutHealth, RemembersTheLongestTimeWithoutTimers) {
  MatchWorld world({"TimeoutHealthSystem"});
  GameEntity& clock = world.contexts.game.CreateEntity();
  clock.AddClock(0);
  clock.isGlobalClock(true);
  clock.isClockable(true);
  TimeoutEntity& entity = world.contexts.timeout.CreateEntity();
  entity.AddTimeoutsHealth(0, 0, 0, 0);
  const auto step = [&](int32_t busy, int32_t idle) {
    // A timer of 99 is far longer than the longest busy stretch of 10 steps, so the removal below
    // is what ends it.
    world.gameState.AddFixedTimer(99);
    world.Step(busy);
    world.gameState.RemoveFixedTimer();
    world.Step(idle);
    return std::pair{entity.timeoutsHealth().MaxTicksUnhealthy,
                     entity.timeoutsHealth().MaxUnhealthyGlobalTickBegin};
  };
  // Ticks 1 to 10 are busy and 11 to 14 idle: four idle ticks, beginning at 11.
  EXPECT_EQ(step(10, 4), (std::pair{4, 11}));
  EXPECT_EQ(step(1, 3), (std::pair{4, 11}));
  // The shorter gap at 16 to 18 left the record alone. Tick 19 is busy, then 20 to 24 make five,
  // which beats four and moves the beginning, too.
  EXPECT_EQ(step(1, 5), (std::pair{5, 20}));
}

TEST(PlayerCounter, ReportsAThirdPlayerOnce) {
  RudaraContexts contexts(1);
  std::vector<int32_t> reports;
  PlayerCounterSystem system(contexts, [&](int32_t count) { reports.push_back(count); });
  for (int32_t id = 1; id <= 4; ++id) {
    contexts.game.CreateEntity().AddPlayer(id, {});
    system.Execute();
  }
  // One element of value 3, not three elements: the fourth player adds no report.
  EXPECT_EQ(reports, std::vector<int32_t>{3});
}

}  // namespace
}  // namespace match::testing
