#pragma once

#include "engine/core/json.h"

namespace json {

// Limits how many values Parse reads on this thread, in all texts from now on. Above that it throws a
// std::length_error: no core::Error, because the texts have no fault. Threads have no limit at first.
void AllowValues(size_t count);

// Like Parse, for text that operators or this program have written. Neither this nor ParseFile has that limit.
Value ParseOwn(std::string_view text, std::string_view document);

}  // namespace json
