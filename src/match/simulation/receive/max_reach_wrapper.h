#pragma once

#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/strokes/character_util.h"

namespace match {

// How far a character reaches for a ball, depending on the time to prepare.
class IMaxReachWrapper {
 public:
  virtual ~IMaxReachWrapper() = default;
  virtual float MaxReach(const GameplayAttributes& attributes, float handicapTime) const = 0;
};

class ConstantMaxReachWrapper final : public IMaxReachWrapper {
 public:
  float MaxReach(const GameplayAttributes& attributes, float) const override {
    return CharacterUtil::MaxReach(attributes.Reach());
  }
};

}  // namespace match
