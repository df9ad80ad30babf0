#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/quaternion.h"

namespace animation {

// Corrects a pose after all animators and late updates, but before the cameras move.
class Constraint : public core::Behaviour {
 public:
  virtual void Solve() = 0;

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

// Moves its object along with others, as if it were their child.
class ParentConstraint : public Constraint {
 public:
  struct Source {
    core::Ref<core::Transform> transform;
    float weight = 1;
    core::Vector3 position;  // of this object, in the source's space
    core::Quaternion rotation;
  };
  CLONEABLE(ParentConstraint)

  std::vector<Source> sources;
  float weight = 1;  // 0: the object stays where its own animation puts it

  // The object keeps its current place relative to the source.
  void AddSource(core::Transform& source, float weight = 1);
  void Solve() override;

 protected:
  void OnCloned(const core::Copies& copies) override;
};

}  // namespace animation
