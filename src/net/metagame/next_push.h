#pragma once

#include "engine/core/task.h"
#include "net/metagame/i_metagame_client.h"

namespace net {

// The next push of a route, if it comes over this connection: what is sent while there is none is lost. Otherwise it
// ends as cancelled, also when somebody unsubscribes.
core::Task<JsonObject> NextPush(IMetagameClient& client, const std::string& route);

}  // namespace net
