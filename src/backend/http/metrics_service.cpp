#include "backend/http/metrics_service.h"

#include "backend/http/httplib_server.h"
#include "backend/sent_json.h"
#include "engine/core/dispatch_queue.h"

namespace backend {

std::unique_ptr<HttpService> MakeMetricsService(const std::string& host, uint16_t port,
                                                std::function<void(const std::string&)> print) {
  const auto printer = std::make_shared<std::function<void(const std::string&)>>(std::move(print));
  const auto take = [printer](const httplib::Request& request, httplib::Response& response) {
    try {
      const json::Value report = json::Object({{"metrics", ParseSent(request.body, "a client's metrics")}});
      core::DispatchQueue::Post([weak = std::weak_ptr(printer), report] {
        if (const auto print = weak.lock(); print && *print) (*print)(json::Write(report));
      });
    } catch (const core::Error& error) {
      response.status = 400;
      response.set_content(error.what(), "text/plain");
    }
  };
  return std::make_unique<HttpService>(host, port,
                                       [take](httplib::Server& server) { server.Post("/client", take); });
}

}  // namespace backend
