#include "backend/platform/json_lines.h"

namespace backend {

void JsonLines::Add(const json::Value& line) {
  const std::lock_guard lock(_mutex);
  std::error_code none;
  const uintmax_t size = std::filesystem::file_size(_file, none);
  std::ofstream file(_file, std::ios::binary | std::ios::app);
  file << json::Write(line) << '\n' << std::flush;
  if (file) return;
  if (!none) std::filesystem::resize_file(_file, size, none);  // half a line would spoil the next one
  throw core::InvalidOperation("could not write " + _file.string());
}

}  // namespace backend
