#include "server/remote/matchmaker_client.h"

#include "engine/core/json.h"
#include "engine/http/http_client.h"

namespace server {

core::Task<int32_t> MatchmakerClient::RegisterIntoMatchmaker(std::string region, int32_t maxMatches,
                                                             std::string host, int32_t port) const {
  const json::Value metadata = json::Object({{"region", region},
                                             {"max_matches", maxMatches},
                                             {"host", host + ":" + std::to_string(port)},
                                             {"tarrow_server_id", ""}});
  const json::Value body = json::Object(
      {{"id", "dev-room"}, {"gameId", "rudara"}, {"roomType", "default"}, {"metadata", metadata}});
  http::Request request;
  request.url = _matchmakerUrl + "/games/rudara/rooms/default/room/registerRoom";
  request.method = "PUT";
  request.headers = {{"Content-Type", "application/json; charset=UTF-8"}};
  request.body = json::Write(body);
  const http::Response response = co_await http::Send(std::move(request));
  co_return response.status;
}

}  // namespace server
