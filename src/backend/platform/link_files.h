#pragma once

#include "backend/controls.h"
#include "backend/http/httplib_server.h"
#include "backend/platform/json_route.h"
#include "engine/core/files.h"

// Only for .cpp files.
namespace backend {

// Short links, links from one game to another ("click"), campaigns, installs, and what each device did: a folder each,
// a file for each of them. Operators may delete any.
class LinkFiles {
 public:
  static constexpr int64_t Day = 86'400;

  explicit LinkFiles(std::filesystem::path folder) : _folder(std::move(folder)) {}

  std::mutex Mutex;  // of whoever reads to write

  json::Value Find(const char* kind, const std::string& id) const {  // null: there is none
    const auto text = core::IsPlainFileName(id) ? core::ReadFile(FileOf(kind, id)) : std::nullopt;
    return text ? json::Parse(*text, FileOf(kind, id).string()) : json::Value();
  }
  json::Value At(const char* kind, const std::string& id) const {
    json::Value found = Find(kind, id);
    if (found.IsNull()) throw HttpRefusal(404, std::string("no such ") + kind);
    return found;
  }
  void Save(const char* kind, const std::string& id, const json::Value& value) const {
    std::filesystem::create_directories(_folder / kind);
    core::ReplaceFile(FileOf(kind, id), json::Write(value));
  }
  void Delete(const char* kind, const std::string& id) const { std::filesystem::remove(FileOf(kind, id)); }

  std::string NewId(const char* kind) const;  // short enough to be typed

 private:
  std::filesystem::path FileOf(const char* kind, const std::string& id) const {
    return _folder / kind / (id + ".json");
  }

  const std::filesystem::path _folder;
};

std::string HashedId(const std::string& text);

// Empty when it can't be told from others: who refuses to be tracked has an id of zeros.
std::string DeviceIdOf(const json::Value& device);

// What somebody wishes, within reason; `otherwise` when he wishes nothing.
int64_t SecondsIn(const json::Value& wish, int64_t otherwise);

// Leads a device to another game, and says which campaign did it.
struct ClickLinkWish {
  std::string id, campaignId;
  json::Value metadata, device, expiresInSeconds;
};
json::Value CreateClickLink(const LinkFiles& files, const Clock& clock, const httplib::Request& request,
                            const ClickLinkWish& wish);

}  // namespace backend
