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

// A match's own time, in seconds: many matches run in one process, each at its pace. Its loop keeps it. A
// root that looks ahead takes over its match's.
struct MatchTime {
  float FixedStep = 0.05f;  // one tick of the simulation, unscaled
  double Now = 0;           // since the match was set up
  float FrameStep = 0;      // of the frame being shown

  // A server's match plays no quiet steps (see ServerGameLoop). Whoever acts at a certain step without an
  // input or a timer that ends says in every one before how many are left. Too early does no harm.
  void DueIn(int32_t steps) {
    if (steps > 0) StepsLeft = std::min(StepsLeft, steps);
  }
  int32_t StepsLeft = 0;  // until somebody is due
};

// The whole state of one match. Every match has a root of its own, and so has every simulation that looks
// ahead.
class Contexts {
  struct Worlds;  // keeps this header light: who uses a context includes its header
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

  // Destroys every entity, the time scale's and the seed's too. Costs no more than what lives, so a root that
  // was reset serves again. Clear the collectors first if reactive systems ran on it.
  void Reset();
  void ClearCollectors();
  uint64_t Changes() const;  // of all contexts
};

// The root that matches run on: with a time scale, and a seed unless nothing is drawn.
class RudaraContexts : public Contexts {
 public:
  explicit RudaraContexts(float factor);
  RudaraContexts(float factor, int32_t randomSeed);
};

}  // namespace match
