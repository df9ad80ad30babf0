#pragma once

#include "backend/http/httplib_server.h"
#include "backend/sent_json.h"
#include "engine/core/error.h"

// Only for .cpp files.
namespace backend {

class Controls;

// An answer of HTTP that is no success.
class HttpRefusal : public core::Error {
 public:
  HttpRefusal(int status, const std::string& reason) : Error(reason), status(status) {}
  const int status;
};

// Serves a route with the JSON that the function returns. A core::InvalidOperation (the disk's fault, mostly)
// becomes a 503, which clients repeat, and any other core::Error a 400.
httplib::Server::Handler JsonRoute(std::function<json::Value(const httplib::Request&)> serve);

// The same for what players can do without: busy (503) while the disk is nearly full.
httplib::Server::Handler DispensableRoute(const Controls& controls,
                                          std::function<json::Value(const httplib::Request&)> serve);
void RequireRoomOnDisk(const Controls& controls);  // or a HttpRefusal

inline json::Value BodyOf(const httplib::Request& request) {
  return ParseSent(request.body, request.path + "'s body");
}

// What operators may be writing just now: then clients are to ask again.
inline json::Value OperatorsFile(const std::filesystem::path& file) {
  try {
    return json::ParseFile(file);
  } catch (const core::Error& error) {
    throw core::InvalidOperation(error.what());
  }
}

}  // namespace backend
