#pragma once

namespace core {

// A lock on a file, for example to let only one program at a time work in a folder. The system releases the
// lock when this program ends, even by a crash. Child processes don't inherit it.
class FileLock {
 public:
  explicit FileLock(std::filesystem::path file);  // throws core::InvalidOperation if it can't be written
  FileLock(FileLock&& other) noexcept
      : _path(std::move(other._path)), _file(std::exchange(other._file, -1)) {}
  ~FileLock();

  const std::filesystem::path& Path() const { return _path; }

  // Returns false if others hold the lock for longer than `patience`. A lock held before is lost then, too.
  bool Take(std::chrono::milliseconds patience = {});   // exclusive
  bool Share(std::chrono::milliseconds patience = {});  // together with others that call Share

 private:
  bool Lock(int how, std::chrono::milliseconds patience) const;

  std::filesystem::path _path;
  int _file;
};

}  // namespace core
