#include "engine/core/files.h"

#include <fcntl.h>
#include <unistd.h>

#include "engine/core/error.h"

namespace core {

namespace {

[[noreturn]] void Fail(std::string_view what, const std::filesystem::path& path) {
  throw InvalidOperation("Could not " + std::string(what) + " " + path.string() + ": " +
                         std::generic_category().message(errno));
}

bool WriteAll(int file, std::string_view content) {
  while (!content.empty()) {
    const ssize_t written = ::write(file, content.data(), content.size());
    if (written < 0 && errno != EINTR) return false;
    if (written > 0) content.remove_prefix(written);
  }
  return true;
}

}  // namespace

void ReplaceFile(const std::filesystem::path& path, std::string_view content, bool waitsForDisk) {
  std::string temporary = path.string() + ".XXXXXX";
  const int file = ::mkostemp(temporary.data(), O_CLOEXEC);
  if (file < 0) Fail("write", path);
  const bool written = WriteAll(file, content) && (!waitsForDisk || ::fsync(file) == 0);
  if ((::close(file) == 0) && written && std::rename(temporary.c_str(), path.c_str()) == 0) return;
  const int reason = errno;
  ::unlink(temporary.c_str());
  errno = reason;
  Fail("write", path);
}

bool IsPlainFileName(std::string_view name) {
  const auto isOdd = [](uint8_t c) { return c < ' ' || c == '/' || c == '\\' || c == ':'; };
  return !name.empty() && name.size() <= 200 && name != "." && name != ".." &&
         std::ranges::none_of(name, isOdd);
}

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
  std::error_code error;
  if (!std::filesystem::exists(path, error)) return std::nullopt;
  std::ifstream file(path, std::ios::binary);
  if (!file) Fail("read", path);
  std::string content;
  std::array<char, 1 << 14> part;
  while (file.read(part.data(), part.size()) || file.gcount() > 0) content.append(part.data(), file.gcount());
  if (file.bad()) Fail("read", path);  // for example because it is a folder
  return content;
}

}  // namespace core
