/*
 * Times basic operations of the entity contexts: reading a component, toggling a flag, replacing
 * an indexed component, and creating or resetting the whole root. Each benchmark works on contexts
 * of its own, so none sees the entities or groups of another.
 */
#include <benchmark/benchmark.h>

#include "engine/core/vector.h"
#include "match/model/components/ball_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {
namespace {

void ReadComponent(benchmark::State& state) {
  GameContext game;
  GameEntity& ball = game.CreateEntity();
  ball.AddBall(1, 0, 0);
  for (auto _ : state) {
    // Lets the address escape, so that the compiler must read the component again in each
    // iteration.
    benchmark::DoNotOptimize(&ball);
    benchmark::DoNotOptimize(ball.ball().ParametricTime);
  }
}
BENCHMARK(ReadComponent);

// A flag that many systems use, like Clockable. Most of their groups require something else, too.
void ToggleFlagWatchedBy45Groups(benchmark::State& state) {
  GameContext game;
  for (uint16_t i = 0; i < 45; ++i) {
    // Uses the ids 0, 8, 16 and so on up to 352, so no two groups are the same. Every third one
    // excludes the other component, and the remaining 30 require it.
    const ecs::Holding<GameEntity> other{uint16_t(i * 8)};
    game.GetGroup(i % 3 == 0 ? GameMatcher::Clockable.NoneOf(other)
                             : GameMatcher::AllOf(GameMatcher::Clockable, other));
  }
  GameEntity& player = game.CreateEntity();
  player.AddPlayer(1, {});
  for (auto _ : state) player.isClockable(!player.isClockable());
}
BENCHMARK(ToggleFlagWatchedBy45Groups);

void ReplaceIndexedComponent(benchmark::State& state) {
  GameContext game;
  // Taken before the ball exists and counted after the loop, so it is alive during every
  // replacement.
  const auto balls = game.GetEntitiesWithBall(1);
  GameEntity& ball = game.CreateEntity();
  ball.AddBall(1, 0, 0);
  for (auto _ : state) ball.ReplaceBall(1, 2, 3);
  benchmark::DoNotOptimize(balls.Count());
}
BENCHMARK(ReplaceIndexedComponent);

void CreateRoot(benchmark::State& state) {
  // Includes the destructor, as the contexts live for one iteration.
  for (auto _ : state) RudaraContexts contexts(1, 42);
}
BENCHMARK(CreateRoot);

void ResetRoot(benchmark::State& state) {
  RudaraContexts contexts(1, 42);
  for (auto _ : state) {
    contexts.Reset();
    // Writes to the context again, so that the next Reset doesn't meet an untouched one.
    contexts.game.SetTimeScale(1);
  }
}
BENCHMARK(ResetRoot);

}  // namespace
}  // namespace match
