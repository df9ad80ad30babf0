#pragma once

#include "engine/core/object.h"
#include "foundation/network/http_client_wrapper.h"
#include "match/netcode/replay/replay_cache.h"

namespace metagame {

// Downloads replays from the addresses in the match history. A new download cancels the previous one.
class ReplayClient final : public core::Object, public foundation::ICancelableClient {
 public:
  using Success = std::function<void(std::shared_ptr<const match::Replay>)>;
  using Failure = std::function<void(const std::string& text)>;  // a text's key or an error message

  ReplayClient(std::shared_ptr<foundation::HttpClientWrapper> httpClient,
               std::shared_ptr<match::ReplayCache> replayCache)
      : _httpClient(std::move(httpClient)), _replayCache(std::move(replayCache)) {}

  // A repeated call for a replay that is being downloaded does nothing: only the first call gets the answer.
  int32_t GetReplay(const std::string& url, const std::string& localGameplayConfigHash, Success success,
                    Failure fail);
  void CancelRequest(int32_t requestIndex) override;

 private:
  void ReadReplay(const std::string& url, const std::string& data, const std::string& localGameplayConfigHash,
                  const Success& success, const Failure& fail);

  const std::shared_ptr<foundation::HttpClientWrapper> _httpClient;
  const std::shared_ptr<match::ReplayCache> _replayCache;
  std::string _lastURLRequested;  // empty if there is no download
  int32_t _request = 0;
};

}  // namespace metagame
