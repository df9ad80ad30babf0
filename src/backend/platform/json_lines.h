#pragma once

#include "engine/core/json.h"

namespace backend {

// A file to which the web services add a line each time, for operators to read, move or delete. From any thread.
class JsonLines {
 public:
  explicit JsonLines(std::filesystem::path file) : _file(std::move(file)) {}

  void Add(const json::Value& line);  // core::InvalidOperation when the disk refuses it

 private:
  const std::filesystem::path _file;
  std::mutex _mutex;
};

}  // namespace backend
