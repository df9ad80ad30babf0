#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "match/assembly/client/client_match.h"
#include "metagame/matchmaking/found_match.h"
#include "ui/framework/client_services.h"

namespace ui {

// Joins a match's server, and returns the settings for the client's side. The match starts once the client is
// ready. Cancelled if the server has given the match up. `beforeJoin` is called once there is a connection.
core::Task<match::ClientMatch::Settings> EnterMatch(
    metagame::FoundMatch found, std::string publicId, std::string accessToken,
    std::shared_ptr<const metagame::MetagameConfigCollection> configs,
    std::function<void()> beforeJoin = nullptr);

// Lets a player who has joined choose another string, and returns its id. `match` is only valid during the
// call.
using StringChooser = std::function<core::Task<std::string>(const match::ClientMatch::Settings& match)>;

// Provided by matches on the player's own device, whose client itself asks the back end for the result.
struct LocalMatchEvents {
  // Raised before the client asks, which needs the connection that is paused during matches.
  core::Event<> AsksForResult;
};

// Enters a match as this session's player, or enters it again if they have left it. Ends once the server has
// sent both players' strings, which may be before this player has chosen. With `hasOffer`, both get some time
// to choose. Matches that need no server run on this device.
core::Task<match::ClientMatch::Settings> EnterMatch(Services services, metagame::FoundMatch found,
                                                    StringChooser choose = nullptr, bool hasOffer = false);

}  // namespace ui
