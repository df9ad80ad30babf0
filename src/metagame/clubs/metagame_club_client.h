#pragma once

#include "net/metagame/request_lanes.h"

namespace metagame {

// What players ask the metagame about clubs.
class MetagameClubClient {
 public:
  explicit MetagameClubClient(std::shared_ptr<net::IMetagameClientQueue> metagameClientQueue)
      : _metagameClientQueue(std::move(metagameClientQueue)) {}

  // Ends with the password for the chat of the player's club.
  core::Task<std::string> AuthorizeInChat();

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _metagameClientQueue;
};

}  // namespace metagame
