#include "backend/platform/json_route.h"

#include "backend/controls.h"
#include "engine/core/log.h"

namespace backend {

// How google.rpc.Status numbers what went wrong.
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
      refuse(503, HttpRefusal(503, "try again later"));  // files' places are nobody's business
    } catch (const core::Error& error) {
      refuse(400, error);
    }
    response.set_content(json::Write(answer), "application/json");
  };
}

void RequireRoomOnDisk(const Controls& controls) {
  if (!controls.HasRoomOnDisk()) throw HttpRefusal(503, "the disk is nearly full");
}

httplib::Server::Handler DispensableRoute(const Controls& controls,
                                          std::function<json::Value(const httplib::Request&)> serve) {
  return JsonRoute([&controls, serve = std::move(serve)](const httplib::Request& request) {
    RequireRoomOnDisk(controls);
    return serve(request);
  });
}

}  // namespace backend
