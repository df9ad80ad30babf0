#pragma once

#include "engine/core/json.h"

namespace json {

// Limits how many values Parse reads on this thread, in all texts from now on. Above that it throws a
// std::length_error: no core::Error, because the texts have no fault, and ReadSavedFile would put an intact
// file aside. Threads have no limit at first.
void AllowValues(size_t count);

// Like Parse, but without that limit: for text that operators or this program have written, or that is too
// short to fill the memory. ParseFile has no limit either.
Value ParseUnlimited(std::string_view text, std::string_view document = "JSON");

}  // namespace json
