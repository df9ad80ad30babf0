#include "metagame/social/metagame_battle_requests_client.h"

#include "engine/core/ref.h"
#include "foundation/network/tarrow_codes.h"
#include "net/metagame/request_options.h"

namespace metagame {
namespace {

constexpr const char *kRequested = "metagame.matchmakingHandler.friendMatchRequest",
                     *kCancelled = "metagame.matchmakingHandler.friendMatchCancelled";

}  // namespace

MetagameBattleRequestsClient::MetagameBattleRequestsClient(MatchmakingClient::Services services,
                                                           std::shared_ptr<MetagameBattlesRequestCache> cache)
    : _services(std::move(services)), _cache(std::move(cache)) {
  // A strong reference would keep this client alive as long as the connection.
  const core::Ref<MetagameBattleRequestsClient> self(this);
  _services.Client->Subscribe(kRequested, [self, cache = _cache](const json::Value& message) {
    const BattleRequestInfo request = cache->AddRequest(message["payload"]);
    if (self) self->ReceivedRequest.Raise(request);
  });
  _services.Client->Subscribe(kCancelled, [self, cache = _cache](const json::Value& message) {
    const json::Value& ended = message["payload"];
    const auto request = ended["matchId"].IsText()
                             ? cache->RemoveRequest(ended["matchId"].Text())
                             : cache->RemoveRequestByCancellerId(json::ToText(ended["cancellerPublicId"]));
    if (self) self->ReceivedCancel.Raise(request);
  });
}

MetagameBattleRequestsClient::~MetagameBattleRequestsClient() {
  for (const char* route : {kRequested, kCancelled}) _services.Client->Unsubscribe(route);
}

core::Task<BattleRequestInfo> MetagameBattleRequestsClient::SendRequestMatch(std::string opponentId,
                                                                             int32_t levelCap,
                                                                             std::string tourId,
                                                                             bool allowAllStrings) {
  const json::Value wish = json::Object({{"friendPublicId", opponentId},
                                         {"pings", _services.Regions->SearchParameters()["pings"]},
                                         {"levelCap", levelCap},
                                         {"tourId", tourId},
                                         {"allowAllStrings", allowAllStrings}});
  return net::ReadAnswer(
      _services.Queue->RequestAsync("metagame.friendsHandler.createFriendMatch", wish, net::kMayFail),
      [cache = _cache](const json::Value& answer) { return cache->AddRequest(answer); });
}

core::Task<> MetagameBattleRequestsClient::SendAcceptRequest(std::string matchId) {
  const auto cache = _cache;
  json::Value wish = _services.Regions->SearchParameters();
  wish.Set("matchId", matchId);
  try {
    co_await _services.Queue->RequestAsync("metagame.friendsHandler.friendMatchJoin", wish, net::kMayFail);
  } catch (const net::MetagameClientResponseException& error) {
    // Withdrawn, or accepted on another device. After other refusals the player may accept later.
    if (error.Code() == foundation::TarrowCodes::NotFound) cache->RemoveRequest(matchId);
    throw;
  }
  cache->UpdateRequest(matchId);
}

core::Task<> MetagameBattleRequestsClient::SendCancelRequest(std::string matchId, bool unlessAwaited) {
  const auto cache = _cache;
  json::Value wish = json::Object({{"matchId", matchId}});
  if (unlessAwaited) wish.Set("unlessAwaited", true);
  co_await _services.Queue->RequestAsync("metagame.friendsHandler.cancelFriendMatch", wish, net::kMayFail);
  cache->RemoveRequest(matchId);
}

core::Task<> MetagameBattleRequestsClient::MuteFriendlyMatches() {
  co_await _services.Queue->RequestOffQueueAsync("metagame.friendsHandler.muteFriendlyMatches");
}

core::Task<FoundMatch> MetagameBattleRequestsClient::WaitForMatch() {
  const auto cache = _cache;
  const FoundMatch found = co_await MatchmakingClient::WaitForMatch(MatchmakingMode::Default, _services);
  cache->RemoveRequestByMatchData(found.Data);
  co_return found;
}

void MetagameBattleRequestsClient::CancelWaitForMatch() {
  _services.Client->Unsubscribe(MatchmakingMode::Default.FoundMatchRoute);
}

}  // namespace metagame
