#pragma once

#include "engine/core/behaviour.h"
#include "match/simulation/players/automatic_walk_drawer.h"
#include "match/simulation/receive/receive_heatmap_drawer.h"

// Draws a match's decisions over its picture.
namespace devtools {

// Draws where the player walks after a stroke, and why.
class AutomaticWalkDrawer : public core::Behaviour, public match::IAutomaticWalkDrawer {
 public:
  static AutomaticWalkDrawer& Create();
  void Draw(core::Vector3 strokePosition, core::Vector3 targetPosition, core::Vector3 walkPosition,
            core::Vector3 offsetPosition) override;
  void Clear();

 protected:
  void LateUpdate() override;

 private:
  core::Vector3 _strokePosition, _targetPosition, _walkPosition, _offsetPosition;
};

// Draws for 5 seconds where the player could have met the ball, and how good each place was.
class ReceiveHeatmapDrawer : public core::Behaviour, public match::IReceiveHeatmapDrawer {
 public:
  static ReceiveHeatmapDrawer& Create();
  void Draw(core::Vector3 receivePosition, std::span<const match::BallPositionData> balls,
            std::span<const match::ScoreData> scores) override;
  void Clear();

 protected:
  void LateUpdate() override;

 private:
  struct Place {
    core::Vector3 position;
    float score;
    bool isReached;
  };
  core::Vector3 _receivePosition;
  std::vector<core::Vector3> _balls;
  std::vector<Place> _places;
  double _hidesAt = 0;
};

}  // namespace devtools
