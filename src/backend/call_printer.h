#pragma once

#include "backend/turns.h"
#include "engine/core/json.h"

namespace backend {

// Prints what callers ask for, a JSON line each, from any thread. Who has no room left in a second is left out: strangers
// could fill the disk. One line says how many were.
class CallPrinter {
 public:
  explicit CallPrinter(std::function<void(const std::string& line)> print) : _print(std::move(print)) {}

  static constexpr size_t kMostOfCrowd = 64 << 10, kMostOfAll = 2 << 20;  // in a second
  // The line is only made when there is room.
  void Print(const Crowd& crowd, const std::function<json::Value()>& line, size_t most = kMostOfCrowd);

 private:
  const std::function<void(const std::string& line)> _print;  // null: to nobody
  std::mutex _mutex;
  int64_t _second = 0;
  std::map<Crowd, size_t> _printed;  // in this second
  size_t _printedInAll = 0;
  int64_t _leftOut = 0;
};

}  // namespace backend
