#pragma once

#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// For builds in which prepared players do nothing but play their friends.
class MetagameWhiteLabelClient final {
 public:
  MetagameWhiteLabelClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                           std::shared_ptr<const MetagamePlayerCache> player)
      : _queue(std::move(queue)), _player(std::move(player)) {}

  // A match that whoever held the device before has left keeps nobody from the next one. Never fails.
  core::Task<> ClearFriendMatches();

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<const MetagamePlayerCache> _player;
};

}  // namespace metagame
