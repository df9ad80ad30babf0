#pragma once

#include "metagame/caches/player_tokens_cache.h"
#include "net/metagame/request_options.h"

namespace metagame {

class MetagameTokenClient final : public IPlayerTokensClient {
 public:
  explicit MetagameTokenClient(std::shared_ptr<net::IMetagameClientQueue> queue) : _queue(std::move(queue)) {}

  core::Task<std::vector<PlayerToken>> Get() override {
    // In the queue, so that the answer contains what the player has just bought.
    return net::ReadAnswer(_queue->RequestAsync("metagame.playerTokensHandler.getPlayerTokens",
                                                json::Object(), net::Recorded(net::kMayFail)),
                           &ReadPlayerTokens);
  }

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
};

}  // namespace metagame
