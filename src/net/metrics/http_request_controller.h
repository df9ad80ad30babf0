#pragma once

#include "engine/core/json.h"

namespace net {

// Posts events, the oldest first. Those that don't arrive wait for the next SendRequest.
class HttpRequestController : public std::enable_shared_from_this<HttpRequestController> {
 public:
  void Add(json::Value event, int32_t attempts = 0);
  void SendRequest(const std::string& url, const std::string& login, const std::string& password);

 private:
  struct Waiting {
    json::Value event;
    int32_t attempts;
  };
  std::deque<Waiting> _waiting;
};

}  // namespace net
