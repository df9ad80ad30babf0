#pragma once

#include "engine/device/information.h"

namespace foundation {

// This device; read again when the program comes back from a pause.
const device::Information& CurrentDevice();

}  // namespace foundation
