#include "platform/http/answer_failure.h"

#include "foundation/security/uuid_validator.h"

namespace platform {

std::optional<PlatformAccountError> FailureOf(const NetworkResponse& response, std::string_view missing) {
  const int32_t status = response.StatusCode;
  if (response.Error)
    return PlatformAccountError{status, response.Error->Message + " (" + std::to_string(status) + ")"};
  const std::string fault =
      response.DeserializationException ? response.DeserializationException->what() : std::string(missing);
  if (fault.empty()) return std::nullopt;
  return PlatformAccountError{status, "Failed to deserialize the server response. Error=" + fault};
}

std::string_view AccountIdFault(const std::string& accountId) {
  return foundation::UUIDValidator::IsValidUUID(accountId) ? "" : "there is no account";
}

}  // namespace platform
