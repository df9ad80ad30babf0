#pragma once

#include "engine/core/json.h"

namespace foundation {

// Reads a module's settings from the resource "<typeName>_Android" or "<typeName>_iOS", depending on the
// platform, or else from "<typeName>". Returns null if there is none.
json::Value LoadModuleData(std::string_view typeName);

}  // namespace foundation
