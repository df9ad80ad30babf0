#include "foundation/device/file_system.h"

#include <fcntl.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "engine/core/error.h"

namespace fs = std::filesystem;

namespace foundation {

namespace {

[[noreturn]] void Refuse(const char* what, const std::string& path, std::errc code) {
  throw fs::filesystem_error(what, path, std::make_error_code(code));
}

template <class Stream>
Stream Open(const std::string& path, std::ios::openmode mode) {
  Stream stream(path, mode | std::ios::binary);
  if (!stream || fs::is_directory(path)) throw core::InvalidOperation("The file can't be opened: " + path);
  return stream;
}

// * stands for any text, ? for one character. Goes back to the latest * only, so it takes no more than
// pattern times name steps.
bool Matches(std::string_view name, std::string_view pattern) {
  size_t n = 0, p = 0, star = std::string_view::npos, resume = 0;
  while (n < name.size()) {
    if (p < pattern.size() && pattern[p] == '*') {
      star = p++;
      resume = n;
    } else if (p < pattern.size() && (pattern[p] == '?' || pattern[p] == name[n])) {
      ++n;
      ++p;
    } else if (star != std::string_view::npos) {
      p = star + 1;
      n = ++resume;
    } else {
      return false;
    }
  }
  return pattern.find_first_not_of('*', p) == std::string_view::npos;
}

template <class Iterator, class F>
std::vector<std::string> List(Iterator entries, F wanted) {
  std::vector<std::string> paths;
  for (const fs::directory_entry& entry : entries)
    if (wanted(entry)) paths.push_back(entry.path().string());
  std::ranges::sort(paths);
  return paths;
}

}  // namespace

bool FileSystem::Exists(const std::string& path) const {
  std::error_code ignored;
  return fs::exists(path, ignored) && !fs::is_directory(path, ignored);
}

void FileSystem::Delete(const std::string& path) const {
  if (fs::is_directory(path)) Refuse("This is a directory", path, std::errc::is_a_directory);
  fs::remove(path);
}

core::DateTime FileSystem::GetLastWriteTimeUtc(const std::string& path) const {
  const auto time = std::chrono::file_clock::to_sys(fs::last_write_time(path)).time_since_epoch();
  return core::DateTime::UnixEpoch + std::chrono::duration_cast<core::TimeSpan>(time);
}

std::string FileSystem::GetFileName(const std::string& path) const {
  return fs::path(path).filename().string();
}

void FileSystem::Copy(const std::string& source, const std::string& destination, bool overwrite) const {
  fs::copy_file(source, destination,
                overwrite ? fs::copy_options::overwrite_existing : fs::copy_options::none);
}

void FileSystem::Move(const std::string& source, const std::string& destination) const {
  // Plain rename replaces what stands there; this asks and moves in one step.
  if (syscall(SYS_renameat2, AT_FDCWD, source.c_str(), AT_FDCWD, destination.c_str(),
              1 /* RENAME_NOREPLACE */) == 0)
    return;
  const int reason = errno;
  if (reason != EXDEV && reason != EINVAL && reason != ENOSYS)
    throw fs::filesystem_error("The file can't be moved", source, destination,
                               {reason, std::generic_category()});
  // Another disk, or one that can't do it.
  Copy(source, destination, false);
  fs::remove(source);
}

std::string FileSystem::ReadAllText(const std::string& path) const {
  std::string text = ReadAllBytes(path);
  if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
  return text;
}

void FileSystem::WriteAllText(const std::string& path, std::string_view contents) const {
  WriteAllBytes(path, contents);
}

std::string FileSystem::ReadAllBytes(const std::string& path) const {
  auto file = OpenRead(path);
  std::string bytes{std::istreambuf_iterator<char>(file), {}};
  if (file.bad()) throw core::InvalidOperation("The file can't be read: " + path);
  return bytes;
}

void FileSystem::WriteAllBytes(const std::string& path, std::string_view bytes) const {
  auto file = Open<std::ofstream>(path, std::ios::out | std::ios::trunc);
  file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
  if (!file.flush()) throw core::InvalidOperation("The file can't be written: " + path);
}

std::fstream FileSystem::Create(const std::string& path) const {
  return Open<std::fstream>(path, std::ios::in | std::ios::out | std::ios::trunc);
}

std::ifstream FileSystem::OpenRead(const std::string& path) const {
  return Open<std::ifstream>(path, std::ios::in);
}

std::fstream FileSystem::OpenWrite(const std::string& path) const {
  if (!Exists(path)) return Create(path);
  return Open<std::fstream>(path, std::ios::in | std::ios::out);
}

bool FileSystem::DirectoryExists(const std::string& path) const {
  std::error_code ignored;
  return fs::is_directory(path, ignored);
}

void FileSystem::CreateDirectory(const std::string& path) const { fs::create_directories(path); }

void FileSystem::DeleteDirectory(const std::string& path, bool recursive) const {
  if (!fs::is_directory(path))
    Refuse("There is no such directory", path, std::errc::no_such_file_or_directory);
  recursive ? fs::remove_all(path) : fs::remove(path);
}

std::vector<std::string> FileSystem::GetDirectories(const std::string& path) const {
  return List(fs::directory_iterator(path), [](const auto& entry) { return entry.is_directory(); });
}

std::vector<std::string> FileSystem::GetFiles(const std::string& path, std::string_view searchPattern,
                                              SearchOption searchOption) const {
  const auto wanted = [&](const fs::directory_entry& entry) {
    return !entry.is_directory() && Matches(entry.path().filename().string(), searchPattern);
  };
  return searchOption == SearchOption::AllDirectories ? List(fs::recursive_directory_iterator(path), wanted)
                                                      : List(fs::directory_iterator(path), wanted);
}

}  // namespace foundation
