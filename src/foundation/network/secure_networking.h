#pragma once

#include "engine/http/http_client.h"

namespace foundation {

// Requests to the older online services: JSON, with a name and password where they ask for one.
class SecureNetworking {
 public:
  struct Request {
    std::string url, path;  // the service's address, and a path on it
    std::string login = {}, password = {};
    std::optional<http::Headers> queryParameters = {};
    http::Headers headers = {};  // override the standard ones
    std::string content = {};
    double timeout = 0;  // in seconds; 0: no limit while data keeps coming
  };

  // These start the trusted clock, if it isn't running.
  static core::Task<http::Response> Get(const Request& request);
  static core::Task<http::Response> Post(const Request& request);
  static core::Task<http::Response> Patch(const Request& request);

  static http::Request CreateRequest(const Request& request, std::string method);
  static bool IsSuccess(const http::Response& response);  // also for "not modified"

  // Replaced by tests.
  static inline std::function<core::Task<http::Response>(http::Request)> Transport =
      [](http::Request request) { return http::Send(std::move(request)); };
};

}  // namespace foundation
