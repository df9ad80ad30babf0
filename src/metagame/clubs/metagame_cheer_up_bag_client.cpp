/*
 * Sends cheer-up requests and cheers to the back end and mirrors their effects in the local
 * caches. Changes arrive in two ways: answers to the player's own calls, and messages that the
 * constructor subscribes to and the destructor unsubscribes from. Message handlers and coroutines
 * hold the caches by shared pointer instead of using the client, so they don't depend on its
 * lifetime. Coins and cheered marks are stored only after the back end has accepted a cheer.
 */
#include "metagame/clubs/metagame_cheer_up_bag_client.h"

#include "net/metagame/failure.h"
#include "net/metagame/request_options.h"

namespace metagame {

using foundation::TarrowCodes;
using Strategy = net::MetagameErrorHandlingStrategy;

namespace {

constexpr const char *kCreated = "metagame.clubChestCheerUpHandler.requestCreated",
                     *kUpdated = "metagame.clubChestCheerUpHandler.requestsUpdated",
                     *kDeleted = "metagame.clubChestCheerUpHandler.requestDeleted";

// The game doesn't restart if a request exists already or has expired.
const net::MetagameClientQueueRequestOptions kCheerUpCritical =
    net::AnswerRecoveryOptions([](const net::MetagameClientErrorResponse& error) {
      // With these two codes the error just reaches the caller. SendCheerUp relies on this to see
      // that a request has expired and to reload the list.
      return error.Code == TarrowCodes::PreexistingCheerUpRequest ||
                     error.Code == TarrowCodes::ExpiredCheerUpRequest
                 ? Strategy::None
                 : Strategy::Abort;
    });

}  // namespace

MetagameCheerUpBagClient::MetagameCheerUpBagClient(std::shared_ptr<net::IMetagameClient> client,
                                                   std::shared_ptr<net::IMetagameClientQueue> queue,
                                                   std::shared_ptr<MetagameCheerUpBagCache> cheerUpCache,
                                                   std::shared_ptr<MetagameBagCache> bagCache,
                                                   std::shared_ptr<IMetagamePlayerCache> playerCache)
    : _client(std::move(client)),
      _queue(std::move(queue)),
      _cheerUpCache(std::move(cheerUpCache)),
      _playerCache(std::move(playerCache)) {
  _client->Subscribe(kCreated, [cache = _cheerUpCache](const json::Value& message) {
    cache->AddRequest(CheerUpRequestFullInfo::Read(message["payload"].At("request")));
  });
  _client->Subscribe(
      kUpdated, [cache = _cheerUpCache, bags = std::move(bagCache)](const json::Value& message) {
        // One message can bring news of several requests, but only the player's own one concerns a
        // bag: its slot names the bag, and its new expiry becomes the bag's timestamp. Without an
        // own request, or if the message doesn't mention it, the bags stay as they are.
        const auto summaries = CheerUpRequestSummary::ReadAll(message["payload"].At("requests"));
        // `own` points into the cache, so it is used before UpdateRequests changes the requests
        // there.
        if (const CheerUpRequestFullInfo* const own = cache->OwnCheerUpRequest())
          if (const auto summary = std::ranges::find(summaries, own->Id, &CheerUpRequestSummary::Id);
              summary != summaries.end()) {
            bags->UpdateMatchBagTimestampByCheerUp(own->Slot, summary->ExpiresAt.ToUtc().UnixSeconds());
            bags->NotifyObservers();
          }
        cache->UpdateRequests(summaries);
      });
  _client->Subscribe(kDeleted, [cache = _cheerUpCache](const json::Value& message) {
    cache->DeleteRequest(message["payload"].At("requestId").Text());
  });
}

MetagameCheerUpBagClient::~MetagameCheerUpBagClient() {
  for (const char* route : {kCreated, kUpdated, kDeleted}) _client->Unsubscribe(route);
}

// Takes the pointers by value because the coroutine may outlive the client: SendCheerUp starts it
// without waiting for it.
static core::Task<> Load(std::shared_ptr<net::IMetagameClientQueue> queue,
                         std::shared_ptr<MetagameCheerUpBagCache> cache) {
  cache->UpdateCache(co_await queue->RequestOffQueueAsync("metagame.clubChestCheerUpHandler.getRequests"));
}

core::Task<> MetagameCheerUpBagClient::GetCheerUpRequests() { return Load(_queue, _cheerUpCache); }

core::Task<std::string> MetagameCheerUpBagClient::CreateCheerUpRequest(int32_t slot) {
  // Leaves the cache alone. In this client a request gets there through the kCreated message or a
  // reload.
  return net::ReadAnswer(_queue->RequestAsync("metagame.clubChestCheerUpHandler.createRequest",
                                              json::Object({{"slot", slot}}), kCheerUpCritical),
                         [](const json::Value& answer) { return answer.At("requestId").Text(); });
}

core::Task<int32_t> MetagameCheerUpBagClient::SendCheerUp(std::string requestId) {
  const auto cache = _cheerUpCache;
  const auto player = _playerCache;
  const auto queue = _queue;
  const json::Value wish = json::Object({{"requestId", requestId}});
  const core::Task<json::Value> cheering =
      queue->RequestAsync("metagame.clubChestCheerUpHandler.sendCheerUp", wish, kCheerUpCritical);
  // Waits for the end without taking the result, so that the error code can be looked at before
  // Get passes a failure on to the caller.
  co_await cheering.Ended();
  // Reloads the requests, as the back end doesn't announce when one expires.
  if (net::CodeOf(cheering) == TarrowCodes::ExpiredCheerUpRequest) Load(queue, cache).Forget();
  const json::Value answer = cheering.Get();
  // Reached only if the back end accepted the cheer. After a failure neither the coins nor the
  // request's state change.
  const auto coins = static_cast<int32_t>(answer.At("softCurrencyDelta").Int());
  player->AddSoftCurrency(coins);
  cache->CheerUpRequest(requestId);
  co_return coins;
}

core::Task<int32_t> MetagameCheerUpBagClient::SendCheerUpToAll() {
  const auto cache = _cheerUpCache;
  const auto player = _playerCache;
  const json::Value answer = co_await _queue->RequestAsync(
      "metagame.clubChestCheerUpHandler.sendCheerUpToAll", json::Object(), net::kRetryOrRestart);
  // One answer covers the cheers for all requests, so a single sum is added before the whole cache
  // is marked as cheered.
  const auto coins = static_cast<int32_t>(answer.At("softCurrencyDelta").Int());
  player->AddSoftCurrency(coins);
  cache->CheerUpAllRequests();
  co_return coins;
}

}  // namespace metagame
