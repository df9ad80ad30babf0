#pragma once

namespace core {

// A file by which programs agree, such as on who may work in a folder. The system lets go of it when this program ends,
// whatever ends it. Programs that it starts don't hold it.
class FileLock {
 public:
  explicit FileLock(std::filesystem::path file);  // core::InvalidOperation when it can't be written
  FileLock(FileLock&& other) noexcept
      : _path(std::move(other._path)), _file(std::exchange(other._file, -1)) {}
  ~FileLock();

  const std::filesystem::path& Path() const { return _path; }

  // False when others hold it for so long; then this one holds nothing any more.
  bool Take(std::chrono::milliseconds patience = {});   // alone
  bool Share(std::chrono::milliseconds patience = {});  // with all who share it

 private:
  bool Lock(int how, std::chrono::milliseconds patience) const;

  std::filesystem::path _path;
  int _file;
};

}  // namespace core
