/*
 * Computes a flight's trajectory when it is first needed and answers questions from the kept
 * result. Setters that affect the flight drop that result, and Trajectory() builds it again when
 * it is missing. IsLet, CrossNet and ToString all go through Trajectory(), so they never see an
 * outdated one.
 */
#include "match/model/components/flight_state_component.h"

#include "engine/core/format.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "match/simulation/trajectory/quadratic_drag_trajectory_math.h"

namespace match {

void FlightStateComponent::GenerateTrajectory() const {
  // Created on the first call and shared by the trajectories of all flights.
  static const auto math = std::make_shared<const QuadraticDragTrajectoryMath>();
  // Makes a new object instead of changing the old one, because copies of this component may still
  // share that.
  _trajectory = std::make_shared<const NewRudaraBallTrajectory>(
      _netHeight, _initialPosition, _initialVelocity, _restitution, _ballParameters, _collisionParameters,
      _constants, math, _netMeshBounds);
}

const NewRudaraBallTrajectory& FlightStateComponent::Trajectory() const {
  if (!_trajectory) GenerateTrajectory();
  return *_trajectory;
}

bool FlightStateComponent::IsLet() const { return Trajectory().IsLet(); }
bool FlightStateComponent::CrossNet() const { return Trajectory().CrossNet(); }

// Printing computes the trajectory if none is kept, so it needs the same inputs as a flight.
std::string FlightStateComponent::ToString() const {
  return core::FormatPositional(
      "[FlightStateComponent] InitialPosition {0}, InitialVelocity {1}, Restitution {2}, Power {3}, "
      "NetHeight {4}, "
      "ClearsNet {5}, CrossNet {6}, CrossNetTime {7}, IsLet {8}",
      {core::ToString(_initialPosition), core::ToString(_initialVelocity), core::ToString(_restitution),
       _ballPower, _netHeight, Trajectory().ClearsNet(), CrossNet(), Trajectory().CrossNetTime(), IsLet()});
}

}  // namespace match
