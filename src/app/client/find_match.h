#pragma once

#include "engine/core/task.h"
#include "match/assembly/client/client_match.h"
#include "ui/framework/client_services.h"

namespace app {

// Looks for an opponent, joins the server of their match and ends with what the client's side is made from. The
// match starts once the client is ready. A bot comes when nobody else wants to play. Goes on looking when the
// connection was lost meanwhile.
core::Task<match::ClientMatch::Settings> FindMatch(ui::Services services, std::string tourId);

}  // namespace app
