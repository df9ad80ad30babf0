#pragma once

#include "engine/core/vector.h"

namespace match {

class INetCollider;

// What all flights of a match share. The match's configuration owns one object; flight states refer to it.
class WorldConstants {
 public:
  float Gravity = 0;               // upward, so negative
  core::Vector3 TerminalVelocity;  // of the ball; depends on the court

  // Messages don't contain these. Code that reads a flight from a message takes them from the match's own
  // constants, by With().
  float MaxTimeToLand = 2;  // seconds; bounds the searches for a landing
  float FixedStep = 0.05f;
  std::shared_ptr<const INetCollider> Net;  // without one, balls pass through

  WorldConstants() = default;
  WorldConstants(float gravity, core::Vector3 terminalVelocity)
      : Gravity(gravity), TerminalVelocity(terminalVelocity) {}

  float K() const { return Gravity * -0.5f / TerminalVelocity.Magnitude(); }
  float B() const { return -Gravity / TerminalVelocity.SqrMagnitude(); }

  std::shared_ptr<WorldConstants> Copy() const { return std::make_shared<WorldConstants>(*this); }
  std::shared_ptr<WorldConstants> With(float gravity, core::Vector3 terminalVelocity) const;
  std::string ToString() const;
};

}  // namespace match
