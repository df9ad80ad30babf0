#pragma once

#include "engine/core/task.h"
#include "match/assembly/client/client_match.h"
#include "metagame/matchmaking/found_match.h"
#include "ui/framework/client_services.h"

namespace app {

// Joins the server of a match and ends with what the client's side is made from. The match starts once the client is
// ready.
core::Task<match::ClientMatch::Settings> EnterMatch(
    metagame::FoundMatch found, std::string publicId, std::string accessToken,
    std::shared_ptr<const metagame::MetagameConfigCollection> configs);

// Looks for an opponent and enters their match. A bot comes when nobody else wants to play. Goes on looking when the
// connection was lost meanwhile.
core::Task<match::ClientMatch::Settings> FindMatch(ui::Services services, std::string tourId);
// The same for a match that he has left and that still runs, as the back end tells of it.
core::Task<match::ClientMatch::Settings> RejoinMatch(ui::Services services, json::Value match);

}  // namespace app
