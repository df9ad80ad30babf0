#pragma once

#include "engine/core/error.h"

namespace cluster {

class EtcdError final : public core::Error {
 public:
  explicit EtcdError(const std::string& message, bool isAway = false) : Error(message), isAway(isAway) {}
  const bool isAway;  // or too busy: it may answer later
};

// Keys and values in etcd, through its HTTP gateway. For use on one thread. A call blocks for up to five
// seconds per endpoint, as its disk may be slow, and throws an EtcdError if none answers.
class EtcdClient {
 public:
  explicit EtcdClient(std::string_view endpoints);  // "http://10.0.0.1:2379,http://10.0.0.2:2379"
  ~EtcdClient();

  int64_t GrantLease(int32_t seconds);
  bool KeepAlive(int64_t lease);  // false: it has expired
  void Revoke(int64_t lease);     // with all its keys
  void Put(std::string_view key, std::string_view value, int64_t lease);

  struct Listing {
    std::map<std::string, std::string> values;
    int64_t revision = 0;
  };
  Listing List(std::string_view prefix);

  // Calls `onChange` from Wait, for every change after the revision. Deleted keys come without value.
  using OnChange = std::function<void(const std::string& key, const std::optional<std::string>& value)>;
  void Watch(std::string_view prefix, int64_t afterRevision, OnChange onChange);
  bool IsWatching() const;
  void Wait(std::chrono::milliseconds timeout);
  void Wake();  // ends Wait early, from any thread

 private:
  struct Connection;
  std::unique_ptr<Connection> _connection;
};

}  // namespace cluster
