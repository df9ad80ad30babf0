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
  double timeout = 0;   // for all of it, in seconds; 0: none
  double patience = 0;  // while nothing comes, in whole seconds; 0: without end
  // How many bytes of the answer's body have come so far. On the network's thread.
  std::function<void(uint64_t received)> onProgress;
  // The answer without its body, as soon as its headers are there. On the network's thread.
  std::function<void(const Response& answer)> onHeaders;
  // The answer may come packed. For our own servers alone: a little from a stranger's unpacks to any size.
  bool unpacks = false;
};

struct Response {
  int32_t status = 0;  // 0: there was no answer, or only a part of it
  std::string error;   // then it says why
  std::string body;
  std::map<std::string, std::string> headers;  // names in lower case
  bool isTimeout = false;                      // there was no answer in time

  bool HasAnswer() const { return status != 0; }
  bool IsSuccess() const { return status >= 200 && status < 300; }
  std::string Header(const std::string& name) const {
    const auto found = headers.find(name);
    return found == headers.end() ? "" : found->second;
  }
};

// From any thread. Fails for nothing but a cancelled token. Redirections aren't followed: the headers may
// hold what only the first server may see. When the program ends, what is on its way gets another second.
core::Task<Response> Send(Request request, core::CancelToken token = {});

}  // namespace http
