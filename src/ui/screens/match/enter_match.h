#pragma once

#include "engine/core/task.h"
#include "match/assembly/client/client_match.h"
#include "metagame/matchmaking/found_match.h"
#include "ui/framework/client_services.h"

namespace ui {

// Joins the server of a match and ends with what the client's side is made from. The match starts once the client is
// ready. As cancelled: the server has given it up.
core::Task<match::ClientMatch::Settings> EnterMatch(
    metagame::FoundMatch found, std::string publicId, std::string accessToken,
    std::shared_ptr<const metagame::MetagameConfigCollection> configs, bool choosesString = false);
core::Task<match::ClientMatch::Settings> EnterMatch(const Services& services, metagame::FoundMatch found,
                                                    bool choosesString = false);
// The same for a match that the player has left and that still runs, as the back end tells of it.
core::Task<match::ClientMatch::Settings> RejoinMatch(Services services, json::Value match);

}  // namespace ui
