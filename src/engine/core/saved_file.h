#pragma once

#include "engine/core/json.h"

namespace core {

// Reads a file that this program has written earlier, if there is one. If parsing or `read` throws a
// core::Error, the file is renamed to "<file>.unreadable" and the program goes on without it. So `read` must
// change nothing before it throws.
void ReadSavedFile(const std::filesystem::path& file,
                   const std::function<void(const json::Value& kept)>& read);

}  // namespace core
