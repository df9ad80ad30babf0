/*
 * Turns the status of Protocol Buffers' JSON parser into an exception, which is how SendRequest's
 * reader signals an unreadable body.
 */
#include "platform/api/i_platform_networking.h"

#include <google/protobuf/util/json_util.h>

namespace platform {

void ReadMessage(const std::string& body, google::protobuf::Message& message) {
  const auto status = google::protobuf::util::JsonStringToMessage(body, &message);
  if (!status.ok()) throw core::Format(status.ToString());
}

}  // namespace platform
