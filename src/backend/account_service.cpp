#include "backend/account_service.h"

#include "backend/controls.h"
#include "backend/httplib_server.h"
#include "engine/core/files.h"
#include "engine/core/json.h"
#include "foundation/security/crypto.h"
#include "foundation/security/uuid_validator.h"

namespace backend {

namespace {

class Accounts {
 public:
  explicit Accounts(std::filesystem::path folder) : _folder(std::move(folder)) {
    std::filesystem::create_directories(_folder);
  }

  void Create(const json::Value& wish, httplib::Response& response) {
    const std::string id = wish.At("id").Text(), tenant = wish.At("tenantId").Text();
    if (!foundation::UUIDValidator::IsValidUUID(id)) return Refuse(response, 400, "the id is no UUID");
    const std::lock_guard lock(_mutex);
    if (core::ReadFile(FileOf(id))) return Refuse(response, 409, "the account exists");
    const std::string token = foundation::RandomHex(32);
    core::ReplaceFile(FileOf(id),
                      json::Write(json::Object({{"tenantId", tenant}, {"tokenHash", HashOf(token)}})));
    Answer(response,
           json::Object(
               {{"account", json::Object({{"tenantId", tenant}, {"id", id}, {"securityToken", token}})}}));
  }

  void Authenticate(const json::Value& wish, httplib::Response& response) {
    const std::string id = wish.At("accountId").Text();
    if (!foundation::UUIDValidator::IsValidUUID(id)) return Refuse(response, 400, "the id is no UUID");
    const std::lock_guard lock(_mutex);
    const auto stored = core::ReadFile(FileOf(id));
    if (!stored) return Refuse(response, 404, "no such account");
    const json::Value account = json::Parse(*stored);
    if (account["tenantId"] != wish.At("tenantId") ||
        account["tokenHash"].Text() != HashOf(wish.At("securityToken").Text()))
      return Refuse(response, 401, "wrong token");
    Answer(response, json::Object({{"accountId", id}}));
  }

  static void Refuse(httplib::Response& response, int status, const std::string& why) {
    response.status = status;
    Answer(response, json::Object({{"message", why}}));
  }

 private:
  static void Answer(httplib::Response& response, const json::Value& answer) {
    response.set_content(json::Write(answer), "application/json");
  }
  static std::string HashOf(std::string_view token) { return foundation::ToHex(foundation::Sha256(token)); }
  std::filesystem::path FileOf(const std::string& id) const { return _folder / (id + ".json"); }

  const std::filesystem::path _folder;
  std::mutex _mutex;
};

}  // namespace

void AddAccountRoutes(httplib::Server& server, std::filesystem::path folder, const Controls& controls) {
  const auto accounts = std::make_shared<Accounts>(std::move(folder));
  const auto route = [accounts](void (Accounts::*serve)(const json::Value&, httplib::Response&)) {
    return [accounts, serve](const httplib::Request& request, httplib::Response& response) {
      try {
        (*accounts.*serve)(json::Parse(request.body, "an account's request"), response);
      } catch (const core::Error& error) {
        Accounts::Refuse(response, 400, error.what());
      }
    };
  };
  server.Post("/accounts", route(&Accounts::Create));
  server.Post("/accounts:authenticate", route(&Accounts::Authenticate));
  server.Get("/v1/configurations", [&controls](const httplib::Request& request, httplib::Response& response) {
    json::Value found = json::Object();
    const auto [first, last] = request.params.equal_range("configurationScopes");
    for (const auto& [key, scope] : std::ranges::subrange(first, last))
      if (const json::Value content = controls.Scope(scope); content.IsObject()) found.Set(scope, content);
    response.set_content(json::Write(json::Object({{"configurations", found}})), "application/json");
  });
}

}  // namespace backend
