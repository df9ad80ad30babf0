#include "backend/platform/json_route.h"

#include <netinet/in.h>

#include "backend/controls.h"
#include "backend/http/http_service.h"
#include "engine/core/log.h"

namespace backend {

// Returns the code of google.rpc.Status for an HTTP status.
static int CodeOf(int status) {
  switch (status) {
    case 400: return 3;   // InvalidArgument
    case 401: return 16;  // Unauthenticated
    case 403: return 7;   // PermissionDenied
    case 404: return 5;   // NotFound
    case 409: return 6;   // AlreadyExists
    case 503: return 14;  // Unavailable
    default: return 2;    // Unknown
  }
}

httplib::Server::Handler JsonRoute(std::function<json::Value(const httplib::Request&)> serve) {
  return [serve = std::move(serve)](const httplib::Request& request, httplib::Response& response) {
    json::Value answer;
    const auto refuse = [&](int status, const std::exception& error) {
      response.status = status;
      answer =
          json::Object({{"code", CodeOf(status)}, {"message", error.what()}, {"details", json::Array()}});
      answer.Set("reason", error.what());  // some clients look there
    };
    try {
      answer = serve(request);
    } catch (const HttpRefusal& refusal) {
      refuse(refusal.status, refusal);
    } catch (const core::InvalidOperation& error) {
      logging::Error(error, "{route} has failed", {request.path});
      refuse(503, HttpRefusal(503, "try again later"));  // the reason may name files
    } catch (const core::Error& error) {
      refuse(400, error);
    } catch (const std::length_error& error) {
      refuse(413, error);
    }
    response.set_content(json::Write(answer), "application/json");
  };
}

void RequireRoomOnDisk(const Controls& controls, size_t bytes) {
  const httplib::Request* const request = HttpService::Served();
  if (!controls.HasRoomFor(request ? AddressOf(*request) : htonl(INADDR_LOOPBACK), bytes))
    throw HttpRefusal(503, "there is no room for it now");
}

void RequireRoomOnDisk(const Controls& controls) {
  constexpr size_t smallestFile = 4 << 10;
  const httplib::Request* const request = HttpService::Served();
  RequireRoomOnDisk(controls, std::max(request ? request->body.size() : 0, smallestFile));
}

httplib::Server::Handler DispensableRoute(const Controls& controls,
                                          std::function<json::Value(const httplib::Request&)> serve) {
  return JsonRoute([&controls, serve = std::move(serve)](const httplib::Request& request) {
    RequireRoomOnDisk(controls);
    return serve(request);
  });
}

}  // namespace backend
