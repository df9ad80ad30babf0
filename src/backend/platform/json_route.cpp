#include "backend/platform/json_route.h"

#include "engine/core/log.h"

namespace backend {

httplib::Server::Handler JsonRoute(std::function<json::Value(const httplib::Request&)> serve) {
  return [serve = std::move(serve)](const httplib::Request& request, httplib::Response& response) {
    json::Value answer;
    const auto refuse = [&](int status, const std::exception& error) {
      response.status = status;
      answer = json::Object({{"message", error.what()}});
    };
    try {
      answer = serve(request);
    } catch (const HttpRefusal& refusal) {
      refuse(refusal.status, refusal);
    } catch (const core::InvalidOperation& error) {
      logging::Error(error, "{route} has failed", {request.path});
      refuse(503, error);
    } catch (const core::Error& error) {
      refuse(400, error);
    }
    response.set_content(json::Write(answer), "application/json");
  };
}

}  // namespace backend
