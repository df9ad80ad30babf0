#pragma once

#include "engine/core/task.h"
#include "net/metagame/i_metagame_client.h"
#include "net/metagame/request_lanes.h"

namespace net {

// Waits for a route's next push. The task is cancelled if the connection is lost, as pushes that are sent
// meanwhile are lost, too, or if somebody unsubscribes from the route.
core::Task<JsonObject> NextPush(IMetagameClient& client, const std::string& route);

// The same for a push that follows a request with these options. Listens from the moment when the request is
// sent, because the push may come before the answer, and the request may have to wait for another connection.
std::shared_ptr<const core::Task<JsonObject>> NextPushAfter(MetagameClientQueueRequestOptions& options,
                                                            JsonObject parameters,
                                                            std::shared_ptr<IMetagameClient> client,
                                                            std::string route);

}  // namespace net
