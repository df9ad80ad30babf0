#pragma once

#include "engine/core/json.h"

namespace foundation {

// A module's settings, by the name of their type: the resource "<name>_Android" or "<name>_iOS" for the
// platform, else "<name>". Null when there is none.
json::Value LoadModuleData(std::string_view typeName);

}  // namespace foundation
