#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "match/assembly/client/client_match.h"
#include "metagame/matchmaking/found_match.h"
#include "ui/framework/client_services.h"

namespace ui {

// Joins the server of a match and ends with what the client's side is made from. The match starts once the client is
// ready. As cancelled: the server has given it up. `beforeJoin` is called once there is a connection.
core::Task<match::ClientMatch::Settings> EnterMatch(
    metagame::FoundMatch found, std::string publicId, std::string accessToken,
    std::shared_ptr<const metagame::MetagameConfigCollection> configs,
    std::function<void()> beforeJoin = nullptr);

// Once a player has joined he may choose another string: ends with its id. The match is only there during the call.
using StringChooser = std::function<core::Task<std::string>(const match::ClientMatch::Settings& match)>;

// A service of matches on the player's own device: nobody else asks the back end for their result.
struct DeviceMatch {
  core::Event<> AsksForResult;  // which needs the connection that rests while he plays
};

// The same for a player of this session, also into a match that he has left. It ends once the server has told with
// which strings both play, which may be before he has chosen. `hasOffer`: both get some time for that. A match for his
// own device alone is played there.
core::Task<match::ClientMatch::Settings> EnterMatch(Services services, metagame::FoundMatch found,
                                                    StringChooser choose = nullptr, bool hasOffer = false);

}  // namespace ui
