#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace presentation {

// Where a player's stroke may land: a disc as large as its error, a marker at the point aimed for, and what
// the net takes away.
class RandomPolarNetVisual : public core::Behaviour {
 public:
  bool Visible() const;
  void SetVisible(bool visible);
  core::Vector3 TargetPosition() const;
  void SetTargetPosition(core::Vector3 position);
  core::Vector3 TargetDirection() const;  // Euler angles
  void SetTargetDirection(core::Vector3 direction);
  bool TargetPositionVisible() const;
  void SetTargetPositionVisible(bool visible);
  bool NetVisible() const;
  void SetNetVisible(bool visible);

 protected:
  void Awake() override;

 private:
  core::Ref<core::Transform> _targetTransform, _net;
};

}  // namespace presentation
