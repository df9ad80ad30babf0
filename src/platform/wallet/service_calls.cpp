/*
 * Builds the Error that ReadAnswer reports for a failed request or an unreadable answer; the
 * latter brings no message, so it gets a fixed one.
 */
#include "platform/wallet/service_calls.h"

namespace platform {

Error ErrorOfService(const NetworkResponse& response, const std::string& code) {
  Error error{code, response.Error ? response.Error->Message : "The service's answer can't be read"};
  error.Metadata = {{"statusCode", std::to_string(response.StatusCode)}, {"response", response.RawData}};
  if (response.DeserializationException)
    error.Metadata["deserializationException"] = response.DeserializationException->what();
  return error;
}

}  // namespace platform
