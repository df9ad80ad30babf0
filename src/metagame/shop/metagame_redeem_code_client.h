#pragma once

#include "metagame/caches/player_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Codes that players type in for coins and gems.
class MetagameRedeemCodeClient final {
 public:
  MetagameRedeemCodeClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                           std::shared_ptr<IMetagamePlayerCache> player)
      : _queue(std::move(queue)), _player(std::move(player)) {}

  // `redeemed` is called before the balances change, as screens count up from the old ones. A refusal's code
  // tells whether the redeemed code is unknown (NotFound), used (AlreadyClaimed) or expired (Forbidden).
  core::Task<> RedeemCode(std::string code, std::function<void(int32_t coins, int32_t gems)> redeemed);

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<IMetagamePlayerCache> _player;
};

}  // namespace metagame
