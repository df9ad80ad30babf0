#pragma once

#include "backend/controls.h"
#include "backend/http/httplib_server.h"
#include "backend/platform/json_route.h"
#include "engine/core/files.h"

// Only for .cpp files.
namespace backend {

// Files for short links, links from one game to another ("click"), campaigns, installs, and the links that
// each device has seen or opened. Each kind has a folder. Operators may delete any file.
class LinkFiles {
 public:
  static constexpr int64_t Day = 86'400;

  explicit LinkFiles(std::filesystem::path folder) : _folder(std::move(folder)) {}

  std::mutex Mutex;  // hold it from reading a file until it is saved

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

// Returns an empty id if the device can't be told from others: refusing to be tracked makes the id all zeros.
std::string DeviceIdOf(const json::Value& device);

// Returns the requested lifetime, a year at most, or `otherwise` if none was requested.
int64_t LifetimeSeconds(const json::Value& wish, int64_t otherwise);

// A request for a link that leads a device to another game, on behalf of a campaign.
struct ClickLinkRequest {
  std::string id, campaignId;
  json::Value metadata, device, expiresInSeconds;
};
json::Value CreateClickLink(const LinkFiles& files, const Clock& clock, const httplib::Request& request,
                            const ClickLinkRequest& wish);

}  // namespace backend
