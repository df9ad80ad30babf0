#pragma once

#include "engine/core/object.h"
#include "foundation/network/http_client_wrapper.h"
#include "match/netcode/replay/replay_cache.h"

namespace metagame {

// Fetches replays from the addresses that the match history gives, one at a time: the next download drops the
// one before.
class ReplayClient final : public core::Object, public foundation::ICancelableClient {
 public:
  using Success = std::function<void(std::shared_ptr<const match::Replay>)>;
  using Failure = std::function<void(const std::string& text)>;  // a text's key, or what went wrong

  ReplayClient(std::shared_ptr<foundation::HttpClientWrapper> httpClient,
               std::shared_ptr<match::ReplayCache> replayCache)
      : _httpClient(std::move(httpClient)), _replayCache(std::move(replayCache)) {}

  // A second call for what is being downloaded does nothing: the first one is answered.
  int32_t GetReplay(const std::string& url, const std::string& localGameplayConfigHash, Success success,
                    Failure fail);
  void CancelRequest(int32_t requestIndex) override;

 private:
  void ReadReplay(const std::string& url, const std::string& data, const std::string& localGameplayConfigHash,
                  const Success& success, const Failure& fail);

  const std::shared_ptr<foundation::HttpClientWrapper> _httpClient;
  const std::shared_ptr<match::ReplayCache> _replayCache;
  std::string _lastURLRequested;  // empty: nothing is on its way
  int32_t _request = 0;
};

}  // namespace metagame
