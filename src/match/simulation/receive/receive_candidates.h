#pragma once

#include "engine/core/rect.h"
#include "match/simulation/receive/receive_data.h"

namespace match {

class FlightStateComponent;
class GameEntity;
class IMaxReachWrapper;
struct PlayerStartReceiveState;

// Every way in which a player may receive a ball: from which place, at which moment of the flight, with which
// side, and how good each of them is. It keeps its memory, so that a search allocates nothing.
class ReceiveCandidates {
 public:
  static constexpr int32_t VolleyBallPositionSamples = 10, BouncedBallPositionSamples = 20;
  using Samples = std::array<BallPositionData, VolleyBallPositionSamples + BouncedBallPositionSamples>;

  // The player can do nothing for `unableToMove` seconds. Only places within the walk area count.
  void Find(const GameEntity& player, const core::Rect& walkArea, const FlightStateComponent& flight,
            float unableToMove, const PlayerStartReceiveState& start, const IMaxReachWrapper& maxReach);

  // Results of the last search: the sampled moments of the flight, and all candidates.
  const Samples& BallPositions() const { return _ballPositions; }
  std::span<const ScoreData> Scores() const { return _scores; }

  // The best candidate, and the ones to try with the string's skills if the best is out of reach.
  struct Picks {
    const ScoreData* Best = nullptr;
    const ScoreData* LongCatch = nullptr;   // for a player who runs faster; may be null
    const ScoreData* QuickCatch = nullptr;  // for a player who swings earlier; may be null
  };
  Picks PickBest() const;

  // The distances to try are reach + i · step, for i from −internal to external − 1.
  struct Limits {
    int32_t Internal, External;
  };
  static Limits ReachLimits(float reach, float maxReach, float maxHandicapped, float stepRatio, float step);

 private:
  struct Receiver;
  struct Stroke;

  void SampleFlight(const Receiver& receiver, int32_t first, int32_t count, float from, float to);
  void FindSmashPosition(const Receiver& receiver, BallPositionData& ball);
  void FindFrontAndBackhandPositions(const Receiver& receiver, const BallPositionData& ball,
                                     const IMaxReachWrapper& maxReach);
  void Add(const Receiver& receiver, const Stroke& stroke, core::Vector3 receivePosition,
           float strokeDistance);
  void AddDespairReceivePosition(const Receiver& receiver);

  Samples _ballPositions;
  std::vector<ScoreData> _scores;
};

}  // namespace match
