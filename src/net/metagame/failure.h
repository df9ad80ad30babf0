#pragma once

#include "net/metagame/request_lanes.h"

namespace net {

// Why a request has failed, as the server says it. Any other error has no code.
MetagameClientErrorResponse ErrorOf(const std::exception_ptr& error);

// Services put a prefix before their codes ("DOZ-200"), each its own.
inline bool IsSuccess(std::string_view code) {
  return code.find("200") != code.npos || code.find("201") != code.npos;
}

// Empty, too, for a task that hasn't failed.
template <class T>
std::string CodeOf(const core::Task<T>& task) {
  return task.HasFailed() ? ErrorOf(task.Error()).Code : "";
}

}  // namespace net
