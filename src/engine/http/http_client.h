#pragma once

#include "engine/core/task.h"

// Requests to web servers. Names under .localhost are services of the metagame's machine.
namespace http {

using Headers = std::vector<std::pair<std::string, std::string>>;

struct Response;

struct Request {
  std::string url;  // http or https
  std::string method = "GET";
  Headers headers;
  std::string body;
  double timeout = 0;   // for the whole request, in seconds; 0: none
  double patience = 0;  // gives up when nothing arrives for this many whole seconds; 0: never
  // Gives up on a longer body. URLs from strangers need this limit: an answer could fill the device's memory.
  size_t maxBytes = SIZE_MAX;
  // Called with the number of body bytes received so far, on the network's thread.
  std::function<void(uint64_t received)> onProgress;
  // Called with the response, still without its body, once all headers have arrived. On the network's thread.
  std::function<void(const Response& answer)> onHeaders;
  // Accepts compressed answers. Only for our own servers: a stranger's small answer could unpack to any size.
  bool unpacks = false;
};

struct Response {
  int32_t status = 0;  // 0: no answer, or an incomplete one
  std::string error;   // the reason if the status is 0
  std::string body;
  std::map<std::string, std::string> headers;  // names in lower case
  bool isTimeout = false;                      // there was no answer in time
  bool isTooLarge = false;                     // the answer was longer than allowed

  bool HasAnswer() const { return status != 0; }
  bool IsSuccess() const { return status >= 200 && status < 300; }
  // True if the server was away or failed, so that the same request may succeed later.
  bool IsWorthRepeating() const { return HasAnswer() ? status >= 500 : !isTooLarge; }
  std::string Header(const std::string& name) const {
    const auto found = headers.find(name);
    return found == headers.end() ? "" : found->second;
  }
};

// Sends a request, from any thread. All errors are in the Response: the task fails only if the token is
// cancelled. Redirects aren't followed, because the headers may hold secrets for the first server. When the
// program ends, running requests get one more second.
core::Task<Response> Send(Request request, core::CancelToken token = {});

}  // namespace http
