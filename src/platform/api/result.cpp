#include "platform/api/result.h"

#include <cxxabi.h>

namespace platform::detail {

std::string Outcome::ToString(const std::string* value) const {
  const std::string flag = _isError ? "False" : "True";
  const std::string exception = _exception ? _exception->what() : "null";
  if (!value) return "Result: IsSuccessful=" + flag + " Exception=" + exception;
  return "Result: IsSuccessful=" + flag + ", Exception={ " + exception + " }, Value={ " + *value + " }";
}

std::string TypeName(const std::type_info& type) {
  const std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
  std::string text = name ? name.get() : type.name();
  for (size_t at; (at = text.find("::")) != std::string::npos;) text.replace(at, 2, 1, '.');
  return text;
}

}  // namespace platform::detail
