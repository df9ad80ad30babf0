#pragma once

#include "engine/core/date_time.h"

namespace foundation {

// Files behind one interface of calls, for services that are tested without the disk's help. Paths and texts
// are UTF-8. Whatever can't be done throws std::filesystem::filesystem_error, or core::InvalidOperation with
// the path.
class FileSystem {
 public:
  enum class SearchOption : uint8_t { TopDirectoryOnly, AllDirectories };

  bool Exists(const std::string& path) const;  // as a file
  void Delete(const std::string& path) const;  // nothing when there is none
  core::DateTime GetLastWriteTimeUtc(const std::string& path) const;
  std::string GetFileName(const std::string& path) const;
  void Copy(const std::string& source, const std::string& destination, bool overwrite) const;
  void Move(const std::string& source,
            const std::string& destination) const;  // never onto something that exists

  std::string ReadAllText(const std::string& path) const;  // without a byte order mark
  void WriteAllText(const std::string& path, std::string_view contents) const;
  std::string ReadAllBytes(const std::string& path) const;
  void WriteAllBytes(const std::string& path, std::string_view bytes) const;

  std::fstream Create(const std::string& path) const;  // empty, for reading and writing
  std::ifstream OpenRead(const std::string& path) const;
  std::fstream OpenWrite(const std::string& path) const;  // what the file holds stays until written over

  bool DirectoryExists(const std::string& path) const;
  void CreateDirectory(const std::string& path) const;  // with those above it
  void DeleteDirectory(const std::string& path, bool recursive) const;
  std::vector<std::string> GetDirectories(const std::string& path) const;
  // The pattern knows * and ?.
  std::vector<std::string> GetFiles(const std::string& path, std::string_view searchPattern = "*",
                                    SearchOption searchOption = SearchOption::TopDirectoryOnly) const;
};

}  // namespace foundation
