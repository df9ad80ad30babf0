#pragma once

#include "engine/core/json.h"

namespace backend {

// The platform's clients name members "soft_currency", the game's "softCurrency". These rename them at all depths; ids
// and whatever else stands in a member's place stay as they are.
json::Value ToSnakeCase(const json::Value& value);
json::Value FromSnakeCase(const json::Value& value);

}  // namespace backend
