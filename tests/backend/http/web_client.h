#pragma once

#include <gtest/gtest.h>

#include "backend/http/httplib_server.h"

namespace backend::testing {

// Sends requests to a web service on this machine. Like core::testing::Until, it gives up on what hangs, not
// on what is slow. A missing answer fails the test and has status -1.
class WebClient {
 public:
  explicit WebClient(uint16_t port, const std::string& host = "127.0.0.1") : _client(host, port) {
    constexpr std::chrono::minutes patience(5);
    _client.set_connection_timeout(patience);
    _client.set_read_timeout(patience);
    _client.set_write_timeout(patience);
    _client.set_tcp_nodelay(true);
  }

  httplib::Response Get(const std::string& path, const httplib::Headers& headers = {}) {
    return Take(path, _client.Get(path, headers));
  }
  httplib::Response Head(const std::string& path) { return Take(path, _client.Head(path)); }
  httplib::Response Delete(const std::string& path) { return Take(path, _client.Delete(path)); }
  httplib::Response Post(const std::string& path, const std::string& body,
                         const httplib::Headers& headers = {}, const char* type = "application/json") {
    return Take(path, _client.Post(path, headers, body, type));
  }
  httplib::Response Put(const std::string& path, const std::string& body,
                        const httplib::Headers& headers = {}, const char* type = "application/json") {
    return Take(path, _client.Put(path, headers, body, type));
  }

 private:
  static httplib::Response Take(const std::string& path, const httplib::Result& result) {
    if (result) return *result;
    ADD_FAILURE() << path << " has no answer: " << httplib::to_string(result.error());
    return {};
  }

  httplib::Client _client;
};

}  // namespace backend::testing
