#pragma once

#include "platform/api/error.h"
#include "platform/api/i_platform_networking.h"

// What the store and the wallet have in common as clients of their services.
namespace platform {

// The exception that carries an Error.
class ServiceException final : public core::Error {
 public:
  explicit ServiceException(platform::Error error) : core::Error(error.Message), Error(std::move(error)) {}

  platform::Error Error;
};

// Returns an Error whose metadata has the HTTP status and the unparsed response.
Error ErrorOfService(const NetworkResponse& response, const std::string& code);

// Returns what `read` makes of the answer. Errors are ServiceExceptions: `read` may throw its own, and there
// is one for failed requests and unreadable answers.
template <class T, class Read>
Result<T> ReadAnswer(const PlatformNetworkResponse<json::Value>& response, const std::string& code,
                     const Read& read) {
  NetworkResponse answer = response;
  if (!answer.Error && !answer.DeserializationException) try {
      return Result<T>(read(response.Data));
    } catch (const ServiceException& error) {
      return Result<T>::Error(error);
    } catch (const core::Error& error) {
      answer.DeserializationException = MakeException(error);
    }
  return Result<T>::Error(ServiceException(ErrorOfService(answer, code)));
}

}  // namespace platform
