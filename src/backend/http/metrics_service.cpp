#include "backend/http/metrics_service.h"

#include <netinet/in.h>

#include "backend/call_printer.h"
#include "backend/http/httplib_server.h"
#include "backend/sent_json.h"

namespace backend {

std::unique_ptr<HttpService> MakeMetricsService(const std::string& host, uint16_t port,
                                                CallPrinter& printer) {
  const auto take = [&printer](const httplib::Request& request, httplib::Response& response) {
    // A proxy sends everybody's reports, which have no login to tell players apart. So it has a larger limit.
    constexpr size_t mostOfProxy = 1 << 20;
    const uint32_t address = AddressOf(request);
    const bool isProxy = address == htonl(INADDR_LOOPBACK);
    try {
      const json::Value report = ParseSent(request.body, "a client's metrics");
      printer.Print(
          {address, isProxy ? "a proxy's reports" : ""},
          [&] {
            return json::Object({{"metrics", report}});
          },
          isProxy ? mostOfProxy : CallPrinter::kMaxBytesPerCrowd);
    } catch (const core::Error& error) {
      response.status = 400;
      response.set_content(error.what(), "text/plain");
    }
  };
  return std::make_unique<HttpService>(host, port, [take](httplib::Server& server) {
    constexpr size_t largest = 64 << 10;
    server.set_payload_max_length(largest);
    server.Post("/client", take);
  });
}

}  // namespace backend
