#pragma once

#include "engine/core/json.h"

namespace backend {

// The storage's objects, by "bucket/key". Thread-safe.
class ObjectStorageFiles {
 public:
  struct Object {
    std::string type, etag;
    bool isPublic = false;
    json::Value headers = json::Object();  // "x-amz-meta-...", as uploaded
    std::filesystem::path file;            // has the content. Only Get names it
  };

  explicit ObjectStorageFiles(std::filesystem::path folder) : _folder(std::move(folder)) {}

  std::string Put(const std::string& name, const Object& object,
                  std::string_view content) const;  // returns its tag
  std::optional<Object> Get(const std::string& name) const;
  std::optional<std::string> Read(const std::string& name) const;               // the whole content
  void MoveTo(const ObjectStorageFiles& other, const std::string& name) const;  // no-op if it isn't here

 private:
  std::filesystem::path FileOf(const std::string& name, const char* ending) const;

  const std::filesystem::path _folder;
  mutable std::mutex _writing;
};

}  // namespace backend
