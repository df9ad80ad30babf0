#pragma once

#include "engine/core/json.h"

namespace core {

// Reads what this program has written there, if anything. What can't be read any more is put aside as
// "<file>.unreadable", and its writer begins anew: `read` mustn't leave half of it behind.
void ReadKept(const std::filesystem::path& file, const std::function<void(const json::Value& kept)>& read);

}  // namespace core
