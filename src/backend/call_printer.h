#pragma once

#include "backend/turns.h"
#include "engine/core/json.h"

namespace backend {

// Prints each call as a JSON line, from any thread. Because strangers could fill the disk, calls beyond a
// limit per second are left out; one line says how many.
class CallPrinter {
 public:
  explicit CallPrinter(std::function<void(const std::string& line)> print) : _print(std::move(print)) {}

  static constexpr size_t kMaxBytesPerCrowd = 64 << 10, kMaxBytesPerSecond = 2 << 20;  // bytes a second
  // `line` is called only if there is room. A crowd is all callers from one address (see turns.h); `most` is
  // its limit in bytes a second.
  void Print(const Crowd& crowd, const std::function<json::Value()>& line, size_t most = kMaxBytesPerCrowd);

 private:
  const std::function<void(const std::string& line)> _print;  // null: prints nothing
  std::mutex _mutex;
  int64_t _second = 0;
  std::map<Crowd, size_t> _printed;  // bytes in this second
  size_t _printedInAll = 0;
  int64_t _leftOut = 0;
};

}  // namespace backend
