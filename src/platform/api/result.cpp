/*
 * Builds the texts of both kinds of Result.
 */
#include "platform/api/result.h"

#include "engine/core/guard.h"
#include "engine/core/text.h"

namespace platform::detail {

// A null value pointer marks a Result<>, which has no value part. A failed Result<T> still prints
// its default value, and an error without an exception prints "null".
std::string Outcome::ToString(const std::string* value) const {
  const std::string flag = _isError ? "False" : "True";
  const std::string exception = _exception ? _exception->what() : "null";
  if (!value) return "Result: IsSuccessful=" + flag + " Exception=" + exception;
  return "Result: IsSuccessful=" + flag + ", Exception={ " + exception + " }, Value={ " + *value + " }";
}

std::string TypeName(const std::type_info& type) { return core::Replace(core::TypeName(type), "::", "."); }

}  // namespace platform::detail
