#include "backend/http/country_service.h"

#include "backend/http/httplib_server.h"

namespace backend {

std::unique_ptr<HttpService> MakeCountryService(const std::string& host, uint16_t port) {
  return std::make_unique<HttpService>(host, port, [](httplib::Server& server) {
    server.set_payload_max_length(1 << 10);
    server.Get("/.*", [](const httplib::Request&, httplib::Response& response) {
      response.set_content(R"({"countryCode":")" + std::string(kCountry) + R"(","regionCode":"MD"})",
                           "application/json");
    });
  });
}

}  // namespace backend
