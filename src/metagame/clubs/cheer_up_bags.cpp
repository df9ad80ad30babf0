/*
 * Reads cheer-up requests from JSON and keeps those of the player's club in a map by id. A full
 * answer replaces the map, while the other methods add, change or delete single entries. Each
 * change ends by notifying the observers, and those that can add or remove requests also raise
 * RequestCountChanged. The queries work out from the map which request is the player's own and
 * which can still be cheered.
 */
#include "metagame/clubs/cheer_up_bags.h"

#include "engine/core/fields.h"
#include "foundation/network/tarrow_codes.h"
#include "metagame/model/clubs/metagame_clubs_config.h"

using json::Optional;

FIELDS(metagame::CheerUpRequestFullInfo, {"id", &R::Id}, {"playerPublicId", &R::PlayerPublicId},
       {"playerName", &R::PlayerName, Optional}, {"slot", &R::Slot}, {"type", &R::Type, Optional},
       {"tour", &R::Tour, Optional}, {"cheerUpsReceived", &R::CheerUpsReceived}, {"cheeredUp", &R::CheeredUp},
       {"createdAt", &R::CreatedAt}, {"expiresAt", &R::ExpiresAt})
FIELDS(metagame::CheerUpRequestSummary, {"id", &R::Id}, {"cheerUpsReceived", &R::CheerUpsReceived},
       {"expiresAt", &R::ExpiresAt})

namespace metagame {

CheerUpRequestFullInfo CheerUpRequestFullInfo::Read(const json::Value& data) {
  return json::Read<CheerUpRequestFullInfo>(data, json::Complete, "cheer-up request");
}

std::vector<CheerUpRequestSummary> CheerUpRequestSummary::ReadAll(const json::Value& requests) {
  return json::Read<std::vector<CheerUpRequestSummary>>(requests, json::Complete, "cheer-up requests");
}

// The result points into the map, so don't keep it across a change of the requests.
const CheerUpRequestFullInfo* MetagameCheerUpBagCache::OwnCheerUpRequest() const {
  for (const auto& [id, request] : _requests)
    if (IsOwn(request)) return &request;
  return nullptr;
}

// Leaves out the player's own requests, those already cheered and those that are full. With a
// maximum of 5, a request with 4 cheer-ups is listed and one with 5 is not. The pointers lead into
// the map here too.
std::vector<const CheerUpRequestFullInfo*> MetagameCheerUpBagCache::RequestsToCheerUp() const {
  std::vector<const CheerUpRequestFullInfo*> open;
  for (const auto& [id, request] : _requests)
    if (!request.CheeredUp && !IsOwn(request) &&
        request.CheerUpsReceived < _cheerUpBagConfig->MaxCheerUpPerBag)
      open.push_back(&request);
  return open;
}

void MetagameCheerUpBagCache::UpdateCache(const json::Value& answer) {
  auto all = json::Read<std::vector<CheerUpRequestFullInfo>>(answer["requests"], json::Complete,
                                                             "cheer-up requests");
  // The map is filled in this order, which puts the newest last. Requests created at the same time
  // keep the answer's order.
  std::ranges::stable_sort(all, {}, &CheerUpRequestFullInfo::CreatedAt);  // the answer lists them by member
  Requests requests;
  for (const CheerUpRequestFullInfo& request : all) requests.insert_or_assign(request.Id, request);
  // Replaces the whole map, so requests missing from the answer disappear. The old ones stay in
  // place until the answer has been read completely.
  _requests = std::move(requests);
  NotifyObservers();
  RequestCountChanged.Raise();
}

void MetagameCheerUpBagCache::AddRequest(CheerUpRequestFullInfo request) {
  // A request with a known id replaces the old one instead of appearing twice.
  _requests.insert_or_assign(request.Id, request);
  NotifyObservers();
  RequestCountChanged.Raise();
}

void MetagameCheerUpBagCache::UpdateRequests(std::span<const CheerUpRequestSummary> summaries) {
  // Summaries with unknown ids are skipped, and CheeredUp and the other fields keep their values.
  // No request comes or goes, so RequestCountChanged isn't raised.
  for (const CheerUpRequestSummary& summary : summaries)
    if (const auto request = _requests.find(summary.Id); request != _requests.end()) {
      request->second.CheerUpsReceived = summary.CheerUpsReceived;
      request->second.ExpiresAt = summary.ExpiresAt;
    }
  NotifyObservers();
}

void MetagameCheerUpBagCache::DeleteRequest(std::string_view id) {
  _requests.erase(id);
  NotifyObservers();
  RequestCountChanged.Raise();
}

void MetagameCheerUpBagCache::CheerUpRequest(std::string_view id) {
  // The flag alone takes the request out of RequestsToCheerUp(); CheerUpsReceived is left as it
  // is.
  if (const auto request = _requests.find(id); request != _requests.end()) request->second.CheeredUp = true;
  NotifyObservers();
}

void MetagameCheerUpBagCache::CheerUpAllRequests() {
  for (auto& [id, request] : _requests)
    if (!IsOwn(request)) request.CheeredUp = true;
  NotifyObservers();
}

std::string_view CheerUpErrorCodeParser::CodeToLocalizationKey(std::string_view code) {
  if (code == foundation::TarrowCodes::PreexistingCheerUpRequest) return "preexisting_cheer_up_request_error";
  return code == foundation::TarrowCodes::ExpiredCheerUpRequest ? "expired_cheer_up_request_error"
                                                                : "generic_request_error";
}

}  // namespace metagame
