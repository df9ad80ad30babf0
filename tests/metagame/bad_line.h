#pragma once

#include "backend/backend.h"
#include "backend/http/http_service.h"
#include "backend/http/httplib_server.h"
#include "engine/core/environment.h"

namespace metagame {

// A proxy between devices and the back end's platform services. Once the first request to `path` has been
// handled, it cuts the connection instead of answering.
class BadLine {
 public:
  BadLine(std::string path, const backend::Backend& backend) : _path(std::move(path)) { LeadTo(backend); }

  void LeadTo(const backend::Backend& backend) {
    _port = backend.PlatformPort();
    core::Environment::Set("platform", {"platform.localhost", _service.Port()});
  }

  std::atomic<int> cuts = 0, answers = 0;  // of requests to `path`

 private:
  void Pass(const httplib::Request& request, httplib::Response& response) {
    httplib::Headers headers;
    for (const auto& [name, value] : request.headers)
      if (name.starts_with("Orvane-") || name == "Idempotency-Key") headers.emplace(name, value);
    httplib::Client client("127.0.0.1", _port);  // the back end may be gone, which is no failure
    client.set_read_timeout(std::chrono::minutes(5));
    const auto answer = request.method == "GET" ? client.Get(request.target, headers)
                        : request.method == "PUT"
                            ? client.Put(request.target, headers, request.body, "application/json")
                            : client.Post(request.target, headers, request.body, "application/json");
    response.status = answer ? answer->status : 503;
    const bool isMeant = answer && request.path == _path;
    if (isMeant) ++answers;
    if (isMeant && cuts.exchange(1) == 0)
      response.set_content_provider(100, "application/json",
                                    [](size_t, size_t, httplib::DataSink&) { return false; });
    else if (answer)
      response.set_content(answer->body, "application/json");
  }

  const std::string _path;
  std::atomic<uint16_t> _port = 0;  // the back end's port
  backend::HttpService _service{"127.0.0.1", 0, [this](httplib::Server& server) {
                                  const auto pass = [this](const httplib::Request& request,
                                                           httplib::Response& response) {
                                    Pass(request, response);
                                  };
                                  server.Get(".*", pass).Post(".*", pass).Put(".*", pass);
                                }};
};

}  // namespace metagame
