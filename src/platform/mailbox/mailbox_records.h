#pragma once

#include "engine/core/json.h"
#include "engine/core/ordered_map.h"

namespace platform {

// News for the player.
struct Mail {
  std::string Id, Type;
  int64_t ReleaseEpoch = 0;
  std::string Title;
  core::OrderedMap<std::string, json::Value> Metadata;
  core::OrderedMap<std::string, std::string> Values;
  std::string Message;
  core::OrderedMap<std::string, json::Value> Resources;
  bool Claimed = false;

  bool operator==(const Mail& other) const {
    return Id == other.Id && Type == other.Type && ReleaseEpoch == other.ReleaseEpoch;
  }
};

// Goods that wait for the player.
struct Claim {
  std::string Id, Type;
  int64_t ReleaseEpoch = 0;
  std::string Message;
  core::OrderedMap<std::string, json::Value> Resources;
  bool Claimed = false;

  bool operator==(const Claim& other) const {
    return Id == other.Id && Type == other.Type && ReleaseEpoch == other.ReleaseEpoch;
  }
};

class MailboxException final : public core::Error {
 public:
  explicit MailboxException(const std::string& message, std::optional<int32_t> httpStatusCode = {})
      : Error(message), HttpStatusCode(httpStatusCode) {}

  std::optional<int32_t> HttpStatusCode;  // unset if the error isn't a failed HTTP request

  std::string ToString() const {
    return std::string("MailboxException: ") + what() +
           (HttpStatusCode ? "\nHTTP Status: " + std::to_string(*HttpStatusCode) : "");
  }
};

}  // namespace platform
