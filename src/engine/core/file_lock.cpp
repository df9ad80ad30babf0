#include "engine/core/file_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/core/error.h"

namespace core {

FileLock::FileLock(std::filesystem::path file)
    : _path(std::move(file)), _file(open(_path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
  if (_file < 0) throw InvalidOperation("can't write to " + _path.string());
}

FileLock::~FileLock() {
  if (_file >= 0) close(_file);
}

bool FileLock::Take(std::chrono::milliseconds patience) { return Lock(LOCK_EX, patience); }
bool FileLock::Share(std::chrono::milliseconds patience) { return Lock(LOCK_SH, patience); }

bool FileLock::Lock(int how, std::chrono::milliseconds patience) const {
  const auto end = std::chrono::steady_clock::now() + patience;
  while (flock(_file, how | LOCK_NB) != 0) {
    if (std::chrono::steady_clock::now() >= end) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
  return true;
}

}  // namespace core
