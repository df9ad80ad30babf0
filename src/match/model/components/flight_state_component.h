#pragma once

#include "engine/core/rect.h"
#include "match/model/stroke_type.h"
#include "match/simulation/trajectory/ball_parameters.h"

namespace match {

class NewRudaraBallTrajectory;
struct WorldConstants;

// Everything that determines one flight of the ball. The trajectory is computed on first use, and again after
// any change that affects it. Copies share it.
class FlightStateComponent {
 public:
  core::Vector3 InitialPosition() const { return _initialPosition; }
  core::Vector3 InitialVelocity() const { return _initialVelocity; }
  core::Vector3 Restitution() const { return _restitution; }  // factors on the velocity at each bounce
  const std::shared_ptr<const WorldConstants>& Constants() const { return _constants; }
  float BallPower() const { return _ballPower; }  // factor on how fast the ball follows its trajectory
  float RadiusInFlight() const { return _radiusInFlight; }
  float NetHeight() const { return _netHeight; }  // where the flight crosses the net
  const core::Rect& NetMeshBounds() const { return _netMeshBounds; }
  match::StrokeType StrokeType() const { return _strokeType; }  // None for the toss
  const match::BallParameters& BallParameters() const { return _ballParameters; }
  const LetCollisionParameters& CollisionParameters() const { return _collisionParameters; }

  void SetInitialPosition(core::Vector3 position) { Change(_initialPosition, position); }
  void SetInitialVelocity(core::Vector3 velocity) { Change(_initialVelocity, velocity); }
  void SetRestitution(core::Vector3 restitution) { Change(_restitution, restitution); }
  void SetConstants(std::shared_ptr<const WorldConstants> constants) {
    Change(_constants, std::move(constants));
  }
  void SetBallPower(float power) { _ballPower = power; }
  void SetRadiusInFlight(float radius) { _radiusInFlight = radius; }
  void SetNetHeight(float height) { Change(_netHeight, height); }
  void SetNetMeshBounds(const core::Rect& bounds) { Change(_netMeshBounds, bounds); }
  void SetStrokeType(match::StrokeType type) { _strokeType = type; }
  void SetBallParameters(const match::BallParameters& parameters) { Change(_ballParameters, parameters); }
  void SetCollisionParameters(const LetCollisionParameters& parameters) {
    Change(_collisionParameters, parameters);
  }

  const NewRudaraBallTrajectory& Trajectory() const;  // valid until the next change
  bool IsLet() const;                                 // touches the net's cord while crossing
  bool CrossNet() const;                              // ends on the other side
  void GenerateTrajectory() const;
  std::string ToString() const;

 private:
  template <class T>
  void Change(T& field, std::type_identity_t<T> value) {
    field = std::move(value);
    _trajectory.reset();
  }

  core::Vector3 _initialPosition, _initialVelocity, _restitution;
  std::shared_ptr<const WorldConstants> _constants;
  float _ballPower = 0;
  float _radiusInFlight = 0;
  float _netHeight = 0;
  core::Rect _netMeshBounds;
  match::StrokeType _strokeType = match::StrokeType::None;
  match::BallParameters _ballParameters;
  LetCollisionParameters _collisionParameters;
  mutable std::shared_ptr<const NewRudaraBallTrajectory> _trajectory;  // null until computed
};

}  // namespace match
