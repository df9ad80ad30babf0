#pragma once

#include "engine/core/task.h"
#include "net/metagame/i_metagame_client.h"
#include "net/metagame/request_lanes.h"

namespace net {

// The next push of a route, if it comes over this connection: what is sent while there is none is lost. Otherwise it
// ends as cancelled, also when somebody unsubscribes.
core::Task<JsonObject> NextPush(IMetagameClient& client, const std::string& route);

// The same for a push that follows a request with these options. It may come before the answer, and the request may
// have to wait for another connection: it is listened for from the moment when that goes out.
std::shared_ptr<const core::Task<JsonObject>> NextPushAfter(MetagameClientQueueRequestOptions& options,
                                                            JsonObject parameters,
                                                            std::shared_ptr<IMetagameClient> client,
                                                            std::string route);

}  // namespace net
