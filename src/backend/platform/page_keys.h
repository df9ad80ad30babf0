#pragma once

namespace backend {

// Logs each {{key}} of a mail or popup that nothing replaces: players would read the key itself.
void CheckPageKeys(const std::filesystem::path& content);

}  // namespace backend
