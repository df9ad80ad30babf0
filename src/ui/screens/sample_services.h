#pragma once

#include "ui/framework/client_services.h"

namespace ui {

// Creates a session for pictures and tests, on a back end in this process. Each call starts a new session,
// which ends with the returned record. `player` names the sample player: "seasoned_player" or "new_player".
// Defined in the unit `session`, which callers must link.
std::shared_ptr<ClientServices> SampleServices(const std::string& player = "seasoned_player");

}  // namespace ui
