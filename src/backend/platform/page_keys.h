#pragma once

namespace backend {

// Logs each {{key}} of a mail or popup that nothing takes the place of: players would read it as it stands.
void CheckPageKeys(const std::filesystem::path& content);

}  // namespace backend
