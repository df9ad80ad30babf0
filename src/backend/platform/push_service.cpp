/*
 * Registers the devices that pushes can reach and keeps them in a small database. The route checks
 * the account and the lengths of the values, then builds a JSON description of the device and
 * passes it to PushDevices, which stores it by push token and drops the user's oldest devices
 * beyond the limit.
 */
#include "backend/controls.h"
#include "backend/database.h"
#include "backend/file_takeover.h"
#include "backend/platform/accounts.h"
#include "backend/platform/json_route.h"
#include "backend/platform/lazy.h"
#include "backend/platform/platform_services.h"

namespace backend {

namespace {

// push_devices.db in the back end's folder: the devices that pushes can reach, by push token, and the user of
// each.
class PushDevices {
 public:
  explicit PushDevices(const std::filesystem::path& folder)
      : _file(Database::OpenOrRecreate(folder / "push_devices.db", R"(
          CREATE TABLE IF NOT EXISTS devices (
            token TEXT PRIMARY KEY, user_id TEXT NOT NULL, device TEXT NOT NULL);
          CREATE INDEX IF NOT EXISTS devices_by_user ON devices (user_id);)")) {
    // Imported entries pass through Register() like new ones, so the limit per user holds for
    // them, too. Longer entries are skipped.
    ImportFile(folder / "push_devices.json", *_file, [this](const json::Value& former) {
      for (const auto& [token, device] : former.Members())
        if (json::Write(device).size() <= 1000) Register(token, device);
    });
  }

  // Stores a device or replaces the one with the same token. As the token is the primary key, a
  // device that changes hands moves to its new user.
  void Register(const std::string& token, const json::Value& device) {
    constexpr int64_t mostOfUser = 10;
    const std::lock_guard lock(_mutex);
    // The `&` belongs to `user` alone; `text` is a string of its own.
    const std::string &user = device.At("user_id").Text(), text = json::Write(device);
    _file->Run("INSERT OR REPLACE INTO devices VALUES (?, ?, ?)", {token, user, text});
    // REPLACE deletes the old row and inserts a new one, so a device that registers again counts
    // as the newest. A user's eleventh device thus pushes out the one that registered longest ago.
    _file->Run(R"(DELETE FROM devices WHERE user_id = ?1 AND rowid NOT IN (
                    SELECT rowid FROM devices WHERE user_id = ?1 ORDER BY rowid DESC LIMIT ?2))",
               {user, mostOfUser});
  }

 private:
  const std::unique_ptr<Database> _file;
  // Keeps the insertion and the clean-up after it together when several requests register devices.
  std::mutex _mutex;
};

// Returns a value that a device sent about itself as text. Throws if it is too long.
std::string ShortText(const json::Value& value) {
  constexpr size_t longest = 1000;  // push tokens are the longest values
  std::string text = json::ToText(value);
  if (text.size() > longest) throw core::Argument("no device says so much of itself");
  return text;
}

}  // namespace

void AddPushService(httplib::Server& server, const SharedPlatform& platform) {
  const auto devices = std::make_shared<Lazy<PushDevices>>(platform->data);
  server.Post("/apps/([^/]+)/notifiers/([^/]+)/device",
              DispensableRoute(platform->controls, [platform, devices](const httplib::Request& request) {
                const json::Value wish = BodyOf(request);
                platform->accounts->Require(request, wish.At("user_id").Text());
                const std::string token = ShortText(wish.At("token"));
                if (token.empty()) throw core::Argument("a push needs the device's token");
                json::Value device = json::Object({{"app", ShortText(request.matches[1].str())},
                                                   {"notifier", ShortText(request.matches[2].str())}});
                // "user_id" has to stay in this list, because Register() reads the user from the
                // device.
                for (const char* key : {"user_id", "locale", "region", "tz", "build_n", "adid"})
                  device.Set(key, ShortText(wish[key]));
                devices->Get().Register(token, device);
                return json::Object();
              }));
}

}  // namespace backend
