#pragma once

#include "match/model/match_random.h"

namespace match {

class GameContext;
class GameStateContext;
class HistoryContext;
class InputContext;
class RemoteStateContext;
class ReplayContext;
class TimeoutContext;

// A match's own time, in seconds, because many matches run in one process, each at its own pace. The match's
// loop updates it. Simulations that look ahead copy it from their match.
struct MatchTime {
  float FixedStep = 0.05f;  // one tick of the simulation, unscaled
  double Now = 0;           // since the match was set up
  float FrameStep = 0;      // of the frame being shown

  // Servers leave out quiet steps (see ServerGameLoop). A system that acts at a certain step, without an
  // input or an expiring timer, must call this in each step that it runs until then, with the number of steps
  // left. A number that is too small does no harm.
  void RequireStepIn(int32_t steps) {
    if (steps > 0) StepsLeft = std::min(StepsLeft, steps);
  }
  int32_t StepsLeft = 0;  // until a system has to run again
};

// The whole state of one match. Each match has its own Contexts, and so has each simulation that looks ahead.
class Contexts {
  struct Worlds;  // keeps this header light: users of a context include its header
  const std::unique_ptr<Worlds> _worlds;

 public:
  Contexts();
  ~Contexts();

  GameContext& game;
  GameStateContext& gameState;
  HistoryContext& history;
  InputContext& input;
  RemoteStateContext& remoteState;
  ReplayContext& replay;
  TimeoutContext& timeout;

  MatchTime time;
  MatchRandom random{0};
  float ScaledFixedStep() const;  // by the match's time scale

  // Destroys every entity, including those of the time scale and the seed. Costs little, so Contexts can be
  // reused. Call ClearCollectors first if reactive systems ran on them.
  void Reset();
  void ClearCollectors();
  uint64_t Changes() const;  // of all contexts
};

// Contexts as matches need them: with a time scale, and with a seed unless nothing in them is random.
class RudaraContexts : public Contexts {
 public:
  explicit RudaraContexts(float factor);
  RudaraContexts(float factor, int32_t randomSeed);
};

}  // namespace match
