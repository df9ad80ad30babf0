#pragma once

namespace backend {

// Logs mistakes in mails and popups: each {{key}} that nothing replaces, as players would read the key
// itself, and whatever the game can't show.
void CheckPageKeys(const std::filesystem::path& content);

}  // namespace backend
