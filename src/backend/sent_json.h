#pragma once

#include "engine/core/json.h"

namespace backend {

bool IsNestedDeeper(const json::Value& value, int levels);

// Parses JSON from outside. It may have far fewer levels than files, because it is nested deeper once it is
// stored. Throws a core::Format if it is malformed or too deep; `document` is its name in the message.
json::Value ParseSent(std::string_view text, std::string_view document);

}  // namespace backend
