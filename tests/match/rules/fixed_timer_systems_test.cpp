/*
 * Runs the fixed timer systems on otherwise empty contexts and follows entities until they expire.
 * A timer loses one tick per step, and at its end the timer component gives way to the expired
 * flag. The following step destroys the entity if it is marked for that, and otherwise just clears
 * the flag. TimedMatch owns the contexts and the feature, so several matches can run side by side
 * in one test.
 */
#include "match/rules/fixed_timer_systems.h"

#include <gtest/gtest.h>

#include "engine/core/random.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/model/timeout_context.h"
#include "match/simulation/systems/match_build.h"

namespace match {
namespace {

// One match that runs nothing but its timers.
class TimedMatch {
 public:
  explicit TimedMatch(int32_t seed = 0) : contexts(1, seed), _random(seed) {
    SystemRegistry registry;
    RegisterFixedTimerSystems(registry);
    MatchBuild build{.Contexts = contexts};
    _feature = std::dynamic_pointer_cast<ecs::Feature>(registry.Make("FixedTimerSystems", build));
  }

  void Step() {
    // Cleanup comes before Execute, so what a step has expired stays visible to the test until the
    // next step.
    _feature->Cleanup();
    _feature->Execute();
  }
  // A step in which timers come and go at random.
  void LiveStep() {
    Step();
    // At most three entities are added in a step, with timers below 9 ticks, so in a long run
    // expiries, removals and new arrivals keep overlapping.
    for (int32_t i = _random.Next() % 4; i > 0; --i) {
      GameEntity& entity = contexts.game.CreateEntity();
      entity.AddFixedTimer(_random.Next() % 9);
      entity.isDestroyWhenExpired(_random.Next() % 2 == 0);
    }
  }
  std::string State() const {
    std::string state;
    for (GameEntity& entity : contexts.game.GetEntities()) {
      // An entity reads as "12:3 " with three ticks left and as "12:-1! " once it has expired,
      // because its timer is gone by then. The creation index also shows differences in how many
      // entities were ever made.
      const int32_t ticks = entity.hasFixedTimer() ? entity.fixedTimer().Ticks : -1;
      state += std::to_string(entity.CreationIndex()) + ":" + std::to_string(ticks) +
               (entity.isExpired() ? "! " : " ");
    }
    return state;
  }

  RudaraContexts contexts;

 private:
  core::SeededRandom _random;
  std::shared_ptr<ecs::Feature> _feature;
};

template <class E>
void ExpectLife(TimedMatch& match, E& entity, int32_t ticks, int32_t expiresAfter) {
  entity.AddFixedTimer(ticks);
  entity.isDestroyWhenExpired(true);
  for (int32_t step = 1; step <= expiresAfter; ++step) {
    // Checked before each step, so a timer that expires too early fails as well as one that is
    // late.
    EXPECT_FALSE(entity.isExpired());
    match.Step();
  }
  EXPECT_TRUE(entity.isExpired());
  EXPECT_FALSE(entity.hasFixedTimer());
  match.Step();
  EXPECT_FALSE(entity.IsEnabled());
}

TEST(FixedTimerSystems, ExpireEntitiesAndDestroyThemAStepLater) {
  TimedMatch match;
  ExpectLife(match, match.contexts.game.CreateEntity(), 3, 3);
  ExpectLife(match, match.contexts.gameState.CreateEntity(), 1, 1);
  // A timer of 0 needs a step to be noticed and so lives as long as one of 1.
  ExpectLife(match, match.contexts.timeout.CreateEntity(), 0, 1);
  // The lowest number must count as run out too. Taking one more tick from it would overflow.
  ExpectLife(match, match.contexts.timeout.CreateEntity(), std::numeric_limits<int32_t>::min(), 1);
}

TEST(FixedTimerSystems, KeepExpiredEntitiesThatAreNotMarkedForDestruction) {
  TimedMatch match;
  GameEntity& entity = match.contexts.game.CreateEntity();
  entity.AddFixedTimer(1);
  match.Step();
  EXPECT_TRUE(entity.isExpired());
  match.Step();
  // The flag lasts for one step, so a system that reacts to it does so once per timer.
  EXPECT_FALSE(entity.isExpired());
  EXPECT_TRUE(entity.IsEnabled());
}

TEST(FixedTimerSystems, WaitWhilePaused) {
  TimedMatch match;
  GameEntity& entity = match.contexts.game.CreateEntity();
  entity.AddFixedTimer(2);
  entity.isDestroyWhenExpired(true);
  match.Step();
  entity.isPaused(true);
  for (int i = 0; i < 5; ++i) match.Step();
  // One tick of the two was used before the pause, and the five paused steps took none.
  EXPECT_EQ(entity.fixedTimer().Ticks, 1);
  entity.isPaused(false);
  match.Step();
  entity.isPaused(true);  // a paused timer stays, even if it has expired
  match.Step();
  EXPECT_TRUE(entity.isExpired());
  entity.isPaused(false);
  match.Step();
  EXPECT_FALSE(entity.IsEnabled());
}

TEST(Contexts, OfMatchesSteppedInTurnDontMix) {
  TimedMatch a(1), b(2), aAlone(1), bAlone(2);
  // Two matches take turns here, then twins with the same seeds run alone. Anything shared between
  // contexts, such as a counter or a random source, would make the results differ.
  for (int i = 0; i < 200; ++i) {
    a.LiveStep();
    b.LiveStep();
  }
  for (int i = 0; i < 200; ++i) aAlone.LiveStep();
  for (int i = 0; i < 200; ++i) bAlone.LiveStep();
  EXPECT_EQ(a.State(), aAlone.State());
  EXPECT_EQ(b.State(), bAlone.State());
  // Different seeds must differ, otherwise the two comparisons above would prove little.
  EXPECT_NE(a.State(), b.State());
}

}  // namespace
}  // namespace match
