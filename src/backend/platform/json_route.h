#pragma once

#include "backend/http/httplib_server.h"
#include "backend/sent_json.h"
#include "engine/core/error.h"

// Only for .cpp files.
namespace backend {

class Controls;

// Thrown to answer with an HTTP status that is no success.
class HttpRefusal : public core::Error {
 public:
  HttpRefusal(int status, const std::string& reason) : Error(reason), status(status) {}
  const int status;
};

// Serves a route with the JSON that the function returns. A core::InvalidOperation (the disk's fault, mostly)
// becomes a 503, which clients repeat, any other core::Error a 400, and too much JSON a 413.
httplib::Server::Handler JsonRoute(std::function<json::Value(const httplib::Request&)> serve);

// Like JsonRoute, for requests that players can do without: answers 503 while the disk has no room for them.
httplib::Server::Handler DispensableRoute(const Controls& controls,
                                          std::function<json::Value(const httplib::Request&)> serve);
// Call before storing what anybody may send. Throws an HttpRefusal if the disk is nearly full, or the
// caller's address has just stored too much.
void RequireRoomOnDisk(const Controls& controls, size_t bytes);
void RequireRoomOnDisk(const Controls& controls);  // for a new file with the request's body

inline json::Value BodyOf(const httplib::Request& request) {
  return ParseSent(request.body, request.path + "'s body");
}

// Reads a file that operators may be writing just now. If that fails, clients are told to ask again.
inline json::Value OperatorsFile(const std::filesystem::path& file) {
  try {
    return json::ParseFile(file);
  } catch (const core::Error& error) {
    throw core::InvalidOperation(error.what());
  }
}

}  // namespace backend
