#pragma once

namespace backend {

// Logs each {{key}} of a mail or popup that nothing replaces, as players would read the key itself, and what
// the game can't show there.
void CheckPageKeys(const std::filesystem::path& content);

}  // namespace backend
