#include "backend/controls.h"
#include "backend/platform/accounts.h"
#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"
#include "engine/core/files.h"
#include "engine/core/saved_file.h"
#include "foundation/security/uuid_validator.h"

namespace backend {

namespace {

// Saved data, a file for each account: {"private": {"<document>": {"timestampMilli", "data"}}, "public"}.
class CloudSave {
 public:
  CloudSave(std::filesystem::path folder, const Controls& controls, const Clock& clock)
      : _folder(std::move(folder)), _controls(controls), _clock(clock) {
    std::filesystem::create_directories(_folder);
  }

  json::Value Find(const std::string& account, std::string_view kind, const std::string& document) const {
    return Read(account)[kind][document];
  }

  // While the disk is nearly full, only the game's players can save, and files above 64 kB must not grow.
  // Such growth also counts among what an address may store, or new accounts could fill the disk.
  int64_t Save(const std::string& account, bool isPlayers, std::string_view kind, const std::string& document,
               const json::Value& data) {
    const Turn turn(*this, account);
    const int64_t now = _clock.NowInMilliseconds();
    json::Value all = Read(account), ofKind = all[kind].IsObject() ? all[kind] : json::Object();
    ofKind.Set(document, json::Object({{"timestampMilli", now}, {"data", data}}));
    all.Set(kind, ofKind);
    const std::string text = json::Write(all);  // without blanks, which could make it many times larger
    if (text.size() > kLargest) throw HttpRefusal(413, "the account has no room for it");
    constexpr uintmax_t alwaysFits = 64 << 10;
    std::error_code none;
    const uintmax_t size = std::filesystem::file_size(FileOf(account), none), before = none ? 0 : size;
    if (!isPlayers)
      RequireRoomOnDisk(_controls);
    else if (text.size() > std::max(before, alwaysFits))
      RequireRoomOnDisk(_controls, text.size() - before);
    core::ReplaceFile(FileOf(account), text);
    return now;
  }

 private:
  // Lets only one request at a time change an account's file.
  class Turn {
   public:
    Turn(CloudSave& save, const std::string& account) : _save(save), _account(account) {
      std::unique_lock lock(save._mutex);
      save._ended.wait(lock, [&] { return save._changing.insert(account).second; });
    }
    ~Turn() {
      const std::lock_guard lock(_save._mutex);
      _save._changing.erase(_account);
      _save._ended.notify_all();
    }

   private:
    CloudSave& _save;
    const std::string _account;
  };

  std::filesystem::path FileOf(const std::string& account) const {
    if (!foundation::UUIDValidator::IsValidUUID(account))
      throw HttpRefusal(400, "an account's id is no UUID");
    return _folder / (account + ".json");
  }
  json::Value Read(const std::string& account) const {
    json::Value all = json::Object();
    core::ReadSavedFile(FileOf(account), [&](const json::Value& kept) {
      kept.Members();
      all = kept;
    });
    return all;
  }

  static constexpr size_t kLargest = 4 << 20;  // bytes; each change writes the whole file

  const std::filesystem::path _folder;
  const Controls& _controls;
  const Clock& _clock;
  std::mutex _mutex;
  std::condition_variable _ended;
  std::set<std::string> _changing;  // accounts
};

}  // namespace

void AddCloudSaveService(httplib::Server& server, const SharedPlatform& platform) {
  const auto save =
      std::make_shared<CloudSave>(platform->data / "cloud-save", platform->controls, platform->clock);
  const auto publish = [&](const std::string& route, const char* kind) {
    server.Post(route + "/([^/]+)", JsonRoute([platform, save, kind](const httplib::Request& request) {
                  const json::Value body = BodyOf(request);
                  const std::string account = body.At("account_id").Text(), document = request.matches[1];
                  const bool isPlayers = platform->accounts->Require(request, account);
                  const int64_t now = save->Save(account, isPlayers, kind, document, body.At("document"));
                  return json::Object({{"documentId", document}, {"timestampMilli", now}});
                }));
  };
  publish("/documents", "private");
  publish("/public-documents", "public");

  server.Get("/documents/([^/]+)", JsonRoute([platform, save](const httplib::Request& request) {
               const std::string account = request.get_param_value("account_id"), id = request.matches[1];
               platform->accounts->Require(request, account);
               json::Value document = save->Find(account, "private", id);
               if (document.IsNull()) throw HttpRefusal(404, "no such document");
               document.Set("documentId", id);
               return json::Object({{"document", document}});
             }));
  server.Post("/get-public-documents/([^/]+)", JsonRoute([platform, save](const httplib::Request& request) {
                const json::Value body = BodyOf(request);
                platform->accounts->Require(request, body.At("account_id").Text());
                constexpr size_t mostAccounts = 100, largestAnswer = 4 << 20;
                std::set<std::string> accounts;
                json::Value documents = json::Array();
                size_t size = 0;
                for (const json::Value& account : body.At("public_account_ids").Items()) {
                  if (!accounts.insert(account.Text()).second) continue;
                  if (accounts.size() > mostAccounts) throw HttpRefusal(413, "too many accounts at once");
                  const json::Value document = save->Find(account.Text(), "public", request.matches[1]);
                  if (document.IsNull()) continue;
                  size += json::Write(document["data"]).size();
                  if (size > largestAnswer) throw HttpRefusal(413, "too much to answer at once");
                  documents.Add(json::Object({{"accountId", account}, {"data", document["data"]}}));
                }
                return json::Object({{"documents", documents}});
              }));
}

}  // namespace backend
