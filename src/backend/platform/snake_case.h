#pragma once

#include "engine/core/json.h"

namespace backend {

// The platform's clients name JSON members "soft_currency", the game's "softCurrency". These functions rename
// the members of objects at all depths. Keys that don't look like names, such as ids, stay as they are.
json::Value ToSnakeCase(const json::Value& value);
json::Value FromSnakeCase(const json::Value& value);

}  // namespace backend
