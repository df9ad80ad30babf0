#pragma once

#include "engine/core/json.h"

namespace backend {

// A file to which web services append lines of JSON. Operators may read, move or delete it. Thread-safe.
class JsonLines {
 public:
  explicit JsonLines(std::filesystem::path file) : _file(std::move(file)) {}

  void Add(const json::Value& line);  // throws core::InvalidOperation if the disk refuses it

 private:
  const std::filesystem::path _file;
  std::mutex _mutex;
};

}  // namespace backend
