#pragma once

#include "engine/core/behaviour.h"

namespace modes {

// The machine that throws balls to a player, as it stands on the court.
class BallMachine : public core::Behaviour {};

}  // namespace modes
