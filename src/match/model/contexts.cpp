/*
 * Owns a match's seven contexts in one heap object and exposes them through references. Reset,
 * ClearCollectors and Changes walk the same list of them, so they treat all alike. RudaraContexts
 * then adds the time scale and, where needed, the seed.
 */
#include "match/model/contexts.h"

#include "match/model/components/time_scale_component.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/model/history_context.h"
#include "match/model/input_context.h"
#include "match/model/remote_state_context.h"
#include "match/model/replay_context.h"
#include "match/model/timeout_context.h"

namespace match {

struct Contexts::Worlds {
  GameContext game;
  GameStateContext gameState;
  HistoryContext history;
  InputContext input;
  RemoteStateContext remoteState;
  ReplayContext replay;
  TimeoutContext timeout;

  // A new context must be added here as well, or it would be neither reset nor counted in Changes.
  std::array<ecs::Context*, 7> All() {
    return {&game, &gameState, &history, &input, &remoteState, &replay, &timeout};
  }
};

// The references bind to members of Worlds, so _worlds has to be initialized first. The class
// declares it before them for that reason.
Contexts::Contexts()
    : _worlds(std::make_unique<Worlds>()),
      game(_worlds->game),
      gameState(_worlds->gameState),
      history(_worlds->history),
      input(_worlds->input),
      remoteState(_worlds->remoteState),
      replay(_worlds->replay),
      timeout(_worlds->timeout) {}

// Defined here because unique_ptr can only delete Worlds where that type is complete.
Contexts::~Contexts() = default;

// Leaves `time` and `random` as they are; whoever reuses the Contexts must set those separately.
void Contexts::Reset() {
  for (ecs::Context* context : _worlds->All()) context->Reset();
}

void Contexts::ClearCollectors() {
  for (ecs::Context* context : _worlds->All()) context->ClearCollectors();
}

uint64_t Contexts::Changes() const {
  uint64_t changes = 0;
  for (const ecs::Context* context : _worlds->All()) changes += context->Changes();
  return changes;
}

// A step of 0.05 s at factor 2 gives 0.1 s. Reset destroys the time scale's entity, so set the
// scale again before calling this.
float Contexts::ScaledFixedStep() const { return time.FixedStep * game.timeScale().Factor; }

RudaraContexts::RudaraContexts(float factor) { game.SetTimeScale(factor); }

RudaraContexts::RudaraContexts(float factor, int32_t randomSeed) : RudaraContexts(factor) {
  // The seed goes both into the game context and into `random`, so the two agree from the start.
  game.SetSeed(randomSeed);
  random = MatchRandom(randomSeed);
}

}  // namespace match
