#pragma once

#include "engine/animation/constraint.h"

namespace presentation {

// Lets a character's timeline tie something to the character for a while.
class EndMatchCharacterTimelineHandler : public core::Behaviour {
 public:
  core::Ref<animation::ParentConstraint> constraint;
  void ToggleConstraint(bool value) {
    if (constraint) constraint->weight = value ? 1 : 0;
  }
};

}  // namespace presentation
