#include "match/simulation/trajectory/world_constants.h"

#include "engine/core/format.h"

namespace match {

std::shared_ptr<WorldConstants> WorldConstants::With(float gravity, core::Vector3 terminalVelocity) const {
  // Copying first carries over MaxTimeToLand, FixedStep and Net; the net itself is shared, not
  // cloned.
  auto copy = Copy();
  copy->Gravity = gravity;
  copy->TerminalVelocity = terminalVelocity;
  return copy;
}

std::string WorldConstants::ToString() const {
  // With gravity -10 and a terminal speed of 20, K is 0.25 and B 0.025.
  return core::FormatPositional("[WorldConstants] Gravity {0}, TerminalVelocity {1}, K {2}, B {3}",
                                {Gravity, core::ToString(TerminalVelocity), K(), B()});
}

}  // namespace match
