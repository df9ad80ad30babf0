/*
 * Keeps an object as two files that share a hashed name: ".data" with the content and ".json" with
 * the description. The description decides whether an object exists: Get reads it, and Read goes
 * from there to the content. Put therefore writes the content first, and calls of Put on one
 * instance take turns by a lock.
 */
#include "backend/http/object_storage_files.h"

#include "engine/core/files.h"
#include "engine/core/saved_file.h"
#include "foundation/security/request_signer.h"

namespace backend {

using foundation::RequestSigner;

std::string ObjectStorageFiles::Put(const std::string& name, const Object& object,
                                    std::string_view content) const {
  // Equal content gives an equal tag, whatever the object's name. The quotes belong to the tag, as
  // HTTP has it.
  const std::string etag = "\"" + RequestSigner::HashOf(content).substr(0, 32) + "\"";
  const json::Value description = json::Object({{"name", name},
                                                {"etag", etag},
                                                {"type", object.type},
                                                {"public", object.isPublic},
                                                {"headers", object.headers}});
  const std::lock_guard lock(_writing);
  std::filesystem::create_directories(_folder);  // operators may have deleted it
  // Only writes what has changed: the game's own files are published at each start, even on a full disk.
  const auto write = [&](const char* ending, std::string_view text) {
    const std::filesystem::path file = FileOf(name, ending);
    if (core::ReadFile(file) != text) core::ReplaceFile(file, text);
  };
  write(".data", content);
  write(".json", json::Write(description, 2));
  return etag;
}

std::optional<ObjectStorageFiles::Object> ObjectStorageFiles::Get(const std::string& name) const {
  std::optional<Object> object;
  core::ReadSavedFile(FileOf(name, ".json"), [&](const json::Value& description) {
    // Only a stored true makes an object public; a missing or different value leaves it private.
    object =
        Object{description["type"].Text(), description["etag"].Text(),
               description["public"] == json::Value(true), description["headers"], FileOf(name, ".data")};
  });
  return object;
}

std::optional<std::string> ObjectStorageFiles::Read(const std::string& name) const {
  const auto object = Get(name);
  return object ? core::ReadFile(object->file) : std::nullopt;
}

void ObjectStorageFiles::MoveTo(const ObjectStorageFiles& other, const std::string& name) const {
  std::filesystem::create_directories(other._folder);
  // Given an error code, rename doesn't throw, so a name without files here is passed over.
  std::error_code none;
  for (const char* part : {".data", ".json"})
    std::filesystem::rename(FileOf(name, part), other.FileOf(name, part), none);
}

// Names come from outside, so files are named after their hashes.
std::filesystem::path ObjectStorageFiles::FileOf(const std::string& name, const char* ending) const {
  // A name with slashes or ".." still gives a file directly in the folder, and both files of an
  // object differ just in their ending.
  return _folder / (RequestSigner::HashOf(name) + ending);
}

}  // namespace backend
