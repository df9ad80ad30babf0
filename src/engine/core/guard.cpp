/*
 * Turns a caught exception into a log line and a type into its readable name.
 */
#include "engine/core/guard.h"

#include <cxxabi.h>

#include "engine/core/engine_log.h"

namespace core {

void LogCaught(std::string_view where) noexcept try {
  std::string reason = "unknown error";
  try {
    // Throwing again recovers the exception's type, so this must run inside a handler.
    throw;
  } catch (const std::exception& error) {
    reason = error.what();
  } catch (...) {
  }
  EngineLog::Write(LogType::Exception, std::string(where) + " failed: " + reason);
} catch (...) {  // no memory left to log the error
}

std::string TypeName(const std::type_info& type) {
  // The demangler allocates with malloc, hence std::free. On failure it returns null, and the raw
  // name serves instead.
  const std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
  return name ? name.get() : type.name();
}

}  // namespace core
