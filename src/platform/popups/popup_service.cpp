#include "platform/popups/popup_service.h"

#include "engine/core/fields.h"
#include "foundation/network/secure_networking.h"

namespace platform {

// Of the address only the server counts: the path is the service's own.
ApiClient::ApiClient(std::string_view url, std::string playerId, int32_t gameId)
    : _url(url.substr(0, url.find('/', url.find("://") + 3))),
      _path("/api/v1/games/" + std::to_string(gameId) + "/popups"),
      _playerId(std::move(playerId)) {}

core::Task<PopupsData> ApiClient::GetPopupsById(std::vector<std::string> popupIds, std::string language) {
  http::Headers query;
  for (std::string& id : popupIds) query.emplace_back("ids", std::move(id));
  query.emplace_back("language", std::move(language));
  query.emplace_back("playerId", _playerId);
  const foundation::SecureNetworking::Request request{.url = _url,
                                                      .path = _path,
                                                      .queryParameters = std::move(query),
                                                      .headers = {{"Accept", "application/json"}}};
  const http::Response response = co_await foundation::SecureNetworking::Get(request);
  const int32_t status = response.status;
  if (!response.HasAnswer()) throw ApiError(0, response.error);
  if (!response.IsSuccess())
    throw ApiError(status, "response status code: " + std::to_string(status) + ". Should retry");
  try {
    co_return json::Read<PopupsData>(json::Parse(response.body, "popups"));
  } catch (const core::Error& error) {
    throw ApiError(status, "exception occurred when parsing and processing response data", error.what());
  }
}

}  // namespace platform
