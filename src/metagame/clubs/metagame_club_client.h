#pragma once

#include "net/metagame/request_lanes.h"

namespace metagame {

// What players ask the metagame about clubs.
class MetagameClubClient {
 public:
  explicit MetagameClubClient(std::shared_ptr<net::IMetagameClientQueue> metagameClientQueue)
      : _metagameClientQueue(std::move(metagameClientQueue)) {}

  using Refused = std::function<void(const std::string& code, const json::Value& payload)>;
  // Gets the password for the chat of the player's club.
  void AuthorizeInChat(std::function<void(const std::string& password)> success, Refused failure,
                       Refused ban);

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _metagameClientQueue;
};

}  // namespace metagame
