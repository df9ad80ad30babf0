#pragma once

#include "engine/core/json.h"

namespace backend {

bool IsNestedDeeper(const json::Value& value, int levels);

// JSON from outside. It has far fewer levels than files can be read with: stored, it stands some levels deeper.
// A core::Format for what isn't like that; `document` names it there.
json::Value ParseSent(std::string_view text, std::string_view document);

}  // namespace backend
