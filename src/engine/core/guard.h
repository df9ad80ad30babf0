#pragma once

namespace core {

// Logs the exception being handled. For catch (...) around callbacks: one that fails never ends the process.
void LogCaught(std::string_view where) noexcept;

// Calls back into game code: what it throws is logged under `where` and goes no further.
template <class F>
void Guarded(std::string_view where, F&& callback) noexcept {
  try {
    callback();
  } catch (...) {
    LogCaught(where);
  }
}

std::string TypeName(const std::type_info& type);  // as written in the source

}  // namespace core
