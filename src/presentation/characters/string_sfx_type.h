#pragma once

#include "engine/core/enumeration.h"

namespace presentation {

// How a racket's strings sound.
ENUM(StringSfxType, int32_t, Common, Gladiator, Fart, Bats)

}  // namespace presentation
