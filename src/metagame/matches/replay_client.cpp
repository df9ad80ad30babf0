/*
 * Keeps at most one replay download running and puts finished replays into a cache, where later
 * calls look first. GetReplay answers from the cache at once or starts a download, whose data
 * ReadReplay parses, stores and passes on. _lastURLRequested marks the running download, so it is
 * cleared whenever one ends, fails or is cancelled.
 */
#include "metagame/matches/replay_client.h"

#include "engine/core/ref.h"
#include "match/netcode/messages/packet_error.h"
#include "match/netcode/replay/replay_serializer.h"

namespace metagame {

int32_t ReplayClient::GetReplay(const std::string& url, const std::string& localGameplayConfigHash,
                                Success success, Failure fail) {
  if (!_lastURLRequested.empty() && _lastURLRequested == url) return _request;
  _httpClient->CancelRequest(_request);
  // Cleared before the cache is asked, as a replay found there leaves no download running.
  _lastURLRequested.clear();
  if (const auto replay = _replayCache->GetReplay(url)) {
    if (success) success(replay);
    return 0;
  }
  _lastURLRequested = url;
  constexpr int32_t timeout = 120;  // in seconds; a stranger's server may send a byte now and then for ever
  const core::Ref<ReplayClient> self(this);
  _request = _httpClient->Request(
      url,
      [self, url, localGameplayConfigHash, success, fail](const std::string& data) {
        if (self) self->ReadReplay(url, data, localGameplayConfigHash, success, fail);
      },
      [self, fail](const std::string& error) {
        if (!self) return;
        self->_lastURLRequested.clear();
        if (fail) fail(error);
      },
      timeout);
  return _request;
}

void ReplayClient::CancelRequest(int32_t requestIndex) {
  // An old index must not stop a newer download: if request 5 was replaced by 6, cancelling 5 does
  // nothing.
  if (_lastURLRequested.empty() || requestIndex != _request) return;
  _httpClient->CancelRequest(_request);
  _lastURLRequested.clear();
}

void ReplayClient::ReadReplay(const std::string& url, const std::string& data,
                              const std::string& localGameplayConfigHash, const Success& success,
                              const Failure& fail) {
  // Comes before the callbacks, so that `fail` can ask for the same address again. Otherwise
  // GetReplay would return the old index and start nothing.
  _lastURLRequested.clear();
  std::optional<match::Replay> replay;
  try {
    const std::span bytes(reinterpret_cast<const uint8_t*>(data.data()), data.size());
    replay = match::ReplaySerializer::Parse(bytes, localGameplayConfigHash);
  } catch (const match::PacketError&) {
    // A damaged file is treated like one of another version.
  }
  if (!replay) {
    if (fail) fail("match_history_replay_fetch_error_version");
    return;
  }
  const auto shared = std::make_shared<const match::Replay>(std::move(*replay));
  _replayCache->UpdateCache(url, shared);
  if (success) success(shared);
}

}  // namespace metagame
