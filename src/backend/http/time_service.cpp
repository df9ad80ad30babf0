/*
 * Starts a service whose one route answers GET on whatever path with the clock's current value as
 * plain text; the clock is held by reference and must outlive the service.
 */
#include "backend/http/time_service.h"

#include "backend/http/httplib_server.h"
#include "foundation/time/clock.h"

namespace backend {

std::unique_ptr<HttpService> MakeTimeService(const std::string& host, uint16_t port,
                                             const foundation::IClock& clock) {
  return std::make_unique<HttpService>(host, port, [&clock](httplib::Server& server) {
    server.set_payload_max_length(1 << 10);
    server.Get("/.*", [&clock](const httplib::Request&, httplib::Response& response) {
      response.set_content(std::to_string(clock.Now()), "text/plain");
    });
  });
}

}  // namespace backend
