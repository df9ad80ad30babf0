#pragma once

#include "net/metagame/request_lanes.h"

namespace net {

// Returns why a request has failed, in the server's words. Errors that arise on the client have no code.
MetagameClientErrorResponse ErrorOf(const std::exception_ptr& error);

// Each service puts its own prefix before its codes: "DOZ-200".
inline bool IsSuccess(std::string_view code) {
  return code.find("200") != code.npos || code.find("201") != code.npos;
}

// Returns an empty text if the task hasn't failed, or if the error has no code.
template <class T>
std::string CodeOf(const core::Task<T>& task) {
  return task.HasFailed() ? ErrorOf(task.Error()).Code : "";
}

// True if the back end has refused the request, so nothing has changed. After all other failures, nobody knows
// whether the request has arrived.
inline bool IsRefusal(std::string_view code) { return code.starts_with("DOZ-4"); }

}  // namespace net
