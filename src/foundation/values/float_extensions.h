#pragma once

#include "engine/core/numbers.h"

namespace foundation {

// Rounded up.
inline int32_t ToMilliseconds(float seconds) { return core::CeilToInt32(seconds * 1000); }

}  // namespace foundation
