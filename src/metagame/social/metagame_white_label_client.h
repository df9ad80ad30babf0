#pragma once

#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// For builds with prepared accounts, in which players can only play against friends.
class MetagameWhiteLabelClient final {
 public:
  MetagameWhiteLabelClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                           std::shared_ptr<const MetagamePlayerCache> player)
      : _queue(std::move(queue)), _player(std::move(player)) {}

  // Cancels matches that the previous user of the device has left open, as they would prevent new ones. Never
  // fails.
  core::Task<> ClearFriendMatches();

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<const MetagamePlayerCache> _player;
};

}  // namespace metagame
